/*
 * Holds the edits of a session's offsets until they are saved. The state starts from the loaded
 * session, and the loaded values stay beside it for the column of current offsets. Fields, row
 * buttons and the button for all on-board cameras change the state, and the save shortcut hands it
 * to `onSave` as a whole. A session with other rows has to come with a new key, because the state
 * isn't reset by new props.
 */
import Button from '@mui/material/Button'
import Container from '@mui/material/Container'
import Stack from '@mui/material/Stack'
import Table from '@mui/material/Table'
import TableBody from '@mui/material/TableBody'
import TableCell from '@mui/material/TableCell'
import TableHead from '@mui/material/TableHead'
import TableRow from '@mui/material/TableRow'
import Typography from '@mui/material/Typography'
import { useEffectEvent, useState } from 'react'
import { flushSync } from 'react-dom'
import { useHotkeys } from 'react-hotkeys-hook'
import { AdditionalStreamType } from '../../../shared/f1tv/enumerations.ts'
import type { SyncData, SyncOffset } from '../../../shared/maker/sessionDocument.ts'
import { LIVE_TIMING_CHANNEL_ID } from '../../../shared/players/records.ts'
import {
  getOffsetRows,
  parseSeconds,
  REFERENCE_CHANNEL_ID,
} from '../../../shared/players/syncOffsets.ts'
import { DebugTree } from '../../main_window/kit/DebugTree.tsx'
import type { OffsetsUpdate } from '../staffService.ts'
import { compareRows, type MeasuredPlayer } from './offsetRows.ts'
import { SessionOffsetRow } from './SessionOffsetRow.tsx'

const DEFAULT_LIVE_TIMING_OFFSET_SECONDS = 19
/**
 * The order must match that of the cells in `SessionOffsetRow`.
 */
const COLUMNS = ['Title', 'Channel ID', 'Current Offset', 'Actual Offset', 'New offset']

interface SessionOffsetsEditorProps {
  session: SyncData
  /**
   * Empty while no player shows the main feed. The actual offsets are then blank, and the button
   * for the on-board cameras changes nothing.
   */
  playerState: readonly MeasuredPlayer[]
  /**
   * Receives the diffs as the table shows them; shifting them to the main feed is left to the
   * caller.
   */
  onSave: (update: OffsetsUpdate) => void
}

export function SessionOffsetsEditor({ session, playerState, onSave }: SessionOffsetsEditorProps) {
  const loadedRows = getOffsetRows(session)
  // Stays undefined when the session has no readable start. The table shows 0 then, but a save
  // passes on undefined until the row is edited.
  const loadedSessionStart = parseSeconds(session.session_start)
  const loadedLiveTimingOffset =
    parseSeconds(session.live_timing_sync_offset) ?? DEFAULT_LIVE_TIMING_OFFSET_SECONDS
  // The initial value counts on the first render only, so later renders with new players leave the
  // edits alone.
  const [rows, setRows] = useState(loadedRows)
  const [sessionStart, setSessionStart] = useState(loadedSessionStart)
  const [liveTimingOffset, setLiveTimingOffset] = useState(loadedLiveTimingOffset)

  // An effect event sees the state of the latest render. A plain closure could still hold the rows
  // from before the blur in the handler below.
  const save = useEffectEvent(() => onSave({ rows, liveTimingOffset, sessionStart }))
  useHotkeys(
    ['meta+s', 'ctrl+s'],
    ({ target }) => {
      // Leaving a field commits its text, so that what is saved is what the table shows.
      if (target instanceof HTMLInputElement) flushSync(() => target.blur())
      // Must come after `flushSync`, which has rendered the committed value by the time it
      // returns. This works because the field calls its `onChange` during the blur itself, before
      // it waits for anything.
      save()
    },
    { preventDefault: true, enableOnFormTags: true },
  )

  // The document's channel id is converted to a number for the strict comparison. A missing id
  // becomes NaN and matches no player.
  const findPlayers = ({ channelId }: SyncOffset['streamData']) =>
    playerState.filter(({ streamData }) => streamData.channelId === Number(channelId))

  function adoptOnBoardOffsets(): void {
    setRows(
      rows.map((row) => {
        // Takes the first player of the channel. An on-board row without an open player keeps its
        // diff, as does every row of another type.
        const [player] = findPlayers(row.streamData)
        const isOnBoard = row.streamData.type === AdditionalStreamType.Obc
        return isOnBoard && player ? { ...row, diff: player.diff } : row
      }),
    )
  }

  // The rows are sorted for display alone. Each is paired with its index in the state before the
  // sort, so an edit replaces the right row, the loaded diff is found under the same index, and a
  // save keeps the loaded order.
  return (
    <Container maxWidth="md" sx={{ py: 2 }}>
      <Stack direction="row" sx={{ mb: 1, alignItems: 'center', justifyContent: 'space-between' }}>
        <Button variant="outlined" onClick={adoptOnBoardOffsets}>
          Set all onboards from current offset
        </Button>
        <Typography variant="body2" color="textSecondary">
          {window.f1rv.platform === 'darwin' ? 'Cmd' : 'Ctrl'}+S saves, Shift+R reloads
        </Typography>
      </Stack>
      <Table size="small" stickyHeader sx={{ fontVariantNumeric: 'tabular-nums' }}>
        <TableHead>
          <TableRow>
            {COLUMNS.map((column) => (
              <TableCell key={column}>{column}</TableCell>
            ))}
          </TableRow>
        </TableHead>
        <TableBody>
          <SessionOffsetRow
            title="Live Timing Session Start"
            channelId={LIVE_TIMING_CHANNEL_ID}
            currentOffset={loadedSessionStart ?? 0}
            player={findPlayers({ channelId: REFERENCE_CHANNEL_ID })[0]}
            newOffset={sessionStart ?? 0}
            onChange={setSessionStart}
          />
          <SessionOffsetRow
            title="Live Timing"
            channelId={LIVE_TIMING_CHANNEL_ID}
            currentOffset={loadedLiveTimingOffset}
            newOffset={liveTimingOffset}
            onChange={setLiveTimingOffset}
          />
          {[...rows.entries()]
            .sort(([, a], [, b]) => compareRows(a, b))
            .map(([index, row]) => (
              <SessionOffsetRow
                key={index}
                title={row.streamData.title}
                channelId={row.streamData.channelId}
                currentOffset={loadedRows[index]?.diff}
                player={findPlayers(row.streamData).find((one) => !one.streamData.manifestV2)}
                newOffset={row.diff ?? 0}
                onChange={(diff) => setRows((held) => held.with(index, { ...row, diff }))}
              />
            ))}
        </TableBody>
      </Table>
      <DebugTree data={{ session, playerState }} />
    </Container>
  )
}
