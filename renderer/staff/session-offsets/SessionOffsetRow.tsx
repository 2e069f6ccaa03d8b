/*
 * Draws one line of the offsets table and holds no state of its own. The new offset can be typed,
 * taken from the measured offset or taken from the player's position, and all three ways end in
 * `onChange`, after which the parent passes the new value down again.
 */
import AccessTime from '@mui/icons-material/AccessTime'
import SyncAlt from '@mui/icons-material/SyncAlt'
import IconButton from '@mui/material/IconButton'
import TableCell from '@mui/material/TableCell'
import TableRow from '@mui/material/TableRow'
import Tooltip from '@mui/material/Tooltip'
import { OffsetInput } from '../OffsetInput.tsx'
import type { MeasuredPlayer } from './offsetRows.ts'

/** A timing window reports a position this far ahead of what it shows. */
const LIVE_TIMING_LEAD_SECONDS = 0.24

interface SessionOffsetRowProps {
  title: string | undefined
  channelId: number | undefined
  /**
   * The offset as loaded, which edits don't change. The cell stays empty when it is undefined.
   */
  currentOffset: number | undefined
  /** The open player from which the row's actual offset is measured. */
  player?: MeasuredPlayer
  newOffset: number
  onChange: (offset: number) => void
}

export function SessionOffsetRow(props: SessionOffsetRowProps) {
  const { title, channelId, currentOffset, player, newOffset, onChange } = props

  function adoptPosition(): void {
    const position = player?.playbackData?.currentTime
    // Compares with undefined so that a position of 0 is still adopted. Without a player or a
    // position the offset stays as it is.
    if (position === undefined) return
    const isTiming = String(player?.streamData.type) === 'live-timing'
    // A timing window at 50 seconds gives 49.76, while any other player's position is taken as it
    // is.
    onChange(isTiming ? position - LIVE_TIMING_LEAD_SECONDS : position)
  }

  return (
    <TableRow hover>
      <TableCell>{title}</TableCell>
      <TableCell>{channelId}</TableCell>
      <TableCell>{currentOffset?.toFixed(2)}</TableCell>
      <TableCell>{player?.diff.toFixed(2)}</TableCell>
      <TableCell sx={{ whiteSpace: 'nowrap' }}>
        <OffsetInput name={`New offset of ${title}`} value={newOffset} onChange={onChange} />
        <Tooltip title="Use the actual offset">
          <IconButton onClick={() => player && onChange(player.diff)}>
            <SyncAlt />
          </IconButton>
        </Tooltip>
        <Tooltip title="Use the player's position">
          <IconButton onClick={adoptPosition}>
            <AccessTime />
          </IconButton>
        </Tooltip>
      </TableCell>
    </TableRow>
  )
}
