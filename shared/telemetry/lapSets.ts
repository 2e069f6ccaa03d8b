import type { DriverLaps } from './queries.ts'
import { lowerMedian } from './series.ts'

const MOST_LAPS = 24
const MOST_LAPS_PER_DRIVER = 3
/** A lap much shorter than most drivers' best has cut the circuit, or was counted wrongly. */
const SHORTEST_SHARE = 0.9
const LONGEST_SHARE = 1.07

export interface CleanLap {
  readonly driverNumber: string
  readonly lap: number
  readonly ms: number
  readonly endTs: number
}

/** The finished laps that were driven at full pace, without the pit lane. */
export function cleanLapCandidates(drivers: readonly DriverLaps[]): CleanLap[] {
  const byDriver = drivers
    .map(({ driverNumber, laps }) =>
      laps
        .filter(({ pit, startTs, endTs }) => !pit && endTs > startTs)
        .map(({ lap, startTs, endTs }) => ({ driverNumber, lap, ms: endTs - startTs, endTs })),
    )
    .filter((laps) => laps.length > 0)
  const medianBestMs = lowerMedian(byDriver.map(shortestMs))
  const plausible = byDriver.flat().filter(({ ms }) => ms >= SHORTEST_SHARE * medianBestMs)
  const longestMs = LONGEST_SHARE * shortestMs(plausible)
  return plausible.filter(({ ms }) => ms <= longestMs)
}

export function fastestFirst(a: CleanLap, b: CleanLap): number {
  return a.ms - b.ms || a.endTs - b.endTs || a.driverNumber.localeCompare(b.driverNumber)
}

export function newestFirst(a: CleanLap, b: CleanLap): number {
  return b.endTs - a.endTs || a.driverNumber.localeCompare(b.driverNumber)
}

/** The first laps of a list, without letting one driver's style outweigh the field. */
export function pickLapSet(
  ordered: readonly CleanLap[],
  most = MOST_LAPS,
  mostPerDriver = MOST_LAPS_PER_DRIVER,
): CleanLap[] {
  const picked: CleanLap[] = []
  for (const lap of ordered) {
    if (picked.length >= most) break
    const taken = picked.filter(({ driverNumber }) => driverNumber === lap.driverNumber)
    if (taken.length < mostPerDriver) picked.push(lap)
  }
  return picked
}

/** The same for the same laps in any order. */
export function lapSetKey(laps: readonly Pick<CleanLap, 'driverNumber' | 'lap'>[]): string {
  return laps
    .map(({ driverNumber, lap }) => `${driverNumber}|${lap}`)
    .sort()
    .join(',')
}

function shortestMs(laps: readonly CleanLap[]): number {
  return Math.min(...laps.map(({ ms }) => ms))
}
