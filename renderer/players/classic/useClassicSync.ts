/*
 * Wraps the engine as a steerable player, hands it to the sync and lets the main process command
 * it and ask for its latency. The returned `handlers` must be attached to the engine's events by
 * the caller: they fill two refs with latency differences and the timeline's start. `getInputs`
 * reads these refs together with the current config whenever the sync needs them, so new
 * measurements take effect without a render.
 */
import { useEffect, useEffectEvent, useMemo, useRef } from 'react'
import { RendererIpcMethod } from '../../../shared/ipc/rendererIpc.ts'
import { mean } from '../../../shared/numbers.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { trackPlayerFeature } from '../page/playerEvents.ts'
import { usePlayerCommands } from '../page/usePlayerCommands.ts'
import type { PlayerPage } from '../page/usePlayerPage.ts'
import { usePlayerSync } from '../sync/usePlayerSync.ts'
import {
  type ClassicSyncInputs,
  getLiveLatency,
  leadSync,
  leadsByLatency,
  toSteerablePlayer,
} from './classicSync.ts'
import type { SdkPlayer, SdkPlayerEvents } from './engine/SdkPlayer.ts'

/**
 * A mean over several values keeps one stray measurement from shifting the sync much.
 */
const AVERAGED_DIFFERENCES = 5

export type ClassicSync = ReturnType<typeof useClassicSync>

/** Joins the Classic engine to the sync, and answers the main process's requests to the player. */
export function useClassicSync(engine: SdkPlayer | null, { content, playerWindow }: PlayerPage) {
  const { config } = useConfig()
  // The differences change with every segment, which is no reason to render the page.
  const differences = useRef<readonly number[]>([])
  const timelineStart = useRef<Date>(undefined)
  // As an effect event it sees the latest config without being a dependency, so a changed setting
  // doesn't rebuild the player below. Before the first measurement the difference counts as 0.
  const getInputs = useEffectEvent(
    (): ClassicSyncInputs => ({
      config,
      liveLatencyDiff: differences.current.length > 0 ? mean(differences.current) : 0,
      timelineStart: timelineStart.current,
    }),
  )

  // Rebuilt only for another engine, so `usePlayerSync` and `usePlayerCommands` keep the same
  // player across renders.
  const player = useMemo(
    () => (engine ? toSteerablePlayer(engine, getInputs) : undefined),
    [engine],
  )
  const leader = usePlayerSync(player, content.streamData)

  /** Leads a sync without a usage event. */
  function lead(): void {
    if (engine) leadSync(engine, leader, getInputs())
  }

  function syncAllPlayers(): void {
    if (!engine) return
    lead()
    const fields = { is_live: engine.isLive() }
    // A sync led by latency records two events, any other just the second.
    if (leadsByLatency(engine, getInputs())) trackPlayerFeature(content, 'player.live_sync', fields)
    trackPlayerFeature(content, 'player.sync_players', fields)
  }

  usePlayerCommands(player, playerWindow, () => {
    // A recording can lead at any time, a live stream only with the experimental setting. The
    // returned value tells the caller whether the request was accepted.
    const canLead = !engine?.isLive() || config.experimentalLiveSyncEnabled
    if (canLead) lead()
    return canLead
  })
  useEffect(
    () =>
      window.f1rv.ipc.handle(RendererIpcMethod.PLAYER_GET_LIVE_LATENCY, () =>
        engine ? getLiveLatency(engine, getInputs()) : undefined,
      ),
    [engine],
  )

  const handlers: Partial<SdkPlayerEvents> = {
    onRealLiveLatencyChange(_latency, difference) {
      // Newest first, so the slice drops the oldest: a sixth difference pushes out the first.
      differences.current = [difference, ...differences.current].slice(0, AVERAGED_DIFFERENCES)
    },
    onVideoSegmentStartTimeChange(startTimestamp) {
      timelineStart.current = startTimestamp
      // The position is read together with `Date.now()`, so that the receiver can tell at what
      // moment it held.
      const currentTime = player?.getPosition()
      window.f1rv.syncManager.setPlaybackData({ ts: Date.now(), currentTime, startTimestamp })
    },
  }

  return { player, getInputs, lead, syncAllPlayers, handlers }
}
