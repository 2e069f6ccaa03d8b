import type { TimingLine } from '../../../shared/liveTiming/state.ts'
import { isRecord } from '../../../shared/records.ts'

/** The changed lines of a `TimingData` patch, by racing number. A malformed patch has none. */
export function changedLines(data: unknown): [driverNumber: string, line: TimingLine][] {
  if (!isRecord(data) || !isRecord(data.Lines)) return []
  return Object.entries(data.Lines).filter(
    (entry): entry is [string, TimingLine & Record<string, unknown>] => isRecord(entry[1]),
  )
}
