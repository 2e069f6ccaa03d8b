import { useEffect, useEffectEvent, useMemo } from 'react'
import { errorMessage } from '../../../shared/errors.ts'
import { SyncManagerChannel } from '../../../shared/ipc/syncManager.ts'
import type { PlaybackData, StreamData } from '../../../shared/players/records.ts'
import type { SyncPayload } from '../../../shared/players/syncStreams.ts'
import type { SteerablePlayer } from '../steerablePlayer.ts'
import { followSync } from './followSync.ts'

/** The two ways to lead a sync. Both do nothing on a page whose stream has no identity. */
export interface SyncLeader {
  sync(playbackData: PlaybackData): void
  liveSync(playbackData: PlaybackData, latencySeconds: number): void
}

/** Makes a player follow every sync and report its position, whichever engine it runs on. */
export function usePlayerSync(
  player: SteerablePlayer | undefined,
  streamData: StreamData | undefined,
): SyncLeader {
  const follow = useEffectEvent((payload: SyncPayload) => {
    if (player) followSync(player, payload)
  })

  useEffect(() => {
    if (!streamData) return
    window.f1rv.syncManager.subscribe(streamData)
    return window.f1rv.syncManager.on(SyncManagerChannel.SYNC, follow)
  }, [streamData])

  useEffect(() => {
    // On a busy machine the video can start before React has rendered the new engine.
    if (player && !player.isPaused()) reportPosition(player)
    return player?.onPlaybackChange(() => reportPosition(player))
  }, [player])

  return useMemo(
    () => ({
      sync(playbackData) {
        if (!streamData) return
        console.info('[sync] Leading a sync', streamData, playbackData)
        window.f1rv.syncManager.sync(streamData, playbackData).catch(logFailure)
      },
      liveSync(playbackData, latencySeconds) {
        if (!streamData) return
        console.info('[sync] Leading a live sync', streamData, playbackData, latencySeconds)
        window.f1rv.syncManager.liveSync(streamData, playbackData, latencySeconds).catch(logFailure)
      },
    }),
    [streamData],
  )
}

/** Where the player stands right now, on its stream's own timeline. */
export function readPlaybackData(player: SteerablePlayer): PlaybackData {
  return { ts: Date.now(), currentTime: player.getPosition(), paused: player.isPaused() }
}

/** Tells the main process's player registry where the player stands. */
export function reportPosition(player: SteerablePlayer): void {
  window.f1rv.syncManager.setPlaybackData({ ...readPlaybackData(player), isLive: player.isLive() })
}

function logFailure(error: unknown): void {
  console.error(`[sync] The sync failed: ${errorMessage(error)}`)
}
