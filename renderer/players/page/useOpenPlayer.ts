/*
 * Wraps the engine instance and the latency tracker in the `SteerablePlayer` interface, so that
 * callers needn't know either. Position, pausing and sound go to the video element, everything
 * about latency to the tracker. The object is rebuilt only for another engine instance, and is
 * undefined while there is none.
 */
import { useEffectEvent, useMemo } from 'react'
import { clampVolumePercent, maxVolumePercent } from '../../../shared/players/volume.ts'
import type { Remover } from '../../../shared/remover.ts'
import { setBoostedVolume } from '../engine/boostedVolume.ts'
import { pauseVideo, playVideo } from '../engine/pausing.ts'
import type { OpenPlayerInstance } from '../engine/playerInstance.ts'
import type { LatencyTracker } from '../latency/useLatencyTracker.ts'
import type { SteerablePlayer } from '../steerablePlayer.ts'

/**
 * `seeked` is included because a jump changes the position without any play or pause.
 */
const PLAYBACK_CHANGES = ['play', 'pause', 'seeked'] as const

/** The open-source engine and its latency tracker as one player, which lasts as long as the engine. */
export function useOpenPlayer(
  instance: OpenPlayerInstance | null,
  latencyTracker: LatencyTracker,
  volumeBoost = false,
): SteerablePlayer | undefined {
  // Effect events read the latest tracker and boost setting at the time of the call. As
  // dependencies of the memo, they would replace the player object whenever they changed.
  const getTracker = useEffectEvent(() => latencyTracker)
  const getMaxVolume = useEffectEvent(() => maxVolumePercent(volumeBoost))

  return useMemo(() => {
    if (!instance) return undefined
    const { player, video } = instance
    return {
      isLive: () => player.isDynamic(),
      getPosition: () => video.currentTime,
      seek(position) {
        video.currentTime = position
      },
      isPaused: () => video.paused,
      pause: () => pauseVideo(video),
      play: () => playVideo(video),
      onPlaybackChange: (listener) => onPlaybackChange(video, listener),
      setVolume: (percent) => setBoostedVolume(video, clampVolumePercent(percent, getMaxVolume())),
      isMuted: () => video.muted,
      setMuted(isMuted) {
        video.muted = isMuted
      },
      getLatency: () => getTracker().getLiveLatency(),
      // A target of 0 is reported as undefined, the same as having no target.
      getTargetLatency: () => getTracker().targetLatency || undefined,
      setTargetLatency: (seconds) => getTracker().setTargetLatency(seconds),
      followLatency: (seconds, wantedSeconds) => getTracker().syncToLatency(seconds, wantedSeconds),
      jumpToLive: () => getTracker().jumpToLive(),
    }
  }, [instance])
}

function onPlaybackChange(video: HTMLVideoElement, listener: () => void): Remover {
  // One signal serves all the listeners, so a single abort removes them together.
  const listening = new AbortController()
  for (const type of PLAYBACK_CHANGES) {
    video.addEventListener(type, listener, { signal: listening.signal })
  }
  return () => listening.abort()
}
