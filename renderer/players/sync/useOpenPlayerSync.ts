/*
 * Lets a player lead a sync: it reads the player's state when `sync` is called, then hands it to
 * the leader from `usePlayerSync`, as a plain sync for a replay and as a live one otherwise.
 */
import type { StreamData } from '../../../shared/players/records.ts'
import type { LatencyTracker } from '../latency/useLatencyTracker.ts'
import type { SteerablePlayer } from '../steerablePlayer.ts'
import { readPlaybackData, usePlayerSync } from './usePlayerSync.ts'

/** Joins a player on the open-source engine to the sync. Calling `sync` makes it the leader. */
export function useOpenPlayerSync(
  player: SteerablePlayer | undefined,
  streamData: StreamData | undefined,
  { getLiveLatency, getWantedLatency }: Pick<LatencyTracker, 'getLiveLatency' | 'getWantedLatency'>,
): { sync(): void } {
  const leader = usePlayerSync(player, streamData)

  function sync(): void {
    if (!player) return
    const playbackData = { ...readPlaybackData(player), isLive: player.isLive() }
    const latency = getLiveLatency()
    if (!playbackData.isLive) leader.sync(playbackData)
    else if (latency !== undefined) {
      const report = { ...playbackData, wantedLatency: getWantedLatency() }
      // A fresh reading may be undefined, and then the one checked above stands in. A latency of 0
      // counts as known.
      leader.liveSync(report, getLiveLatency(true) ?? latency)
    } else console.warn('[sync] Skipping live sync, the live latency is unknown')
  }

  return { sync }
}
