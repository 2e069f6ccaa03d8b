/*
 * Takes one snapshot of the engine and turns it into labelled rows for the debug panel. Values
 * that several rows share are read once at the top, so those rows agree with each other; the
 * remaining figures are read while the array is built. Position, latency and time shifts are in
 * seconds, and the latency comparisons also draw on the sync inputs passed in by the caller.
 * Nothing is kept between calls, so a fresh picture needs another call.
 */
import type { F1TVContentContainer } from '../../../shared/f1tv/contentModel.ts'
import { getCdnType } from '../../../shared/players/cdnType.ts'
import { PanDirection } from '../channelPanner.ts'
import { type DebugRow, rateBuffer, toDecimals } from '../debug/DebugPanel.tsx'
import {
  type ClassicSyncInputs,
  getActualLatency,
  getComparedLatency,
  getRealLatency,
} from './classicSync.ts'
import type { SdkPlayer } from './engine/SdkPlayer.ts'

export interface DebugInputs extends ClassicSyncInputs {
  readonly contentDetails?: F1TVContentContainer
  readonly panDirection?: PanDirection
}

/** Samples the engine for the debug panel, in the order of the panel's rows. */
export function readDebugRows(engine: SdkPlayer, inputs: DebugInputs): DebugRow[] {
  const { timelineStart, liveLatencyDiff, panDirection = PanDirection.CENTER } = inputs
  // The empty fallback lets the destructuring succeed without content details; both key rows then
  // hold undefined.
  const { MeetingKey, MeetingSessionKey } = inputs.contentDetails?.metadata?.emfAttributes ?? {}
  const target = engine.lowLatency?.getTargetLatency()
  const latency = engine.getLatency()
  const compared = getComparedLatency(engine, inputs)
  // A missing or zero operand leaves this undefined, which the colour test below counts as 0. With
  // 15.25 compared against a target of 15, the difference is 0.25 and the row turns red.
  const latencyDiff = compared && target ? compared - target : undefined
  const position = engine.getCurrentTime('relative')
  // Both are 0 for a recording and normally negative for a live stream. With a seek range of 100
  // to 400 and the playhead at 385, they are -15 and -300.
  const [timeShift, maxTimeShift] = [engine.getTimeShift(), engine.getMaxTimeShift()]
  const [video, audio] = [engine.getBufferLevels('video'), engine.getBufferLevels('audio')]
  const playing = engine.getPlayingVideo()
  // Treats `timelineStart` as the time of position 0 and converts seconds to milliseconds: a start
  // of 12:00:00 and position 90 give 12:01:30.
  const interpolated = timelineStart && new Date(timelineStart.getTime() + position * 1000)

  return [
    ['targetLatency', toDecimals(target)],
    ['liveLatency', toDecimals(latency)],
    ['latencyDiff', toDecimals(latencyDiff), Math.abs(latencyDiff ?? 0) < 0.1 ? 'green' : 'red'],
    ['realLiveLatency', toDecimals(getRealLatency(engine, inputs))],
    ['actualLatency', toDecimals(getActualLatency(engine))],
    ['realLiveLatencyDiff', toDecimals(liveLatencyDiff)],
    ['liveLatencyAdjusted', toDecimals((latency ?? 0) - (position + maxTimeShift))],
    ['segmentLatency', toDecimals(position + maxTimeShift - timeShift)],
    ['playbackRate', toDecimals(engine.getPlaybackSpeed())],
    ['panDirection', panDirection],
    ['droppedFrames', engine.video.getVideoPlaybackQuality().droppedVideoFrames],
    ['timeShift', toDecimals(timeShift)],
    ['maxTimeShift', toDecimals(maxTimeShift)],
    ['currentTimeAbsolute', toDecimals(engine.getCurrentTime('absolute'), 4)],
    ['currentTimeRelative', toDecimals(position, 4)],
    ['videoSegmentStartTime', timelineStart?.toISOString()],
    ['currentTimeAbsoluteInterpolated', interpolated?.toISOString()],
    ['videoBufferForward', toDecimals(video.forward), rateBuffer(video.forward, latency)],
    ['audioBufferForward', toDecimals(audio.forward), rateBuffer(audio.forward, latency)],
    ['videoBufferBackward', toDecimals(video.backward)],
    ['audioBufferBackward', toDecimals(audio.backward)],
    ['videoQuality.resolution', playing ? `${playing.width}x${playing.height}` : 'unknown'],
    ['videoQuality.codec', playing?.codec ?? 'unknown'],
    ['frameRate', `${engine.getFrameRate()}fps`],
    ['videoQuality.bitrate', playing?.bitrate],
    ['cdnType', getCdnType(engine.source.manifest?.url)],
    ['drmType', engine.source.drm?.type === 'widevine' ? 'widevine' : 'none'],
    ['meetingKey', MeetingKey],
    ['sessionKey', MeetingSessionKey],
  ]
}
