/*
 * Turns the feed's keyed records into sorted lists for the standings panels. Sectors and speeds
 * share one path through rank, which differs only in the field picked, the parser and the
 * direction. Predictions are sorted apart, by the feed's own positions.
 */
import type {
  F1LiveTimingState,
  PredictedStanding,
  RankedValue,
  SpeedTrap,
  TimingStatsLine,
} from '../../../../shared/liveTiming/state.ts'
import { parseLapTime, parseSpeed } from '../../../../shared/liveTiming/timingValues.ts'

export interface RankedBest {
  readonly driverNumber: string
  /** Seconds or km/h. */
  readonly value: number
}

/**
 * Sorts last. Being finite, two of them subtract to 0 and keep their order, where Infinity would
 * give NaN.
 */
const UNRANKED = Number.MAX_SAFE_INTEGER

export function rankSector(state: F1LiveTimingState, sectorIndex: number): RankedBest[] {
  return rank(state, (line) => line.BestSectors?.[sectorIndex], parseLapTime, 1)
}

export function rankSpeed(state: F1LiveTimingState, trap: SpeedTrap): RankedBest[] {
  return rank(state, (line) => line.BestSpeeds?.[trap], parseSpeed, -1)
}

/** The standings with their keys, by predicted position. */
export function rankPredictions<Standing extends PredictedStanding>(
  standings: Readonly<Record<string, Standing>> | undefined,
): [key: string, standing: Standing][] {
  // The current position stands in for a missing prediction.
  const placeOf = (standing: Standing) =>
    standing.PredictedPosition ?? standing.CurrentPosition ?? UNRANKED
  return Object.entries(standings ?? {}).sort(([, a], [, b]) => placeOf(a) - placeOf(b))
}

/** The values decide, as the feed's ranks can come a message later. Its ranks only break ties. */
function rank(
  state: F1LiveTimingState,
  pick: (line: TimingStatsLine) => RankedValue | undefined,
  parse: (text: string) => number,
  direction: 1 | -1,
): RankedBest[] {
  return Object.entries(state.TimingStats?.Lines ?? {})
    .map(([driverNumber, line]) => {
      // A driver without this best parses an empty text. The filter below keeps only values above
      // 0, which drops 0 and NaN alike.
      const { Value = '', Position = UNRANKED } = pick(line) ?? {}
      return { driverNumber, value: parse(Value), Position }
    })
    .filter(({ value }) => value > 0)
    .sort((a, b) => direction * (a.value - b.value) || a.Position - b.Position)
    .map(({ driverNumber, value }) => ({ driverNumber, value }))
}
