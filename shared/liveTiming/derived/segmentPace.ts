import { listLength } from '../feedList.ts'
import { decodeGapSeriesKey, dropLapNumber, generatePrevGapSeriesKeys } from '../gapSeriesKey.ts'
import type { LiveTimingPatch } from '../patches.ts'
import type { SegmentDeltaFIFO, SegmentGapTimeSeries, TimingLine } from '../state.ts'
import { isKnockedOut, isRetired, isStopped, isUnusableSegmentStatus } from '../timingCodes.ts'
import { derivedPatch, type LineChange, NO_PATCHES } from './lineChange.ts'

/** The quantile of the cars' latest times that counts as a mini-sector's typical time. */
export const QUANTILE_PCT = 0.65

/** Times made up from typical ones, earliest first, and the last of them. */
type Estimates = [patches: readonly LiveTimingPatch[], lastTs: number | undefined]

export function typicalSegmentMs(fifo: SegmentDeltaFIFO, key: string): number | undefined {
  const times = Object.values(fifo[dropLapNumber(key)] ?? {})
    .map((sample) => sample.SegmentDelta ?? NaN)
    .filter((time) => !Number.isNaN(time))
    .sort((a, b) => a - b)

  const rank = (times.length - 1) * QUANTILE_PCT
  const below = times[Math.floor(rank)]
  if (below === undefined) return undefined
  return below + (rank % 1) * ((times[Math.floor(rank) + 1] ?? below) - below)
}

/** A car that is out sets no pace any more. */
export function evictFromSegmentDeltaFIFO(line: LineChange): readonly LiveTimingPatch[] {
  const { state, patch, racingNumber, change, previousLine } = line
  const status = change.Status
  if (status === undefined || status === previousLine?.Status) return NO_PATCHES
  if (!isKnockedOut(status) && !isRetired(status) && !isStopped(status)) return NO_PATCHES

  const keys = Object.keys(state.SegmentDeltaFIFO ?? {})
  const data = Object.fromEntries(keys.map((key) => [key, { _deleted: [racingNumber] }]))
  return [derivedPatch(patch, 'SegmentDeltaFIFO', data)]
}

/** Reference times for the mini-sectors before `key` that no car was recorded in. */
export function generateMissingSegmentReferenceTimestamps(
  series: SegmentGapTimeSeries,
  fifo: SegmentDeltaFIFO,
  key: string,
  patch: LiveTimingPatch,
  previousLine: TimingLine | undefined,
): Estimates {
  const missingKeys: string[] = []
  for (const earlierKey of keysBefore(key, previousLine)) {
    const referenceTs = series[earlierKey]?.ReferenceTs
    if (referenceTs !== undefined) {
      return estimateAlong(missingKeys, referenceTs, fifo, patch, (ts) => ({ ReferenceTs: ts }))
    }
    missingKeys.unshift(earlierKey)
  }
  return [NO_PATCHES, undefined]
}

/** Times for a car in the pit lane, as if it had gone on at the typical pace from its last known one. */
export function generateInvalidSegmentTimestamps(
  series: SegmentGapTimeSeries,
  fifo: SegmentDeltaFIFO,
  key: string,
  patch: LiveTimingPatch,
  previousLine: TimingLine | undefined,
  racingNumber: string,
): Estimates {
  const chain = [key]
  for (const earlierKey of keysBefore(key, previousLine)) {
    const entry = series[earlierKey]?.Drivers?.[racingNumber]
    if (entry?.ts !== undefined) {
      return estimateAlong(chain, entry.ts, fifo, patch, (ts, SegmentDelta) => ({
        Drivers: { [racingNumber]: { SegmentDelta, ts } },
      }))
    }
    if (!isUnusableSegmentStatus(entry?.Segment?.Status)) break
    chain.unshift(earlierKey)
  }
  return [NO_PATCHES, undefined]
}

function estimateAlong(
  keys: readonly string[],
  fromTs: number,
  fifo: SegmentDeltaFIFO,
  source: LiveTimingPatch,
  toBucket: (ts: number, typicalMs: number | undefined) => object,
): Estimates {
  let ts = fromTs
  const patches = keys.map((key) => {
    const typicalMs = typicalSegmentMs(fifo, key)
    ts += typicalMs ?? 0
    return derivedPatch(source, 'SegmentGapTimeSeries', { [key]: toBucket(ts, typicalMs) })
  })
  return [patches, ts]
}

function keysBefore(key: string, line: TimingLine | undefined): Iterable<string> {
  // Only the line's sectors tell how a lap is divided.
  if (!line?.Sectors || listLength(line.Sectors) === 0) return []
  const { lapNumber, sectorNumber, segmentNumber } = decodeGapSeriesKey(key)
  return generatePrevGapSeriesKeys(lapNumber, sectorNumber, segmentNumber, line.Sectors)
}
