import { useEffect, useMemo, useRef } from 'react'
import type { LapAxis } from '../../../../shared/telemetry/lapAxis.ts'
import { compareLaps } from '../../../../shared/telemetry/lapComparison.ts'
import type { LapTrace } from '../../../../shared/telemetry/lapTrace.ts'
import { settleChartAxis, withPublishedLapTime } from '../../../../shared/telemetry/lapTrace.ts'
import type { BySide } from '../lapVocabulary.ts'
import { SIDES } from '../lapVocabulary.ts'
import { isOfLap } from './useLapTrace.ts'

/**
 * Compares two traces. Returns `undefined` unless both are there and are different laps.
 *
 * Once a pair has fallen back to a worse distance source it stays there, so that the picture of a
 * running lap doesn't flip between two axes.
 */
export function useLapComparison(
  { reference, comparison }: BySide<LapTrace | undefined>,
  { reference: referenceMs, comparison: comparisonMs }: BySide<number | undefined>,
  generation: number,
) {
  const remembered = useRef<{ pairKey: string; floor: LapAxis }>(undefined)
  const result = useMemo(() => {
    if (!reference || !comparison) return undefined
    if (isOfLap(reference, comparison.driverNumber, comparison.lap)) return undefined

    const pairKey = [
      generation,
      reference.driverNumber,
      reference.lap,
      comparison.driverNumber,
      comparison.lap,
    ].join(':')
    const traces = settleChartAxis(
      withPublishedLapTime(reference, referenceMs),
      withPublishedLapTime(comparison, comparisonMs),
      remembered.current?.pairKey === pairKey ? remembered.current.floor : 'track',
    )
    return { pairKey, traces, comparison: compareLaps(traces.reference, traces.comparison) }
  }, [reference, comparison, referenceMs, comparisonMs, generation])

  useEffect(() => {
    if (!result || !SIDES.every((side) => result.traces[side].distanceSettled)) return
    remembered.current = { pairKey: result.pairKey, floor: result.traces.floor }
  }, [result])

  return result?.comparison
}
