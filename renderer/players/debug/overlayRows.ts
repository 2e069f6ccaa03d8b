/*
 * Turns a debug sample into the titled, partly coloured rows of the formatted panel.
 * getOverlayRows fixes the order and asks one helper for each group; a helper returns an empty
 * list to leave its group out, so the spreads need no further checks. The functions are pure and
 * keep nothing between samples.
 */
import { formatBitrate } from '../../../shared/players/labels.ts'
import { fixed } from '../health/healthLines.ts'
import type { PlaybackHealthSummary } from '../health/healthRecords.ts'
import { SLOW_SUMMARY_SPEED } from '../health/healthSummary.ts'
import { type DebugRow, rateBuffer } from './DebugPanel.tsx'
import type { PlayerDebugData } from './debugData.ts'

/**
 * Partial, so each helper has to cope with any field being missing.
 */
type Data = Partial<PlayerDebugData>

const UNKNOWN = 'unknown'

/** The rows of the formatted panel, in their order. */
export function getOverlayRows(data: Data): DebugRow[] {
  const { seekRange, stats } = data
  return [
    ...ifPresent('targetLatency', data.targetLatency),
    ...getLatencyRows(data),
    ['playbackRate', data.playbackRate],
    ...ifPresent('panDirection', data.panDirection),
    ...getGateRows(data),
    ['droppedFrames', stats && fixed(stats.droppedFrames, 0)],
    ...(data.playbackHealth ? getHealthRows(data.playbackHealth) : []),
    ...ifPresent('corruptedFrames', stats?.corruptedFrames),
    ['currentTime', data.currentTime],
    ...ifPresent('currentTimeAbsolute', data.currentTimeAsDate),
    ...ifPresent('currentTimeFromNow', data.currentTimeFromNow),
    ...ifPresent('currentTimeAsOffset', data.currentTimeAsOffset),
    ...ifPresent('seekRange.start', seekRange && fixed(seekRange.start, 1)),
    ...ifPresent('seekRange.end', seekRange && fixed(seekRange.end, 1)),
    ...getBufferRows(data),
    ...getTrackRows(data),
    ['cdnType', data.cdnType],
    ['drmType', data.drmType],
    ['meetingKey', data.meetingKey],
    ['sessionKey', data.sessionKey],
  ]
}

/**
 * Without a measured latency the whole group goes, the tracker's state included.
 */
function getLatencyRows(data: Data): DebugRow[] {
  const { latencyDiff, liveLatencyTrackerEnabled: isTracking } = data
  if (!data.liveLatency) return []
  // Strictly less than 0.1 either way counts as on target: a difference of -0.08 is green, 0.25 is
  // red, and an unknown one gets no colour.
  const isOnTarget = latencyDiff === undefined ? undefined : Math.abs(latencyDiff) < 0.1
  return [
    ['liveLatency', data.liveLatency],
    ['realLiveLatency', data.realLiveLatency],
    ['liveEdgeLatency', data.liveEdgeLatency],
    ['latencyDiff', fixed(latencyDiff, 2), colorOf(isOnTarget)],
    ['latencyTracker.enabled', String(isTracking ?? false), colorOf(isTracking)],
  ]
}

function getGateRows({ radioGateOpen: isOpen, radioGateRho, radioGateGain }: Data): DebugRow[] {
  // Tests for undefined and not for falsiness, since a closed gate is false and still deserves its
  // row.
  if (isOpen === undefined) return []
  const text = `${isOpen ? 'open' : 'closed'}  rho ${radioGateRho}  gain ${radioGateGain}`
  return [['radioGate', text, isOpen ? 'green' : undefined]]
}

function getHealthRows(health: PlaybackHealthSummary): DebugRow[] {
  const { speedLast, droppedFrames, totalFrames, pdtLatency, edgeLatency } = health
  // No frames yet would mean dividing by zero, so that counts as 0%. 7 dropped of 200 is 3.5 and
  // shows as 4%.
  const droppedPercent = totalFrames > 0 ? Math.round((100 * droppedFrames) / totalFrames) : 0
  // Only a positive difference needs its sign added; a negative one brings its own minus.
  const diffs = health.trackerSeekDiffs.map((diff) => `${diff > 0 ? '+' : ''}${fixed(diff, 1)}s`)
  // The differences follow the count in brackets, which are left out while there are none.
  const seeks = `${health.trackerSeeks}${diffs.length > 0 ? ` (${diffs.join(' ')})` : ''}`
  return [
    [
      `health.speed (${Math.round(health.seconds)}s)`,
      `${fixed(speedLast, 2)} now, ${fixed(health.speed, 2)} avg, ${fixed(health.speedMin, 2)} min`,
      colorOf(speedLast === undefined ? undefined : speedLast >= SLOW_SUMMARY_SPEED),
    ],
    ['health.dropped', `${droppedFrames}/${totalFrames} (${droppedPercent}%)`],
    ['health.stalls', `${health.decodeStalls} decode, ${health.networkStalls} network`],
    ['health.trackerSeeks', `${seeks}, ${health.refusedSeeks} refused`],
    ['health.latency pdt/edge', `${fixed(pdtLatency?.last, 2)} / ${fixed(edgeLatency?.last, 2)}`],
    ['health.splits/mapping', `${health.latencySplits} / ${health.pdtMappingChanges}`],
  ]
}

/**
 * The forward buffers are rated against the live latency, with a missing buffer rated as 0. The
 * backward ones are only shown and get no colour.
 */
function getBufferRows(data: Data): DebugRow[] {
  const { videoBufferForward: video, audioBufferForward: audio } = data
  const latency = Number(data.liveLatency)
  return [
    ['videoBufferForward', fixed(video, 2), rateBuffer(video ?? 0, latency)],
    ['audioBufferForward', fixed(audio, 2), rateBuffer(audio ?? 0, latency)],
    ['videoBufferBackward', fixed(data.videoBufferBackward, 2)],
    ['audioBufferBackward', fixed(data.audioBufferBackward, 2)],
  ]
}

/**
 * These rows stay in place without a track and read "unknown". The resolution needs both sides, so
 * a width alone is unknown too.
 */
function getTrackRows({ track }: Data): DebugRow[] {
  const { width, height, frameRate, bitrate } = track ?? {}
  return [
    ['track.resolution', width && height ? `${width}x${height}` : UNKNOWN],
    ['track.codec', track?.codec ?? UNKNOWN],
    ['track.mimeType', track?.mimeType ?? UNKNOWN],
    ['track.hdr', track?.hdr ?? UNKNOWN],
    ['track.channelCount', track?.channelCount ?? UNKNOWN],
    ['track.frameRate', frameRate ? `${frameRate}fps` : UNKNOWN],
    ['videoQuality.bitrate', bitrate ? `${formatBitrate(bitrate)} (${bitrate}bps)` : UNKNOWN],
  ]
}

/**
 * Drops every falsy value, not just a missing one: a corruptedFrames of 0 gives no row. A value
 * whose zero matters needs a plain row, as droppedFrames has.
 */
function ifPresent(title: string, value: DebugRow[1]): DebugRow[] {
  return value ? [[title, value]] : []
}

/**
 * Three outcomes: true is green, false is red, and undefined leaves the row uncoloured, so that
 * "not known" doesn't look like a failure.
 */
function colorOf(isGood: boolean | undefined): DebugRow[2] {
  if (isGood === undefined) return undefined
  return isGood ? 'green' : 'red'
}
