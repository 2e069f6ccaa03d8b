import { modulo } from '../numbers.ts'
import type { LapAxis } from './lapAxis.ts'
import { type LapDistanceMeasure, lapDistance } from './lapDistance.ts'
import { lineCrossingTs } from './lineCrossing.ts'
import type { LapRecord } from './queries.ts'
import { at } from './series.ts'
import { interpolateLapEdges, type TraceSamples } from './traceSamples.ts'
import { acrossPositionHoles, offTheTrackEnds, throughPitLane } from './trackRepairs.ts'

/** The timing feed counts a lap some time after the car has crossed the line, seldom before. */
export const LINE_SEARCH_BEFORE_MS = 3000
const LINE_SEARCH_AFTER_MS = 1000
const SHORTEST_LAP_MS = 20_000

export interface LapCut {
  readonly samples: TraceSamples
  readonly startTs: number
  readonly endTs: number
  /** How far past the timing line the cut starts; negative before it. */
  readonly trackStartMetres: number
}

export interface MeasuredLap {
  readonly cut: LapCut
  readonly measured: LapDistanceMeasure | undefined
}

/** Cuts a lap and measures it. Crossings are trusted only if the track distance they come from is. */
export function measureLapAtLine(
  bounds: LapRecord,
  samples: TraceSamples,
  lapMetres: number | undefined,
  searchEnd: boolean,
  preferred?: LapAxis,
): MeasuredLap {
  const cut = lapAtLine(bounds, samples, lapMetres, searchEnd)
  const measured = lapDistance(cut.samples, preferred)
  const keptEdges = cut.startTs === bounds.startTs && cut.endTs === bounds.endTs
  if (measured?.source === 'track' || keptEdges) return { cut, measured }

  const plainCut = lapAtLine(bounds, samples, undefined, searchEnd)
  return { cut: plainCut, measured: lapDistance(plainCut.samples, preferred) }
}

/** Cuts a lap where the car crossed the timing line. An edge without a crossing keeps the feed's time. */
export function lapAtLine(
  bounds: LapRecord,
  samples: TraceSamples,
  lapMetres: number | undefined,
  searchEnd: boolean,
): LapCut {
  let repaired = acrossPositionHoles(offTheTrackEnds(samples, bounds))
  if (bounds.pitInTs !== undefined) repaired = throughPitLane(repaired, bounds.pitInTs)

  const crossingNear = (ts: number, notBeforeTs = -Infinity) =>
    lineCrossingTs(
      repaired,
      lapMetres ?? 0,
      Math.max(ts - LINE_SEARCH_BEFORE_MS, notBeforeTs),
      ts + LINE_SEARCH_AFTER_MS,
      ts,
    )

  const startsOnTrack = !bounds.fromStandstill && bounds.pit !== 'out'
  const startCrossingTs = startsOnTrack ? crossingNear(bounds.startTs) : undefined
  const startTs = startCrossingTs ?? bounds.startTs
  const endsOnTrack = searchEnd && bounds.pitInTs === undefined
  const endCrossingTs = endsOnTrack
    ? crossingNear(bounds.endTs, startTs + SHORTEST_LAP_MS)
    : undefined
  const endTs = endCrossingTs ?? bounds.endTs

  let cut = interpolateLapEdges({ startTs, endTs }, repaired)
  if (startCrossingTs !== undefined) cut = putOnLine(cut, 0, lapMetres)
  if (endCrossingTs !== undefined) cut = putOnLine(cut, cut.ts.length - 1, lapMetres)
  const trackStartMetres =
    startCrossingTs === undefined ? metresPastLine(cut.trackDistance?.[0], lapMetres) : 0
  return { samples: cut, startTs, endTs, trackStartMetres }
}

/**
 * At a crossing the car is on the line, whatever the jittery positions around it say. All distances
 * count from the first sample, so its error of a few metres would shift the whole lap.
 */
function putOnLine(
  samples: TraceSamples,
  index: number,
  lapMetres: number | undefined,
): TraceSamples {
  const trackDistance = Float64Array.from(samples.trackDistance ?? [])
  trackDistance[index] = at(trackDistance, index) - metresPastLine(trackDistance[index], lapMetres)
  return { ...samples, trackDistance }
}

function metresPastLine(trackMetres = Number.NaN, lapMetres = 0): number {
  if (!Number.isFinite(trackMetres) || !(lapMetres > 0)) return 0
  const metres = modulo(trackMetres, lapMetres)
  return metres >= lapMetres / 2 ? metres - lapMetres : metres
}
