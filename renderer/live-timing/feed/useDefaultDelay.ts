import { useEffect, useEffectEvent } from 'react'
import type { EngineView } from '../../../shared/liveTiming/engineView.ts'
import { liveFollowerDelayMs } from '../../../shared/players/syncTime.ts'
import { useChangeEffect } from '../../main_window/kit/useChangeEffect.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'

/**
 * Sets the delay that matches a player at its target latency: when the window opens and none has
 * been set yet, and whenever the settings behind it change. Gives the delay in force.
 */
export function useDefaultDelay(view: EngineView, setUserDelay: (delayMs: number) => void): number {
  const { baseTargetLatency, f1DefaultLiveTimingOffset } = useConfig().config
  const defaultMs = liveFollowerDelayMs(baseTargetLatency, f1DefaultLiveTimingOffset)

  const setUnlessChosen = useEffectEvent(() => {
    // A replay reports 0 where nobody has set a delay.
    const isChosen = view.status?.mode === 'live' ? view.delay !== undefined : Boolean(view.delay)
    if (!isChosen) setUserDelay(defaultMs)
  })
  // The host's answer to a subscription ends with the status.
  const hasAnswer = view.status !== undefined
  useEffect(() => {
    if (hasAnswer) setUnlessChosen()
  }, [hasAnswer])
  useChangeEffect(defaultMs, () => setUserDelay(defaultMs))

  return view.delay ?? defaultMs
}
