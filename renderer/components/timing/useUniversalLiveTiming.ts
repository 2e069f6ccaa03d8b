import { useEffect, useEffectEvent, useState } from 'react'
import {
  universalLiveTimingPublishChannel,
  universalLiveTimingPublishClockChannel,
  universalLiveTimingPublishDelayChannel,
} from '../../../shared/ipc/universalLiveTiming.ts'
import type { SeriesClock } from '../../../shared/liveTiming/clock.ts'
import { pickKeys } from '../../../shared/records.ts'
import { joinRemovers, type Remover } from '../../../shared/remover.ts'

/**
 * What the producer of a series last published, cut to `keys` (absent: the whole state).
 * Only a change of `enabled` subscribes anew.
 */
export function useUniversalLiveTiming<State extends object>(
  series: string,
  keys?: readonly (keyof State & string)[],
  enabled = true,
): [state: Partial<State>, delayMs: number | undefined, clock: SeriesClock | undefined] {
  const [state, setState] = useState<Partial<State>>({})
  const [delayMs, setDelayMs] = useState<number>()
  const [clock, setClock] = useState<SeriesClock>()

  const subscribe = useEffectEvent((): Remover => {
    const { on, subscribe, unsubscribe } = window.f1rv.universalLiveTiming

    function takeState(payload: unknown): void {
      if (!payload) return
      const published = payload as Partial<State>
      // All hooks of a window hear one channel, so this may have been sent for another of them.
      const ownKeys = keys?.filter((key) => key in published)
      if (!ownKeys) setState(published)
      else if (ownKeys.length > 0)
        setState((held) => ({ ...held, ...pickKeys(published, ownKeys) }))
    }

    const stopListening = joinRemovers(
      on(universalLiveTimingPublishChannel(series), takeState),
      on(universalLiveTimingPublishDelayChannel(series), (value) => setDelayMs(value as number)),
      on(universalLiveTimingPublishClockChannel(series), (value) => setClock(value as SeriesClock)),
    )
    subscribe(series, keys)
    return joinRemovers(stopListening, () => unsubscribe(series, keys))
  })
  useEffect(() => (enabled ? subscribe() : undefined), [enabled])

  return [state, delayMs, clock]
}
