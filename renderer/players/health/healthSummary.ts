/*
 * Does the arithmetic behind the health summaries. Two neighbouring samples are measured into an
 * interval, which the caller must add to the window itself, and a window is then reduced to one
 * summary. An interval that is unfit for judging speed still contributes its frames, but adds
 * nothing to the media and requested seconds from which the overall speed comes. Summarising
 * leaves the window unchanged, so it can also be done midway.
 */
import type {
  HealthCounters,
  LatencyStats,
  PlaybackHealthSummary,
  PlaybackInterval,
  PlaybackSample,
} from './healthRecords.ts'

/** The stretch of playback that one summary covers. */
export interface HealthWindow {
  readonly samples: PlaybackSample[]
  readonly intervals: PlaybackInterval[]
  readonly counters: HealthCounters
}

/** Samples further apart than this say nothing about playback: the page was probably asleep. */
export const MAX_INTERVAL_SECONDS = 5
/**
 * Higher than the monitor's limit of 0.9 for a slow run, so an interval at 0.93 adds to
 * slowSeconds without leading to an event.
 */
export const SLOW_SUMMARY_SPEED = 0.95

export function startWindow(samples: PlaybackSample[]): HealthWindow {
  // Each window needs its own object, because the monitor changes these counters in place.
  const counters = {
    decodeStalls: 0,
    networkStalls: 0,
    trackerSeeks: 0,
    trackerSeekDiffs: [],
    refusedSeeks: 0,
    clockOffsetChanges: 0,
    latencySplits: 0,
    pdtMappingChanges: 0,
  }
  return { samples, intervals: [], counters }
}

/** `isDisturbed` says that the player waited or was made to seek between the two samples. */
export function measure(
  previous: PlaybackSample,
  current: PlaybackSample,
  isDisturbed: boolean,
): PlaybackInterval | undefined {
  const wall = (current.wallMs - previous.wallMs) / 1000
  if (wall <= 0 || wall > MAX_INTERVAL_SECONDS) return undefined

  // The rate may have changed between the samples, so the mean stands for both: 1 and 1.1 give
  // 1.05, which requests 1.05 s in 1 s.
  const playbackRate = (previous.playbackRate + current.playbackRate) / 2
  const media = current.currentTime - previous.currentTime
  const requested = wall * playbackRate
  const isPlaying = !previous.paused && !current.paused
  const isSteady = [previous, current].every(({ seeking, buffering }) => !seeking && !buffering)
  // The extra second allows for a playhead that advances unevenly. With 1 s requested, 1.8 s of
  // media is accepted and 2.5 s is taken for a jump. Requiring more than 0 also keeps the division
  // below valid at rate 0.
  const isPlausible = requested > 0 && media >= 0 && media <= requested + 1
  const isClean = isPlaying && !isDisturbed && isSteady && isPlausible
  return {
    wallSeconds: isPlaying ? wall : 0,
    playbackRate,
    speed: isClean ? media / requested : undefined,
    mediaSeconds: isClean ? media : 0,
    requestedSeconds: isClean ? requested : 0,
    droppedFrames: growth(previous.droppedFrames, current.droppedFrames),
    totalFrames: growth(previous.totalFrames, current.totalFrames),
  }
}

/** Returns `undefined` for a window without samples. */
export function summarise(window: HealthWindow): PlaybackHealthSummary | undefined {
  const { samples, intervals, counters } = window
  const [first, last] = [samples[0], samples.at(-1)]
  if (!first || !last) return undefined

  const total = (read: (interval: PlaybackInterval) => number) =>
    intervals.reduce((sum, interval) => sum + read(interval), 0)
  const secondsWhere = (holds: (interval: PlaybackInterval) => boolean) =>
    total((interval) => (holds(interval) ? interval.wallSeconds : 0))
  // The overall speed divides total media by total requested time, so long intervals weigh more. 1
  // s at speed 0.5 and 3 s at speed 1 give 3.5 / 4 = 0.875, not the plain mean of 0.75.
  const requested = total(({ requestedSeconds }) => requestedSeconds)

  // An interval without a speed counts as 1 for slowSeconds and is therefore not slow. The rate
  // bands leave 0.001 on either side of 1 for rounding.
  return {
    ...counters,
    seconds: Math.max(0, (last.wallMs - first.wallMs) / 1000),
    pdtLatency: getStats(samples.map(({ pdtLatency }) => pdtLatency)),
    edgeLatency: getStats(samples.map(({ edgeLatency }) => edgeLatency)),
    rateBelow: secondsWhere(({ playbackRate }) => playbackRate < 0.999),
    rateAt: secondsWhere(({ playbackRate }) => playbackRate >= 0.999 && playbackRate <= 1.001),
    rateAbove: secondsWhere(({ playbackRate }) => playbackRate > 1.001),
    speed: requested > 0 ? total(({ mediaSeconds }) => mediaSeconds) / requested : undefined,
    speedMin: getStats(intervals.map(({ speed }) => speed))?.min,
    speedLast: intervals.at(-1)?.speed,
    slowSeconds: secondsWhere(({ speed = 1 }) => speed < SLOW_SUMMARY_SPEED),
    droppedFrames: total(({ droppedFrames }) => droppedFrames),
    totalFrames: total(({ totalFrames }) => totalFrames),
    latencySource: last.latencySource,
    targetLatency: last.targetLatency,
    trackerEnabled: last.trackerEnabled,
    height: last.height,
    codec: last.codec,
    frameRate: last.frameRate,
    bufferAhead: last.bufferAhead,
    clockOffsetMs: last.clockOffsetMs,
  }
}

/** A counter that went down has started again with a new media element. */
function growth(before: number | undefined, after: number | undefined): number {
  if (after === undefined) return 0
  // From 120 to 125 the growth is 5; from 120 to 5 it is also 5, all of it from the new count. A
  // first reading counts in full.
  return before === undefined || after < before ? Math.max(0, after) : after - before
}

function getStats(readings: readonly (number | undefined)[]): LatencyStats | undefined {
  // Drops NaN as well as undefined, since a single NaN would spoil both min and max. `last` is
  // thus the last known reading, which may be older than the last sample.
  const values = readings.filter((value): value is number => Number.isFinite(value))
  const last = values.at(-1)
  if (last === undefined) return undefined
  return { last, min: Math.min(...values), max: Math.max(...values) }
}
