/*
 * Takes one sample of a player for the debug views. readDebugData reads the current instance from
 * its ref at call time, derives the live range and the playhead's date, and builds one flat object
 * into which readBuffers and readQuality spread their parts. The sources beside the ref are
 * optional. Without an instance the call still works: what depends on it alone comes out undefined
 * or absent.
 */
import { correctedNow } from '../../../shared/clockOffset.ts'
import { getCdnType } from '../../../shared/players/cdnType.ts'
import type { StreamData } from '../../../shared/players/records.ts'
import { pickKeys } from '../../../shared/records.ts'
import type { ChannelPanner } from '../audio/useChannelPanner.ts'
import type { PlayerInstanceRef } from '../engine/playerInstance.ts'
import type { PlaybackHealth } from '../health/usePlaybackHealth.ts'
import { getOpenPlayerLiveLatency, type PlayerHandle } from '../latency/liveLatency.ts'
import type { LatencyTracker } from '../latency/useLatencyTracker.ts'
import type { OpenPlayerSource } from '../sources/openPlayerSource.ts'
import { toDecimals } from './DebugPanel.tsx'

export interface DebugSources {
  readonly playerInstanceRef: PlayerInstanceRef
  readonly latencyTracker?: LatencyTracker
  readonly playbackHealth?: PlaybackHealth
  readonly channelPanner?: ChannelPanner
  readonly streamData?: StreamData
  readonly source?: OpenPlayerSource
}

/**
 * Follows the returned object, so a field added there reaches the overlay's rows by type without a
 * second declaration.
 */
export type PlayerDebugData = ReturnType<typeof readDebugData>

/**
 * The engine statistics that readQuality keeps; others are dropped. The overlay reads
 * droppedFrames and corruptedFrames, so those two have to stay.
 */
const STATISTICS = [
  'bufferingTime',
  'completionPercent',
  'corruptedFrames',
  'decodedFrames',
  'drmTimeSeconds',
  'droppedFrames',
  'estimatedBandwidth',
  'gapsJumped',
  'height',
  'licenseTime',
  'liveLatency',
  'loadLatency',
  'manifestTimeSeconds',
  'maxSegmentDuration',
  'pauseTime',
  'playTime',
  'stallsDetected',
  'stateHistory',
  'streamBandwidth',
  'switchHistory',
  'width',
] as const

/** One sample of the player. It holds no address: those carry tokens, and users share screenshots. */
export function readDebugData(sources: DebugSources) {
  const { latencyTracker, channelPanner, streamData, source } = sources
  const instance = sources.playerInstanceRef.current ?? undefined
  const player = instance?.player
  const isDynamic = player?.isDynamic()
  // The 0 only keeps the arithmetic below defined. The currentTime field tests the instance
  // itself, so without a player no made-up 0 is reported.
  const currentTime = instance?.video.currentTime ?? 0
  const seekRange = player?.seekRange()
  // Stays undefined for a recording, which blanks the fields that only make sense live: edge
  // latency, real latency, date and offset.
  const liveRange = isDynamic ? seekRange : undefined
  const playheadDate = instance && getPlayheadDate(instance)
  // Milliseconds become seconds: a playhead dated 12,000 ms before the corrected clock gives 12.
  const secondsFromNow = playheadDate && (correctedNow() - playheadDate.getTime()) / 1000
  const trackedLatency = latencyTracker?.getLiveLatency()
  const meter = channelPanner?.getRadioGateMeter()

  // With a seek range from 1800 to 3600 and the playhead at 3588.5, liveEdgeLatency is 11.5 and
  // currentTimeAsOffset 1788.5 before toDecimals formats them.
  return {
    liveLatencyTrackerEnabled: latencyTracker?.enabled,
    isLive: player?.isLive(),
    isDynamic,
    liveEdgeLatency: toDecimals(liveRange && liveRange.end - currentTime),
    liveLatency: toDecimals(instance && getOpenPlayerLiveLatency(instance)),
    realLiveLatency: toDecimals(liveRange && secondsFromNow),
    targetLatency: toDecimals(latencyTracker?.targetLatency),
    latencyDiff:
      latencyTracker && trackedLatency !== undefined
        ? trackedLatency - latencyTracker.targetLatency
        : undefined,
    playbackRate: player?.getPlaybackRate(),
    currentTime: toDecimals(instance && currentTime),
    currentTimeAsDate: liveRange && playheadDate?.toISOString(),
    currentTimeFromNow: secondsFromNow,
    currentTimeAsOffset: toDecimals(liveRange && currentTime - liveRange.start),
    panDirection: channelPanner?.panDirection,
    radioGate: channelPanner?.radioGate,
    radioGateRho: toDecimals(meter?.rho),
    radioGateRhoPeak: toDecimals(meter?.rhoPeak),
    radioGateGain: toDecimals(meter?.gain),
    radioGateOpen: meter?.open,
    playbackHealth: sources.playbackHealth?.getSnapshot(),
    meetingKey: streamData?.meetingKey,
    sessionKey: streamData?.sessionKey,
    drmType: source?.drmType || player?.keySystem() || 'none',
    cdnType: getCdnType(source?.src ?? player?.getAssetUri() ?? ''),
    ...(instance && readBuffers(instance)),
    seekRange,
    ...(instance && readQuality(instance)),
  }
}

function getPlayheadDate({ player }: PlayerHandle): Date | undefined {
  // Asked about a recording without dates, the engine would warn ten times a second.
  const hasDates =
    player.isDynamic() || player.getManifest()?.presentationTimeline.getInitialProgramDateTime()
  const date = hasDates ? player.getPlayheadTimeAsDate() : null
  // An invalid date has to stop here, because toISOString() would throw on it and the whole sample
  // would be lost.
  return date && !Number.isNaN(date.getTime()) ? date : undefined
}

/**
 * Measures from the playhead to the ends of the first buffered range; ranges behind a gap don't
 * count. At 100 with video buffered from 92 to 108.5, it is 8.5 forward and 8 backward.
 */
function readBuffers({ player, video: { currentTime } }: PlayerHandle) {
  const { total, audio, video } = player.getBufferedInfo()
  return {
    buffered: { total, audio, video },
    bufferHealth: (total[0]?.end ?? 0) - currentTime,
    videoBufferForward: (video[0]?.end ?? 0) - currentTime,
    audioBufferForward: (audio[0]?.end ?? 0) - currentTime,
    videoBufferBackward: currentTime - (video[0]?.start ?? 0),
    audioBufferBackward: currentTime - (audio[0]?.start ?? 0),
  }
}

/**
 * The size comes from the statistics and falls back to the active variant's while they hold none.
 * With no active variant, track is undefined and the statistics are still returned.
 */
function readQuality({ player }: PlayerHandle) {
  const stats = player.getStats()
  const variant = player.getVariantTracks().find(({ active }) => active)
  return {
    track: variant && {
      frameRate: variant.frameRate,
      codec: variant.codecs,
      mimeType: variant.mimeType,
      width: stats.width || variant.width,
      height: stats.height || variant.height,
      bitrate: variant.bandwidth,
      hdr: variant.hdr || 'SDR',
      channelCount: variant.channelsCount,
    },
    stats: pickKeys(stats, STATISTICS),
  }
}
