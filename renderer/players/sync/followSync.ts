import { errorMessage } from '../../../shared/errors.ts'
import type { PlaybackData } from '../../../shared/players/records.ts'
import type { SyncPayload } from '../../../shared/players/syncStreams.ts'
import {
  followerLiveLatency,
  nonNegativeTime,
  shouldSeekVideo,
} from '../../../shared/players/syncTime.ts'
import type { SteerablePlayer } from '../steerablePlayer.ts'

/** Takes on the leader's pause state, and then the position or latency meant for this player. */
export function followSync(player: SteerablePlayer, payload: SyncPayload): void {
  const { playbackData, diff, currentTime, isLive, liveLatency } = payload
  console.info('[sync] Following', { playbackData, diff, currentTime, isLive, liveLatency })

  followPauseState(player, playbackData.paused === true)
  if (!isLive) followPosition(player, nonNegativeTime(currentTime))
  else if (liveLatency && player.isLive()) {
    const { wantedLatency } = playbackData
    player.followLatency(
      liveLatency + getSecondsSincePause(playbackData),
      wantedLatency && followerLiveLatency(wantedLatency, diff),
    )
  }
}

/** By now, a paused leader is this much further behind than it was at its report. */
function getSecondsSincePause({ paused, ts }: PlaybackData): number {
  return paused && ts !== undefined ? (Date.now() - ts) / 1000 : 0
}

function followPauseState(player: SteerablePlayer, isLeaderPaused: boolean): void {
  // A player that is still loading counts as paused, and would start by itself.
  if (isLeaderPaused) player.pause()
  else if (player.isPaused()) {
    player.play().catch((error) => console.warn(`[sync] Couldn't play: ${errorMessage(error)}`))
  }
}

function followPosition(player: SteerablePlayer, target: number | undefined): void {
  if (target === undefined) return
  const position = player.getPosition()
  const distance = Math.abs(position - target)
  if (shouldSeekVideo(position, target, player.isPaused())) {
    console.info(`[sync] Compensating targetDiff of ${distance}`)
    player.seek(target)
  } else {
    console.info('[sync] Already at correct time', distance)
  }
}
