/*
 * Turns a completed mini-sector into patches for the gap series, where each bucket holds a
 * reference time and the cars' entries, and for the pace samples that estimates are drawn from. A
 * crossing is found first, then recorded against the buckets as they were before the patch. The
 * patches' order matters: estimates come ahead of the car's own entry, and clearing the pace comes
 * after adding the new sample.
 */
import { dropLapNumber, encodeGapSeriesKey, prevGapSeriesKey } from '../gapSeriesKey.ts'
import type { LiveTimingPatch } from '../patches.ts'
import type { SegmentGapBucket, SegmentGapDriverEntry } from '../state.ts'
import { isTakenChequered, isUnusableSegmentStatus, SegmentStatus } from '../timingCodes.ts'
import { parseGap } from '../timingValues.ts'
import { areLapsCounting, derivedPatch, isRace, type LineChange, NO_PATCHES } from './lineChange.ts'
import { findSegmentCrossing, type SegmentCrossing } from './segmentCrossing.ts'
import {
  generateInvalidSegmentTimestamps,
  generateMissingSegmentReferenceTimestamps,
  typicalSegmentMs,
} from './segmentPace.ts'

/** After a break as long as this, the earlier pace says nothing about the new one. */
const STALE_REFERENCE_MS = 300_000

type Writable<Record> = { -readonly [Key in keyof Record]: Record[Key] }

/** Records a car's time and gaps at the end of a mini-sector. */
export function deriveSegmentGap(line: LineChange): readonly LiveTimingPatch[] {
  const { state, change, previousLine } = line
  if (!change.Sectors || !areLapsCounting(state)) return NO_PATCHES
  if (isRace(state) && isTakenChequered(change.Status ?? previousLine?.Status ?? 0)) {
    return NO_PATCHES
  }
  const crossing = findSegmentCrossing(line)
  return crossing ? recordCrossing(line, crossing) : NO_PATCHES
}

function recordCrossing(line: LineChange, { lap, sector, segment, record }: SegmentCrossing) {
  const { state, patch, racingNumber, previousLine } = line
  const { SegmentGapTimeSeries: series = {}, SegmentDeltaFIFO: fifo = {} } = state
  const key = encodeGapSeriesKey(lap, sector, segment)
  const bucket = series[key]
  // The first record of a car in a bucket stands; later status changes of the same mini-sector add
  // nothing.
  if (bucket?.Drivers?.[racingNumber]) return NO_PATCHES

  const previousKey = prevGapSeriesKey(lap, sector, segment, previousLine?.Sectors ?? [])
  const previousBucket = previousKey === undefined ? undefined : series[previousKey]
  const previousEntry = previousBucket?.Drivers?.[racingNumber]
  const patches: LiveTimingPatch[] = []

  const needsReference = bucket?.ReferenceTs === undefined
  let earlierReferenceTs = previousBucket?.ReferenceTs
  let isStale = false
  // The search further back is needed only when the preceding bucket has no reference. It also
  // yields fills for the buckets skipped in between.
  if (needsReference && earlierReferenceTs === undefined) {
    const [fills, lastTs] = generateMissingSegmentReferenceTimestamps(
      series,
      fifo,
      key,
      patch,
      previousLine,
    )
    patches.push(...fills)
    isStale = lastTs !== undefined && Math.abs(patch.ts - lastTs) > STALE_REFERENCE_MS
    earlierReferenceTs = isStale ? patch.ts : lastTs
  }

  // The estimates include this bucket. They go first, and the entry below has no `ts` key unless
  // its status is usable, so it doesn't overwrite the estimated time.
  if (record.Status === SegmentStatus.IN_PIT) {
    const [estimates] = generateInvalidSegmentTimestamps(
      series,
      fifo,
      key,
      patch,
      previousLine,
      racingNumber,
    )
    patches.push(...estimates)
  }

  const entry = gapsOf(line, bucket)
  entry.Segment = record
  if (!isUnusableSegmentStatus(record.Status)) {
    entry.ts = patch.ts
    entry.SegmentDelta = previousEntry?.ts ? patch.ts - previousEntry.ts : undefined
    // After an unusable mini-sector the previous time may be an estimate, so the difference is
    // kept in the entry but not used as a pace sample.
    if (!isUnusableSegmentStatus(previousEntry?.Segment?.Status)) {
      const samples = { [racingNumber]: { ts: entry.ts, SegmentDelta: entry.SegmentDelta } }
      patches.push(derivedPatch(patch, 'SegmentDeltaFIFO', { [dropLapNumber(key)]: samples }))
    }
  }
  // Pushed after the new sample, so that a sample under one of the old keys is dropped as well.
  if (isStale) {
    patches.push(derivedPatch(patch, 'SegmentDeltaFIFO', { _deleted: Object.keys(fifo) }))
  }

  const bucketChange: Writable<SegmentGapBucket> = { Drivers: { [racingNumber]: entry } }
  if (needsReference) {
    const typicalMs = typicalSegmentMs(fifo, key)
    // With an earlier reference of 57,300 and a typical time of 3650 this gives 60,950. If either
    // is unknown, the car's own time becomes the reference.
    bucketChange.ReferenceTs =
      earlierReferenceTs === undefined || typicalMs === undefined
        ? patch.ts
        : earlierReferenceTs + typicalMs
  }
  if (!bucket?.TrackStatus && state.TrackStatus?.Status) {
    bucketChange.TrackStatus = state.TrackStatus.Status
  }
  patches.push(derivedPatch(patch, 'SegmentGapTimeSeries', { [key]: bucketChange }))
  return patches
}

function gapsOf(
  { patch, change, previousLine }: LineChange,
  bucket: SegmentGapBucket | undefined,
): Writable<SegmentGapDriverEntry> {
  const Position = Number.parseInt(change.Position || previousLine?.Position || '0', 10)
  if (Position === 1) return { GapToLeader: 0, IntervalToPositionAhead: 0, Position }

  // `||` makes an empty string fall back to the previous line, just as a missing field does.
  const gap = change.GapToLeader || previousLine?.GapToLeader
  const interval =
    change.IntervalToPositionAhead?.Value || previousLine?.IntervalToPositionAhead?.Value
  return {
    GapToLeader: gap?.endsWith('L') ? secondsSinceLeader(bucket, patch.ts) : parseGap(gap),
    IntervalToPositionAhead: parseGap(interval),
    Position,
  }
}

/** The feed gives a lapped car's gap in laps; the leader's passage through the same bucket gives it in time. */
function secondsSinceLeader(bucket: SegmentGapBucket | undefined, ts: number): number | undefined {
  // The bucket is as it was before this patch, so the leader must have been recorded here earlier;
  // otherwise the gap stays undefined.
  const leaderTs = Object.values(bucket?.Drivers ?? {}).find((entry) => entry.Position === 1)?.ts
  return leaderTs === undefined ? undefined : (ts - leaderTs) / 1000
}
