import type { F1DriverSelection } from '../../../shared/ipc/f1DriverSelection.ts'
import { getTimingLines } from '../../../shared/liveTiming/driverTiming.ts'
import type { FeedList } from '../../../shared/liveTiming/feedList.ts'
import type { F1LiveTimingState, TimingLine } from '../../../shared/liveTiming/state.ts'

/**
 * Racing numbers by position, cars without one last. Under a filter, only the selected ones, or all if none of them
 * takes part in this session.
 */
export function getDriversInOrder(
  state: F1LiveTimingState,
  selection?: F1DriverSelection,
): string[] {
  const only = selection?.selectionMode === 'filter' ? selection.selectedDrivers : []
  const rank = (line: TimingLine) => positionOf(line) || Number.MAX_SAFE_INTEGER
  const drivers = getTimingLines(state)
    .sort(([, a], [, b]) => rank(a) - rank(b))
    .map(([driverNumber]) => driverNumber)
  const selected = drivers.filter((driverNumber) => only.includes(driverNumber))
  return selected.length > 0 ? selected : drivers
}

export function isHighlighted(driverNumber: string, selection?: F1DriverSelection): boolean {
  return (
    selection?.selectionMode === 'highlight' && selection.selectedDrivers.includes(driverNumber)
  )
}

export function isOut(line: TimingLine | undefined): boolean {
  return Boolean(line?.Retired || line?.Stopped || line?.KnockedOut)
}

/** Whether the driver would miss the next part if this one ended now. */
export function isInEliminationZone(
  line: TimingLine | undefined,
  sessionPart: number | undefined,
  noEntries: FeedList<number> | undefined,
): boolean {
  // Parts count from 1, so this is the size of the next part's field.
  const advancing = sessionPart ? noEntries?.[sessionPart] : undefined
  return advancing !== undefined && !line?.KnockedOut && positionOf(line) > advancing
}

function positionOf(line: TimingLine | undefined): number {
  return Number.parseInt(line?.Position ?? '', 10)
}
