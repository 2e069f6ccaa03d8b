import { useEffect, useEffectEvent } from 'react'
import { invariant } from '../../../shared/invariant.ts'
import { PlayerCommand, type PlayerCommandMessage } from '../../../shared/ipc/playerCommand.ts'
import { RendererIpcMethod } from '../../../shared/ipc/rendererIpc.ts'
import type { DriverHeaderMode } from '../../../shared/players/records.ts'
import { clampVolumePercent, NORMAL_MAX_VOLUME_PERCENT } from '../../../shared/players/volume.ts'
import { setBoostedVolume } from '../engine/boostedVolume.ts'
import type { OpenPlayerInstance, PlayerInstanceRef } from '../engine/playerInstance.ts'
import type { PlayerWindow } from './usePlayerWindowState.ts'

/** Lets the main process steer the page's player. */
export function usePlayerCommands(instanceRef: PlayerInstanceRef, playerWindow: PlayerWindow) {
  const answer = useEffectEvent((message: PlayerCommandMessage) => {
    invariant(instanceRef.current, 'Player not initialized')
    return runCommand(message, instanceRef.current, playerWindow)
  })
  useEffect(() => window.f1rv.ipc.handle(RendererIpcMethod.PLAYER_COMMAND, answer), [])
}

/** Volume and muting reach the page's preferences through the element's own events. */
function runCommand(
  { command, data }: PlayerCommandMessage,
  instance: OpenPlayerInstance,
  { state, updateState }: PlayerWindow,
): unknown {
  const { video } = instance
  switch (command) {
    case PlayerCommand.SET_PAUSED:
      return setPaused(video, data?.paused ?? !video.paused)
    case PlayerCommand.SEEK:
      return seek(instance, data ?? {})
    case PlayerCommand.SET_VOLUME:
      setBoostedVolume(video, clampVolumePercent(data.volume, NORMAL_MAX_VOLUME_PERCENT))
      return true
    case PlayerCommand.SET_MUTED:
      video.muted = data?.muted ?? !video.muted
      return true
    case PlayerCommand.TOGGLE_SPEEDOMETER: {
      const speedometerEnabled = data?.visible ?? !state.speedometerEnabled
      updateState({ speedometerEnabled })
      return speedometerEnabled
    }
    case PlayerCommand.SET_DRIVER_HEADER_MODE:
      updateState({ driverHeaderMode: data.mode as DriverHeaderMode })
      return true
    default:
      return undefined
  }
}

async function setPaused(video: HTMLVideoElement, paused: boolean): Promise<boolean> {
  if (paused) video.pause()
  else await video.play()
  const { currentTime } = video
  window.f1rv.syncManager.setPlaybackData({ ts: Date.now(), currentTime, paused })
  return paused
}

function seek(
  { player, video }: OpenPlayerInstance,
  { relative, absolute }: { relative?: number; absolute?: number },
): number {
  invariant(!player.isDynamic(), 'Cannot seek in live mode')
  const target = typeof relative === 'number' ? video.currentTime + relative : absolute
  invariant(typeof target === 'number', 'Seek requires either relative or absolute time')
  video.currentTime = target
  return target
}
