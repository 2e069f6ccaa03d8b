/*
 * Turns health events and summaries into single lines of text for the log. Each formatter builds a
 * list of phrases; a shared last step drops the false ones, joins the rest with commas and puts
 * the prefix and the player's label in front. The number helpers print a question mark for a value
 * that is absent or not finite, so incomplete readings still give a complete line.
 */
import { PLAYBACK_HEALTH_LOG_PREFIX } from '../../../shared/logPrefixes.ts'
import type { LatencyStats, PlaybackHealthEvent, PlaybackHealthSummary } from './healthRecords.ts'

export function formatPlaybackHealthEvent(label: string, event: PlaybackHealthEvent): string {
  return toLine(label, describeEvent(event))
}

export function formatPlaybackHealthSummary(label: string, summary: PlaybackHealthSummary): string {
  const { droppedFrames, totalFrames, trackerSeeks, trackerSeekDiffs, frameRate } = summary
  const { round } = Math
  const latencies = `pdt ${stats(summary.pdtLatency)} edge ${stats(summary.edgeLatency)}`
  const tracker = summary.trackerEnabled ? `tracker on ${summary.latencySource}` : 'tracker off'
  // Without any frames the division would give NaN, so the share is unknown. 3 dropped out of 200
  // are 1.5% and print as 2%.
  const share = totalFrames > 0 ? `${round((100 * droppedFrames) / totalFrames)}%` : '?'
  // Holds at most the last three seeks, while the count printed before it covers the whole window,
  // so the two can differ.
  const diffs = trackerSeekDiffs.map((diff) => `${signed(diff, 1)}s`).join(' ')
  // Height and frame rate print as "?" when they are 0 as well as when they are absent.
  return toLine(label, [
    `latency ${latencies} target ${fixed(summary.targetLatency, 1)} (${tracker})`,
    `rate <1 ${round(summary.rateBelow)}s =1 ${round(summary.rateAt)}s >1 ${round(summary.rateAbove)}s`,
    `speed ${fixed(summary.speed, 2)} (min ${fixed(summary.speedMin, 2)}, slow ${round(summary.slowSeconds)}s)`,
    `dropped ${droppedFrames}/${totalFrames} (${share})`,
    `stalls ${summary.decodeStalls} decode ${summary.networkStalls} network`,
    `tracker seeks ${trackerSeeks > 0 ? `${trackerSeeks} (${diffs})` : 0}`,
    `refused seeks ${summary.refusedSeeks}`,
    `latency splits ${summary.latencySplits}`,
    `pdt mapping changes ${summary.pdtMappingChanges}`,
    `${summary.height || '?'}p ${summary.codec ?? '?'} ${frameRate ? round(frameRate) : '?'}fps`,
    `buffer ${fixed(summary.bufferAhead, 1)}s`,
    `clock offset ${fixed(summary.clockOffsetMs, 0)}ms (${summary.clockOffsetChanges} changes)`,
  ])
}

/** Returns "?" for a number that is unknown. */
export function fixed(value: number | undefined, decimals: number): string {
  return value !== undefined && Number.isFinite(value) ? value.toFixed(decimals) : '?'
}

/**
 * The switch has no default, so with strict null checks a new event kind fails to compile until it
 * gets a case here.
 */
function describeEvent(event: PlaybackHealthEvent): (string | false)[] {
  switch (event.kind) {
    // Speed and dropped frames are left out when absent instead of shown as "?". They are compared
    // with undefined, so a count of 0 still appears.
    case 'decoder-stall':
      return [
        `decoder stall (${event.reason === 'slow' ? 'media clock lagging' : 'waiting with media buffered'})`,
        `rate ${fixed(event.playbackRate, 2)}`,
        event.speed !== undefined && `speed ${fixed(event.speed, 2)}`,
        `buffer ${fixed(event.bufferAhead, 1)}s`,
        event.droppedFrames !== undefined && `dropped ${event.droppedFrames}`,
        `latency ${fixed(event.latency, 1)}`,
      ]
    case 'tracker-seek':
      return [`tracker seek ${signed(event.latencyDiff, 1)}s (${latencyAndTarget(event)})`]
    case 'tracker-seek-refused':
      return [
        `tracker wants to seek ${signed(event.latencyDiff, 1)}s but the target is outside the seek range`,
        latencyAndTarget(event),
        `rate stays ${fixed(event.playbackRate, 2)}`,
        seekRange(event),
      ]
    case 'clock-offset':
      return [
        `clock offset changed ${fixed(event.fromMs, 0)}ms -> ${fixed(event.toMs, 0)}ms`,
        `latency ${fixed(event.latencyBefore, 1)} -> ${fixed(event.latencyAfter, 1)}`,
      ]
    case 'latency-split':
      return [
        'latency split',
        `pdt ${signed(event.pdtDelta, 2)}s edge ${signed(event.edgeDelta, 2)}s`,
        `pdt mapping ${timeOfDay(event.mappingBefore)} -> ${timeOfDay(event.mappingAfter)}`,
        `playhead ${fixed(event.currentTime, 2)}`,
        seekRange(event),
      ]
    case 'pdt-mapping':
      return [
        `pdt mapping moved ${signed(event.shift, 3)}s`,
        `${timeOfDay(event.from)} -> ${timeOfDay(event.to)}`,
        `playhead ${fixed(event.currentTime, 2)}`,
      ]
  }
}

function toLine(label: string, parts: readonly (string | false)[]): string {
  return `${PLAYBACK_HEALTH_LOG_PREFIX} ${label}: ${parts.filter(Boolean).join(', ')}`
}

function latencyAndTarget(event: { latency?: number; targetLatency?: number }): string {
  return `latency ${fixed(event.latency, 1)}, target ${fixed(event.targetLatency, 1)}`
}

function seekRange(event: { seekRangeStart: number; seekRangeEnd: number }): string {
  return `seek range ${fixed(event.seekRangeStart, 2)}-${fixed(event.seekRangeEnd, 2)}`
}

/**
 * The latest value comes first and the range follows, as in "12.3 (11.8-13.0)".
 */
function stats(latency: LatencyStats | undefined): string {
  if (!latency) return '?'
  return `${fixed(latency.last, 1)} (${fixed(latency.min, 1)}-${fixed(latency.max, 1)})`
}

/**
 * Adds only the plus, since toFixed writes the minus itself. Zero gets a plus, and a value that
 * isn't finite gives a bare "?".
 */
function signed(value: number, decimals: number): string {
  return `${Number.isFinite(value) && value >= 0 ? '+' : ''}${fixed(value, decimals)}`
}

/**
 * "none" means that there was no mapping, "?" that the number makes no valid date.
 */
function timeOfDay(epochSeconds: number | undefined): string {
  if (epochSeconds === undefined) return 'none'
  const date = new Date(Math.round(epochSeconds * 1000))
  // The check must come first, because toISOString throws on an invalid date. Cutting from the end
  // keeps the time whatever the length of the year: 2 s after the epoch gives "00:00:02.000Z".
  return Number.isNaN(date.getTime()) ? '?' : date.toISOString().slice(-'00:00:00.000Z'.length)
}
