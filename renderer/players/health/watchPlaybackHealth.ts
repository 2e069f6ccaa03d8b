/*
 * Connects a player to the health monitor and the console. A timer looks up the current player,
 * samples it and logs the events and summary that come back, while waiting events and tracker
 * seeks reach the same monitor between ticks. A new player instance gets fresh listeners and an
 * empty monitor. Until a tick has found a player there is no monitor, and reports are dropped. The
 * caller must call stop to end the timer and the subscriptions.
 */
import { getClockOffsetMs } from '../../../shared/clockOffset.ts'
import type { Remover } from '../../../shared/remover.ts'
import { getBufferAhead } from '../engine/bufferAhead.ts'
import type { PlayerInstanceRef } from '../engine/playerInstance.ts'
import { getOpenPlayerLiveLatency, type PlayerHandle } from '../latency/liveLatency.ts'
import type { LatencyTracker } from '../latency/useLatencyTracker.ts'
import { formatPlaybackHealthEvent, formatPlaybackHealthSummary } from './healthLines.ts'
import type { PlaybackHealthEvent, PlaybackSample } from './healthRecords.ts'
import { PlaybackHealthMonitor } from './PlaybackHealthMonitor.ts'

export interface PlaybackHealthInputs {
  readonly playerInstanceRef: PlayerInstanceRef
  readonly latencyTracker: LatencyTracker
  /** Names the player in the log. */
  readonly label: string
  /** The tracker measures against real time instead of the stream's edge. */
  readonly actualLatency: boolean
}

const SAMPLE_INTERVAL_MS = 1000

/** Samples a live player once a second and writes what the monitor finds to the console. */
export function watchPlaybackHealth(getInputs: () => PlaybackHealthInputs) {
  let watched: PlayerHandle | undefined
  let stopListening: Remover | undefined
  let monitor: PlaybackHealthMonitor | undefined

  // The default covers calls made without a monitor, where the optional chaining passes undefined.
  function write(events: readonly PlaybackHealthEvent[] = []): void {
    for (const event of events) {
      const isRoutine = event.kind === 'tracker-seek' || event.kind === 'clock-offset'
      console[isRoutine ? 'info' : 'warn'](formatPlaybackHealthEvent(getInputs().label, event))
    }
  }

  function recordWaiting({ player, video }: PlayerHandle): void {
    const { paused, seeking, currentTime } = video
    // A paused or seeking player may wait without anything being wrong, and only live streams are
    // monitored.
    if (!player.isDynamic() || paused || seeking) return
    const bufferAhead = getBufferAhead(player, currentTime)
    write(monitor?.recordWaiting(performance.now(), bufferAhead, currentTime))
  }

  // When the buffer runs out, the engine often halts the element before that can report "waiting".
  // Either may come first, so the engine's event alone counts such a stall.
  function listenForStalls(instance: PlayerHandle): Remover {
    const { player, video } = instance
    function onWaiting(): void {
      if (!player.isBuffering()) recordWaiting(instance)
    }
    // Ignores an event that arrives when the engine is not buffering, so the end of a stall isn't
    // recorded as another one.
    function onBuffering(): void {
      if (player.isBuffering()) recordWaiting(instance)
    }
    video.addEventListener('waiting', onWaiting)
    player.addEventListener('buffering', onBuffering)
    return () => {
      video.removeEventListener('waiting', onWaiting)
      player.removeEventListener('buffering', onBuffering)
    }
  }

  function tick(): void {
    // Read again on each tick, so a new player or label takes effect without restarting the
    // watcher.
    const inputs = getInputs()
    const instance = inputs.playerInstanceRef.current
    if (!instance) return
    // The old listeners go first, or the previous player would keep reporting into the new
    // monitor. Listening starts before the check for playback below, but no samples are taken
    // until that check passes.
    if (!monitor || instance !== watched) {
      stopListening?.()
      stopListening = listenForStalls(instance)
      watched = instance
      monitor = new PlaybackHealthMonitor()
    }
    // Until playback has begun, the engine dates another position than the element's.
    if (!instance.player.isDynamic() || instance.video.played.length === 0) return

    const { events, summary } = monitor.addSample(takeSample(instance, inputs))
    write(events)
    // Paused intervals have no wall time, so a window spent entirely in pause writes no summary.
    if (summary && summary.rateBelow + summary.rateAt + summary.rateAbove > 0) {
      console.info(formatPlaybackHealthSummary(inputs.label, summary))
    }
  }

  // An error costs one sample: it is logged, and the next tick tries again.
  const timer = setInterval(() => {
    try {
      tick()
    } catch (error) {
      console.error("[player] Couldn't sample the playback's health", error)
    }
  }, SAMPLE_INTERVAL_MS)

  const stopHearingSeeks = getInputs().latencyTracker.subscribeToTrackerSeeks((seek) => {
    const now = performance.now()
    if (seek.seeked) return write(monitor?.recordTrackerSeek(now, seek.latencyDiff))
    // Flattens the seek range and drops the flag, because the monitor spreads these details
    // straight into its event.
    const { seeked: _seeked, seekRange, ...details } = seek
    const range = { seekRangeStart: seekRange.start, seekRangeEnd: seekRange.end }
    write(monitor?.recordRefusedSeek(now, { ...details, ...range }))
  })

  return {
    peek: () => monitor?.peek(),
    // Clearing the monitor makes peek return undefined and turns any late report into nothing.
    stop(): void {
      clearInterval(timer)
      stopHearingSeeks()
      stopListening?.()
      monitor = undefined
    },
  }
}

function takeSample(instance: PlayerHandle, inputs: PlaybackHealthInputs): PlaybackSample {
  const { player, video } = instance
  const { latencyTracker } = inputs
  const { currentTime } = video
  const seekRange = player.seekRange()
  const variant = player.getVariantTracks().find(({ active }) => active)
  const quality = video.getVideoPlaybackQuality()
  const dateSeconds =
    player.getManifest()?.presentationTimeline.getProgramDateTimeForTime(currentTime) ?? Number.NaN

  // pdtMapping stays the same while media time and dates advance together: media time 40 dated
  // 1040 gives 1000, and so does 41 dated 1041. A missing manifest gives NaN, which becomes
  // undefined here. The codec is cut at its first dot, so "avc1.64001f" becomes "avc1".
  return {
    wallMs: performance.now(),
    currentTime,
    playbackRate: video.playbackRate,
    paused: video.paused,
    seeking: video.seeking,
    buffering: player.isBuffering(),
    latency: latencyTracker.getLiveLatency(),
    latencySource: inputs.actualLatency ? 'pdt' : 'edge',
    pdtLatency: getOpenPlayerLiveLatency(instance, true),
    edgeLatency: seekRange.end - currentTime,
    seekRangeStart: seekRange.start,
    seekRangeEnd: seekRange.end,
    pdtMapping: Number.isFinite(dateSeconds) ? dateSeconds - currentTime : undefined,
    targetLatency: latencyTracker.targetLatency,
    trackerEnabled: latencyTracker.enabled,
    bufferAhead: getBufferAhead(player, currentTime),
    droppedFrames: quality.droppedVideoFrames,
    totalFrames: quality.totalVideoFrames,
    height: variant?.height ?? undefined,
    codec: (variant?.videoCodec ?? variant?.codecs)?.split('.')[0] || undefined,
    frameRate: variant?.frameRate ?? undefined,
    clockOffsetMs: getClockOffsetMs(),
  }
}
