/*
 * Ties one latency controller to the life of a React component. The controller owns the state and
 * hands each change to React, which keeps a copy for rendering. Settings flow the other way: the
 * controller asks for them when it needs them. The main process can ask for the current latency
 * over IPC while the component is mounted.
 */
import { useEffect, useEffectEvent, useMemo, useState } from 'react'
import { RendererIpcMethod } from '../../../shared/ipc/rendererIpc.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import type { PlayerInstanceRef } from '../engine/playerInstance.ts'
import { LatencyController, type LatencyState } from './LatencyController.ts'

/** All in seconds. */
interface LatencyTrackerOptions {
  readonly playerInstanceRef: PlayerInstanceRef
  readonly precision?: number
  readonly seekThreshold?: number
  /** Each new value replaces the target. */
  readonly defaultTargetLatency?: number
  readonly defaultEnabled?: boolean
}

export type LatencyTracker = LatencyState &
  LatencyController['actions'] & { readonly defaultTargetLatency: number }

/** Keeps the page's player at its target latency. Renders again only when the state changes. */
export function useLatencyTracker({
  playerInstanceRef,
  precision = 0.2,
  seekThreshold = 10,
  defaultTargetLatency = 15,
  defaultEnabled = true,
}: LatencyTrackerOptions): LatencyTracker {
  const { config } = useConfig()
  // Reads the props and config of the latest render, so a changed setting takes effect without a
  // new controller.
  const getSettings = useEffectEvent(() => ({
    precision,
    seekThreshold,
    seekToCatchUp: config.latencySeekToCatchUp,
    actual: config.liveSyncWithActualLatency,
  }))
  const [state, setState] = useState<LatencyState>({
    enabled: defaultEnabled,
    userDisengaged: false,
    targetLatency: defaultTargetLatency,
  })
  // Created once; later renders don't pass their state in, so changes have to go through the
  // actions.
  const [controller] = useState(
    () =>
      new LatencyController(state, {
        getInstance: () => playerInstanceRef.current,
        getSettings,
        onStateChange: setState,
      }),
  )
  const { actions } = controller

  useEffect(() => controller.start(), [controller])
  // Also runs on mount, where it sets the same target again.
  useEffect(() => actions.setTargetLatency(defaultTargetLatency), [actions, defaultTargetLatency])
  useEffect(
    () =>
      window.f1rv.ipc.handle(RendererIpcMethod.PLAYER_GET_LIVE_LATENCY, () =>
        actions.getLiveLatency(),
      ),
    [actions],
  )

  return useMemo(
    () => ({ ...state, ...actions, defaultTargetLatency }),
    [state, actions, defaultTargetLatency],
  )
}
