/*
 * Lets an operator with a stored secret line up three players and turn their times into offsets.
 * One player shows the reference channel, the other two show the selected channel in its two
 * manifest versions. The page holds the selection, the active player and the player instances, and
 * gives them to the form, the cells and the shortcuts. A loaded player is first aligned with the
 * reference; the operator then corrects it by eye, confirms the measured offset into the working
 * rows and pushes those to the service. The reference's stream also supplies the channel list and
 * the session's keys.
 */
import Box from '@mui/material/Box'
import Stack from '@mui/material/Stack'
import { styled } from '@mui/material/styles'
import Typography from '@mui/material/Typography'
import { useState } from 'react'
import { useParams } from 'react-router'
import { F1TVPlayer } from '../../../shared/f1tv/enumerations.ts'
import { REFERENCE_CHANNEL_ID } from '../../../shared/players/syncOffsets.ts'
import { services } from '../../../shared/services.ts'
import { sortFeeds } from '../../content/streams/feeds.ts'
import { EmptyState } from '../../main_window/kit/EmptyState.tsx'
import { displayHeading } from '../../main_window/kit/theme.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { useDocumentTitle } from '../../main_window/kit/useDocumentTitle.ts'
import { useAPISecret } from '../staffService.ts'
import { CalibrationForm, type Measurement } from './CalibrationForm.tsx'
import { ChannelList } from './ChannelList.tsx'
import { calculateOffset, SyncPlayerType } from './calculateOffset.ts'
import { PlayerCell } from './PlayerCell.tsx'
import {
  alignPlayer,
  allPlayersLive,
  getPlayerTimestamps,
  SYNC_PLAYER_TYPES,
  type SyncPlayers,
} from './syncPlayers.ts'
import { useCalibration } from './useCalibration.ts'
import { useSyncPageKeys } from './useSyncPageKeys.ts'
import { useSyncStream } from './useSyncStream.ts'
import { findMainFeedRow } from './workingOffsets.ts'

const { PLAYER_BM, PLAYER_TM } = F1TVPlayer

/**
 * The form takes the first of the four cells and the players the rest. A minimum of 0 lets the
 * tracks shrink below their content, so a long form scrolls in its cell and doesn't stretch the
 * grid.
 */
const Grid = styled('div')({
  display: 'grid',
  gridTemplate: 'repeat(2, minmax(0, 1fr)) / repeat(2, minmax(0, 1fr))',
  gap: 2,
  height: '100vh',
})

/** The staff's tool for measuring a session's offsets, by lining up three players by eye. */
export function SyncPage() {
  const { contentId = '' } = useParams()
  const { f1rvAPISecret, isLoading } = useAPISecret()
  // Waits for the secret store, so that the notice about a missing secret doesn't flash up first.
  if (isLoading) return null
  if (!f1rvAPISecret) return <EmptyState title="You're not authenticated" />
  // The key mounts a fresh page for another session. Without it the chosen channel and the unsaved
  // offsets of one session would carry over to the next.
  return <StreamSync key={contentId} contentId={contentId} secret={f1rvAPISecret} />
}

function StreamSync({ contentId, secret }: { contentId: string; secret: string }) {
  const { config } = useConfig()
  const referenceId = String(config.f1tvTMEManifestDefaultChannelId ?? REFERENCE_CHANNEL_ID)
  // The setting counts only for the first render; changing it later moves the reference player but
  // leaves the selected channel alone.
  const [channelId, setChannelId] = useState(referenceId)
  const [referenceVersion, setReferenceVersion] = useState<1 | 2>(2)
  const [active, setActive] = useState(SyncPlayerType.V1)
  const [usesProxy, setUsesProxy] = useState(false)
  // Filled by the cells, one entry each. The updates build on the value held, so that players
  // which change together don't overwrite one another.
  const [players, setPlayers] = useState<SyncPlayers>({})

  const request = { contentId, channelId, urlPrefix: usesProxy ? services.developmentProxy : '' }
  // The reference switches between the same two player kinds that the channel's V1 and V2 always
  // use, so the version toggle changes the first stream only.
  const streams = {
    int: useSyncStream({
      ...request,
      channelId: referenceId,
      isDefaultChannel: true,
      player: referenceVersion === 2 ? PLAYER_TM : PLAYER_BM,
      // The form is drawn from this stream's content details.
      keepPreviousData: true,
    }),
    v1: useSyncStream({
      ...request,
      isDefaultChannel: channelId === referenceId,
      player: PLAYER_BM,
    }),
    v2: useSyncStream({ ...request, player: PLAYER_TM }),
  }
  const reference = streams.int.result
  const metadata = reference?.contentDetails?.metadata
  // The list and the bracket keys share this order, so stepping follows what is on screen.
  const channels = sortFeeds(metadata?.additionalStreams ?? [])
  const calibration = useCalibration(contentId, reference, secret)
  useDocumentTitle(`Sync ${metadata?.titleBrief ?? 'session'} — Ravelton`)

  function measure(): Measurement {
    // Decided once for both calls: the times must be read in the same measure, latency or
    // position, in which they are then subtracted.
    const isLive = allPlayersLive(players)
    const timestamps = getPlayerTimestamps(players, isLive)
    const mainRow = findMainFeedRow(calibration.rows)
    // Taken from the loaded result and not from the toggle, because the former result is kept
    // while a newly chosen version loads.
    const isV2 = reference?.manifestV2 ?? false
    return { timestamps, offset: calculateOffset(isV2, timestamps, mainRow, channelId, isLive) }
  }

  function align(follower: SyncPlayerType, leader: SyncPlayerType): void {
    // Joins what the stream hook knows with the instance that the cell reported; either can still
    // be missing.
    const playing = (type: SyncPlayerType) => ({ ...streams[type], instance: players[type] })
    alignPlayer(playing(follower), playing(leader), calibration.rows, config)
  }

  function stepChannel(direction: 1 | -1): void {
    const index = channels.findIndex((channel) => String(channel.channelId) === channelId)
    // Wraps at both ends. With 20 channels, a step back from index 0 gives -1, which reads the
    // last one, and a step on from 19 gives 20 % 20 = 0. An unlisted channel has index -1, so a
    // step on goes to the first. With an empty list nothing is found and the selection stays.
    const next = channels.at((index + direction) % channels.length)
    if (next) setChannelId(String(next.channelId))
  }

  // Shared by the form's button and the Enter key.
  const confirm = () => calibration.confirm(channelId, measure().offset)
  const latencyTarget = useSyncPageKeys({
    players,
    active,
    sessionType: streams[active].streamData?.sessionType,
    activate: setActive,
    // Changes the address prefix in all three stream requests at once.
    toggleProxy: () => setUsesProxy(!usesProxy),
    alignAll() {
      // Here the active player leads, whereas a player that has just loaded follows the reference.
      for (const type of SYNC_PLAYER_TYPES) align(type, active)
    },
    stepChannel,
    confirm,
    push: calibration.push,
  })

  return (
    <Grid>
      <Stack spacing={2} sx={{ p: 2, overflowY: 'auto' }}>
        <Box sx={{ display: 'flex', alignItems: 'baseline', justifyContent: 'space-between' }}>
          <Typography variant="h5" component="h1" sx={displayHeading}>
            {metadata ? metadata.titleBrief : '20?? Unknownian GP'}
          </Typography>
          {metadata && (
            <Typography variant="body2" color="textSecondary">
              Latency target {latencyTarget.toFixed(2)}s, proxy {usesProxy ? 'on' : 'off'}
            </Typography>
          )}
        </Box>
        {metadata && (
          <>
            <ChannelList streams={channels} selectedId={channelId} onSelect={setChannelId} />
            <CalibrationForm
              calibration={calibration}
              channelId={channelId}
              referenceVersion={referenceVersion}
              onReferenceVersionChange={setReferenceVersion}
              getReferenceTime={() => players.int?.video.currentTime}
              measure={measure}
              onConfirm={confirm}
            />
          </>
        )}
      </Stack>
      {SYNC_PLAYER_TYPES.map((type) => (
        <PlayerCell
          key={type}
          type={type}
          stream={streams[type]}
          isActive={type === active}
          onActivate={() => setActive(type)}
          onInstanceChange={(instance) => setPlayers((held) => ({ ...held, [type]: instance }))}
          onSettled={() => align(type, SyncPlayerType.INT)}
        />
      ))}
    </Grid>
  )
}
