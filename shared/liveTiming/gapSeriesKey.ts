import { invariant } from '../invariant.ts'
import { zeroPad } from '../text.ts'
import { type FeedList, listLength } from './feedList.ts'
import type { TimingSector } from './state.ts'

/** Sectors and segments count from 1. */
export interface GapSeriesKeyParts {
  readonly lapNumber: number
  readonly sectorNumber: number
  readonly segmentNumber: number
}

/** "L05:S2:MS03": up to lap 99 these sort as texts in running order. */
export function encodeGapSeriesKey(lap: number, sector: number, segment: number): string {
  return `L${zeroPad(lap)}:S${sector}:MS${zeroPad(segment)}`
}

export function decodeGapSeriesKey(key: string): GapSeriesKeyParts {
  const match = /^L(\d+):S(\d+):MS(\d+)$/.exec(key)
  invariant(match, `Invalid gap series key: ${key}`)
  return {
    lapNumber: Number(match[1]),
    sectorNumber: Number(match[2]),
    segmentNumber: Number(match[3]),
  }
}

/** "S2:MS03": the same mini-sector on every lap. */
export function dropLapNumber(key: string): string {
  return key.slice(key.indexOf(':') + 1)
}

/** `sectors`, those of a timing line, tell how the lap is divided. */
export function prevGapSeriesKey(
  lap: number,
  sector: number,
  segment: number,
  sectors: FeedList<TimingSector>,
): string | undefined {
  if (segment !== 1) return encodeGapSeriesKey(lap, sector, segment - 1)
  if (lap === 1 && sector === 1) return undefined

  const [lapBefore, sectorBefore] =
    sector === 1 ? [lap - 1, listLength(sectors)] : [lap, sector - 1]
  const lastSegment = listLength(sectors[sectorBefore - 1]?.Segments)
  return encodeGapSeriesKey(lapBefore, sectorBefore, lastSegment)
}

/** The keys before a mini-sector, nearest first, back to the first of lap 1. */
export function* generatePrevGapSeriesKeys(
  lap: number,
  sector: number,
  segment: number,
  sectors: FeedList<TimingSector>,
): Generator<string> {
  let at: GapSeriesKeyParts = { lapNumber: lap, sectorNumber: sector, segmentNumber: segment }
  while (at.lapNumber > 1 || at.sectorNumber > 1 || at.segmentNumber > 1) {
    const key = prevGapSeriesKey(at.lapNumber, at.sectorNumber, at.segmentNumber, sectors)
    if (key === undefined) return
    yield key
    at = decodeGapSeriesKey(key)
  }
}
