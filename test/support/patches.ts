import type { LiveTimingPatch } from '../../shared/liveTiming/patches.ts'
import type {
  F1LiveTimingState,
  LiveTimingTopic,
  TimingLine,
} from '../../shared/liveTiming/state.ts'

export function patchAt(ts: number, topic: LiveTimingTopic, data: unknown = {}): LiveTimingPatch {
  return { ts, originalTs: ts, topic, data }
}

export function linePatchAt(ts: number, racingNumber: string, change: TimingLine): LiveTimingPatch {
  return patchAt(ts, 'TimingData', { Lines: { [racingNumber]: change } })
}

/** Makes any later change of a value, however deep, throw. */
export function deepFreeze<Value>(value: Value): Value {
  if (typeof value !== 'object' || value === null || Object.isFrozen(value)) return value
  for (const inner of Object.values(value)) deepFreeze(inner)
  return Object.freeze(value)
}

/** The least state from which the timing of driver 1 can be read. */
export const STATE_WITH_DRIVER = deepFreeze({
  DriverList: { 1: { Tla: 'ONE' } },
  TimingData: { Lines: { 1: { Position: '1' } } },
  TimingAppData: { Lines: { 1: {} } },
  TimingStats: { Lines: { 1: {} } },
} satisfies F1LiveTimingState)
