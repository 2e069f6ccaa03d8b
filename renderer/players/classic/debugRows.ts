import type { F1TVContentContainer } from '../../../shared/f1tv/contentModel.ts'
import { getCdnType } from '../../../shared/players/cdnType.ts'
import { PanDirection } from '../channelPanner.ts'
import {
  type ClassicSyncInputs,
  getActualLatency,
  getComparedLatency,
  getRealLatency,
} from './classicSync.ts'
import type { SdkPlayer } from './engine/SdkPlayer.ts'

export type DebugRow = readonly [title: string, value?: string | number, color?: 'green' | 'red']

export interface DebugInputs extends ClassicSyncInputs {
  readonly contentDetails?: F1TVContentContainer
  readonly panDirection?: PanDirection
}

/** Samples the engine for the debug panel, in the order of the panel's rows. */
export function readDebugRows(engine: SdkPlayer, inputs: DebugInputs): DebugRow[] {
  const { timelineStart, liveLatencyDiff, panDirection = PanDirection.CENTER } = inputs
  const { MeetingKey, MeetingSessionKey } = inputs.contentDetails?.metadata?.emfAttributes ?? {}
  const target = engine.lowLatency?.getTargetLatency()
  const latency = engine.getLatency()
  const compared = getComparedLatency(engine, inputs)
  const latencyDiff = compared && target ? compared - target : undefined
  const position = engine.getCurrentTime('relative')
  const [timeShift, maxTimeShift] = [engine.getTimeShift(), engine.getMaxTimeShift()]
  const [video, audio] = [engine.getBufferLevels('video'), engine.getBufferLevels('audio')]
  const playing = engine.getPlayingVideo()
  const interpolated = timelineStart && new Date(timelineStart.getTime() + position * 1000)

  return [
    ['targetLatency', fixed(target)],
    ['liveLatency', fixed(latency)],
    ['latencyDiff', fixed(latencyDiff), Math.abs(latencyDiff ?? 0) < 0.1 ? 'green' : 'red'],
    ['realLiveLatency', fixed(getRealLatency(engine, inputs))],
    ['actualLatency', fixed(getActualLatency(engine))],
    ['realLiveLatencyDiff', fixed(liveLatencyDiff)],
    ['liveLatencyAdjusted', fixed((latency ?? 0) - (position + maxTimeShift))],
    ['segmentLatency', fixed(position + maxTimeShift - timeShift)],
    ['playbackRate', fixed(engine.getPlaybackSpeed())],
    ['panDirection', panDirection],
    ['droppedFrames', engine.video.getVideoPlaybackQuality().droppedVideoFrames],
    ['timeShift', fixed(timeShift)],
    ['maxTimeShift', fixed(maxTimeShift)],
    ['currentTimeAbsolute', fixed(engine.getCurrentTime('absolute'), 4)],
    ['currentTimeRelative', fixed(position, 4)],
    ['videoSegmentStartTime', timelineStart?.toISOString()],
    ['currentTimeAbsoluteInterpolated', interpolated?.toISOString()],
    ['videoBufferForward', fixed(video.forward), rateBuffer(video.forward, latency)],
    ['audioBufferForward', fixed(audio.forward), rateBuffer(audio.forward, latency)],
    ['videoBufferBackward', fixed(video.backward)],
    ['audioBufferBackward', fixed(audio.backward)],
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

function fixed(value: number | undefined, decimals = 2): string | undefined {
  return Number.isFinite(value) ? value?.toFixed(decimals) : undefined
}

/** A live player that keeps up has buffered nearly all that lies between it and real time. */
function rateBuffer(forwardSeconds: number, latency = 0): 'green' | 'red' {
  return latency - forwardSeconds > 10 ? 'red' : 'green'
}
