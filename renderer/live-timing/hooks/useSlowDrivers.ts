import { useEffect, useEffectEvent, useState } from 'react'
import { getCurrentTs, type SeriesClock } from '../../../shared/liveTiming/clock.ts'
import { getTimingLines } from '../../../shared/liveTiming/driverTiming.ts'
import { F1_SERIES } from '../../../shared/liveTiming/engineProtocol.ts'
import type { F1LiveTimingState } from '../../../shared/liveTiming/state.ts'
import type { HotLapState } from '../../../shared/telemetry/queries.ts'

/** The engine judges a lap in steps of this length. */
const POLL_MS = 500

type HotLapStates = Readonly<Record<string, HotLapState>>

/** The drivers who aren't on a flying lap, by the engine's verdicts; none unless `isEnabled`. */
export function useSlowDrivers(
  state: F1LiveTimingState,
  clock: SeriesClock | undefined,
  isEnabled: boolean,
): string[] {
  const verdicts = useHotLapStates(clock, isEnabled)
  if (!isEnabled) return []
  return getTimingLines(state)
    .filter(([driverNumber, line]) => {
      const verdict = verdicts[driverNumber]
      // The engine has no verdict on a car that it hasn't seen cross the line, such as one in its garage.
      return verdict ? verdict === 'not-hot' : line.InPit || line.PitOut
    })
    .map(([driverNumber]) => driverNumber)
}

function useHotLapStates(clock: SeriesClock | undefined, isEnabled: boolean): HotLapStates {
  const [states, setStates] = useState<HotLapStates>({})
  const ask = useEffectEvent(
    async () =>
      clock && window.f1rv.ltEngine.telemetry(F1_SERIES, getCurrentTs(clock), { kind: 'hot-laps' }),
  )

  useEffect(() => {
    if (!isEnabled) return
    let timer: ReturnType<typeof setTimeout> | undefined
    let isStopped = false

    async function poll(): Promise<void> {
      const result = await ask().catch((error) =>
        console.warn('[live-timing] could not get the hot-lap verdicts:', error),
      )
      if (isStopped) return
      // While the engine catches up after a seek, its verdicts are about earlier laps.
      const verdicts = result && !result.catchingUp ? result.verdicts : []
      const next = Object.fromEntries(
        verdicts.map(({ driverNumber, state }) => [driverNumber, state]),
      )
      setStates((current) => (JSON.stringify(current) === JSON.stringify(next) ? current : next))
      timer = setTimeout(poll, POLL_MS)
    }

    void poll()
    return () => {
      isStopped = true
      clearTimeout(timer)
      setStates({})
    }
  }, [isEnabled])

  return states
}
