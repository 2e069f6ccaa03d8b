import type { F1DriverSelection } from '../../shared/ipc/f1DriverSelection.ts'
import { getTimingLines } from '../../shared/liveTiming/driverTiming.ts'
import { type FeedList, listEntries } from '../../shared/liveTiming/feedList.ts'
import type {
  F1LiveTimingState,
  TimingLine,
  TimingStatsLine,
} from '../../shared/liveTiming/state.ts'
import { isUnusableSegmentStatus } from '../../shared/liveTiming/timingCodes.ts'
import { parseLapTime } from '../../shared/liveTiming/timingValues.ts'
import { SECTOR_INDEXES } from '../components/timing/timingMarks.ts'

/** A sector this much slower than the driver's best is no attempt at a time. */
const HOT_SECTOR_RATIO = 1.07

/** Racing numbers by position, cars without one last; only the selected ones under a filter. */
export function getDriversInOrder(
  state: F1LiveTimingState,
  selection?: F1DriverSelection,
): string[] {
  const only = selection?.selectionMode === 'filter' ? selection.selectedDrivers : []
  const rank = (line: TimingLine) => positionOf(line) || Number.MAX_SAFE_INTEGER
  return getTimingLines(state)
    .filter(([driverNumber]) => only.length === 0 || only.includes(driverNumber))
    .sort(([, a], [, b]) => rank(a) - rank(b))
    .map(([driverNumber]) => driverNumber)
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

/** False in the pits, on a lap that began there, and once a sector was well off the driver's best. */
export function isOnHotLap(line?: TimingLine, stats?: TimingStatsLine): boolean {
  if (!line || line.InPit || line.PitOut) return false
  return SECTOR_INDEXES.every((index) => {
    const sector = line.Sectors?.[index]
    const statuses = listEntries(sector?.Segments).map(({ Status }) => Status)
    if (statuses.some(isUnusableSegmentStatus)) return false
    // Until its last mini-sector is done, a sector may still hold the time of the lap before.
    if (!statuses.at(-1)) return true
    const bestSeconds = parseLapTime(stats?.BestSectors?.[index]?.Value ?? '')
    return !(parseLapTime(sector?.Value ?? '') > bestSeconds * HOT_SECTOR_RATIO)
  })
}

function positionOf(line: TimingLine | undefined): number {
  return Number.parseInt(line?.Position ?? '', 10)
}
