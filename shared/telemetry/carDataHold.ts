import { at } from './series.ts'
import { KPH_PER_METRE_PER_SECOND, type TraceSamples } from './traceSamples.ts'

/** Car data that repeats for longer than this while the car moves has frozen. */
export const MAX_CAR_DATA_HOLD_MS = 2000

const HOLD_SIGNALS = ['speed', 'rpm', 'gear', 'throttle'] as const
const TOP_METRES_PER_SECOND = 100

export interface CarDataHoldReport {
  readonly longestMs: number
  readonly frozen: boolean
  /** 1 for each sample that repeats its predecessor within a frozen run. */
  readonly frozenSteps: Uint8Array
  /** How much farther, and how much less far, the car may have gone than the frozen speed says. */
  readonly blindExcessM: number
  readonly blindShortfallM: number
}

/** Finds where the feed went on repeating a moving car's last readings. */
export function carDataHold({ ts, values }: TraceSamples): CarDataHoldReport {
  const { speed = [] } = values
  const compared = HOLD_SIGNALS.map((key) => values[key]).filter((series) => series !== undefined)
  const repeats = (index: number) =>
    compared.length >= 2 &&
    at(speed, index) > 0 &&
    compared.every((series) => series[index] === series[index - 1])

  const frozenSteps = new Uint8Array(ts.length)
  let longestMs = 0
  let blindExcessM = 0
  let blindShortfallM = 0
  for (let first = 1; first < ts.length; first++) {
    let end = first
    while (repeats(end)) end++
    const heldMs = at(ts, end - 1) - at(ts, first - 1)
    longestMs = Math.max(longestMs, heldMs)
    if (heldMs > MAX_CAR_DATA_HOLD_MS) {
      const metresPerSecond = at(speed, first) / KPH_PER_METRE_PER_SECOND
      frozenSteps.fill(1, first, end)
      blindExcessM += (Math.max(0, TOP_METRES_PER_SECOND - metresPerSecond) * heldMs) / 1000
      blindShortfallM += (metresPerSecond * heldMs) / 1000
    }
    first = end
  }
  return {
    longestMs,
    frozen: longestMs > MAX_CAR_DATA_HOLD_MS,
    frozenSteps,
    blindExcessM,
    blindShortfallM,
  }
}
