/*
 * Picks the two laps that a comparison starts with. Each car's completed laps are first ranked as
 * clean or not; outside races the two fastest clean laps of different cars win, while in a race
 * the leader is paired with a close follower. `selectPair` turns a pair into a selection only when
 * both laps exist, which is what triggers the race fallback or the empty result.
 */
import type { CarLaps } from './lapOptions.ts'
import { toPublishedMs } from './lapOptions.ts'
import type { LapSelection } from './lapSelection.ts'

interface RankedLap {
  readonly driverNumber: string
  readonly lap: number
  readonly endTs: number
  /**
   * The published time, or the measured one when none was published.
   */
  readonly durationMs: number
  /** Neither a pit lap nor neutralised, and with a published time. */
  readonly isClean: boolean
}

type Pair = readonly [reference: RankedLap | undefined, comparison: RankedLap | undefined]

/** What a new window compares. Returns `undefined` while there is nothing worth comparing. */
export function chooseDefaultLaps(
  cars: readonly CarLaps[],
  isRace: boolean,
): LapSelection | undefined {
  // Cars without a completed lap are dropped here.
  const lapsByCar = cars.map(rankLaps).filter((laps) => laps.length > 0)
  if (!isRace) return selectPair(findFastestPair(lapsByCar))

  const clean = selectPair(findLeadingPair(lapsByCar))
  if (clean) return clean
  // Without a clean pair, the latest laps of the first two cars are taken, even pit or neutralised
  // ones. The laps are locked even if their numbers differ, and the comparison side follows its
  // current lap.
  const [first, second] = inRaceOrder(lapsByCar)
  const leading = selectPair([first?.at(-1), second?.at(-1)])
  return leading && { ...leading, comparisonLapMode: 'current', lockLaps: true }
}

function findFastestPair(lapsByCar: readonly RankedLap[][]): Pair {
  // Each car contributes one lap at most, so the pair can't be one driver twice. `filter` copies,
  // so sorting leaves the cars' laps in order.
  const fastestFirst = (a: RankedLap, b: RankedLap) => a.durationMs - b.durationMs
  const [first, second] = lapsByCar
    .flatMap((laps) =>
      laps
        .filter(({ isClean }) => isClean)
        .sort(fastestFirst)
        .slice(0, 1),
    )
    .sort(fastestFirst)
  return [first, second]
}

/** The leader's latest clean lap, and that of the car which completed the same lap next. */
function findLeadingPair(lapsByCar: readonly RankedLap[][]): Pair {
  const [leader] = inRaceOrder(lapsByCar)
  const reference = leader?.findLast(({ isClean }) => isClean)
  if (!reference) return [undefined, undefined]

  // Comparing by identity works because `inRaceOrder` reorders the cars but keeps their arrays.
  const others = lapsByCar.filter((laps) => laps !== leader)
  const endOfLap = (laps: RankedLap[]) => laps.find(({ lap }) => lap === reference.lap)?.endTs
  const [next] = others
    .filter((laps) => endOfLap(laps) !== undefined)
    .sort((a, b) => (endOfLap(a) ?? 0) - (endOfLap(b) ?? 0))
  // If the reference is lap 12 and the next car pitted on it, that car's clean lap 11 is taken,
  // never a later lap than 12. If no other car has completed lap 12, the one with the most laps is
  // used.
  const candidates = next
    ? next.filter(({ lap }) => lap <= reference.lap)
    : others.sort((a, b) => lapsDone(b) - lapsDone(a))[0]
  return [reference, candidates?.findLast(({ isClean }) => isClean)]
}

function inRaceOrder(lapsByCar: readonly RankedLap[][]): RankedLap[][] {
  const lastEnd = (laps: RankedLap[]) => laps.at(-1)?.endTs ?? 0
  // More laps come first; on equal laps, the car that finished its last one earlier.
  return lapsByCar.toSorted((a, b) => lapsDone(b) - lapsDone(a) || lastEnd(a) - lastEnd(b))
}

function lapsDone(laps: readonly RankedLap[]): number {
  return laps.at(-1)?.lap ?? 0
}

function rankLaps({ driverNumber, completed, options }: CarLaps): RankedLap[] {
  return completed.map(({ lap, startTs, endTs }, index) => {
    // Relies on the options listing the completed laps first and in the same order, as they are
    // paired by index.
    const { lapTime, pit, neutralisation } = options[index] ?? {}
    const publishedMs = toPublishedMs(lapTime)
    const isClean = !pit && !neutralisation && publishedMs !== undefined
    return { driverNumber, lap, endTs, durationMs: publishedMs ?? endTs - startTs, isClean }
  })
}

function selectPair([reference, comparison]: Pair): LapSelection | undefined {
  if (!reference || !comparison) return undefined
  return {
    referenceDriverNumber: reference.driverNumber,
    comparisonDriverNumber: comparison.driverNumber,
    referenceLap: reference.lap,
    comparisonLap: comparison.lap,
    referenceLapMode: 'fixed',
    comparisonLapMode: 'fixed',
    lockLaps: reference.lap === comparison.lap,
  }
}
