import type { LapRecord } from './queries.ts'
import { at, isKnown, last, lastKnownIndex, lerp, lowerBound, type Series } from './series.ts'
import { integrateDistance, stepMetres, type TraceSamples } from './traceSamples.ts'

/** A car leaves the circuit's line about this long before the feed reports it in the pit lane. */
export const PIT_LEAD_MS = 1500

const IN_LAP_END_WINDOW_MS = 30_000

// Each repair fills in track distances from the speed. It returns its input if it has nothing to do.

/** Extends the track distance back to the start of a first lap or out-lap, and on to the end of an in-lap. */
export function offTheTrackEnds(samples: TraceSamples, bounds: LapRecord): TraceSamples {
  return repair(samples, (track, speed, write) => {
    const { ts } = samples
    if (bounds.fromStandstill || bounds.pit === 'out') {
      let anchor = lowerBound(ts, bounds.startTs)
      while (anchor < ts.length && !isKnown(track, anchor)) anchor++
      let metres = at(track, anchor)
      for (
        let index = anchor - 1;
        anchor < ts.length && index >= 0 && !isKnown(track, index);
        index--
      ) {
        metres -= stepMetres(ts, speed, index + 1)
        write(index, metres)
      }
    }

    const anchor = lastKnownIndex(track)
    const endsInPitLane =
      bounds.pitInTs !== undefined && at(ts, anchor + 1) >= bounds.endTs - IN_LAP_END_WINDOW_MS
    if (anchor < 0 || !endsInPitLane) return
    let metres = at(track, anchor)
    for (let index = anchor + 1; index < ts.length; index++) {
      metres += stepMetres(ts, speed, index)
      write(index, metres)
    }
  })
}

/** The engine fills a gap between positions at an even pace; this gives it the car's real pace. */
export function acrossPositionHoles(samples: TraceSamples): TraceSamples {
  const { ts, distance } = samples
  if (!distance) return samples
  return repair(samples, (track, speed, write) => {
    const isHole = (index: number) => isKnown(track, index) && !isKnown(distance, index)
    for (let before = 0; before < ts.length; before++) {
      if (!isKnown(track, before) || !isKnown(distance, before) || !isHole(before + 1)) continue
      let after = before + 1
      while (isHole(after)) after++
      if (isKnown(track, after)) spread(ts, speed, track, before, after, write)
      before = after - 1
    }
  })
}

/** The circuit's line doesn't follow the pit lane, so the lane is spread evenly over its stretch of the line. */
export function throughPitLane(samples: TraceSamples, pitInTs: number): TraceSamples {
  return repair(samples, (track, speed, write) => {
    const from = lowerBound(samples.ts, pitInTs - PIT_LEAD_MS)
    const to = lastKnownIndex(track)
    if (to - from >= 2 && at(track, to) >= at(track, from))
      spread(samples.ts, speed, track, from, to, write)
  })
}

type Write = (index: number, metres: number) => void

/** Copies the track distances at the first write. */
function repair(
  samples: TraceSamples,
  mend: (track: Series, speed: Series, write: Write) => void,
): TraceSamples {
  const { trackDistance, values } = samples
  if (!trackDistance || !values.speed) return samples
  let copy: Float64Array | undefined
  mend(trackDistance, values.speed, (index, metres) => {
    copy ??= Float64Array.from(trackDistance)
    copy[index] = metres
  })
  return copy ? { ...samples, trackDistance: copy } : samples
}

/** Places the samples between two known ones in proportion to what the car has covered. */
function spread(
  ts: Series,
  speed: Series,
  track: Series,
  from: number,
  to: number,
  write: Write,
): void {
  const integral = integrateDistance(ts, speed, from, to)
  const total = last(integral)
  if (!(total > 0)) return
  for (let index = from + 1; index < to; index++) {
    write(index, lerp(at(track, from), at(track, to), at(integral, index - from) / total))
  }
}
