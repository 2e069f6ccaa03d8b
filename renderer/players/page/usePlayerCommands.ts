/*
 * Answers the player commands that arrive over IPC, passing each to the player, to the window
 * state or to `sync`. The handler is registered once, and the returned value or promise is the
 * reply. Commands that switch something take the wanted value from the message, or flip the
 * current one if it is missing.
 */
import { useEffect, useEffectEvent } from 'react'
import { invariant } from '../../../shared/invariant.ts'
import { PlayerCommand, type PlayerCommandMessage } from '../../../shared/ipc/playerCommand.ts'
import { RendererIpcMethod } from '../../../shared/ipc/rendererIpc.ts'
import type { DriverHeaderMode } from '../../../shared/players/records.ts'
import type { SteerablePlayer } from '../steerablePlayer.ts'
import { reportPosition } from '../sync/usePlayerSync.ts'
import type { PlayerWindow } from './usePlayerWindowState.ts'

/** Lets the main process steer the page's player. What `sync` returns is that command's reply. */
export function usePlayerCommands(
  player: SteerablePlayer | undefined,
  { state, updateState }: PlayerWindow,
  sync: () => boolean,
): void {
  // Volume and muting reach the page's preferences through the engine's own events.
  const answer = useEffectEvent(({ command, data }: PlayerCommandMessage): unknown => {
    // Holds for every command, even those that only touch the window state: before the engine
    // exists they all throw.
    invariant(player, 'Player not initialized')
    switch (command) {
      case PlayerCommand.SET_PAUSED:
        return setPaused(player, data?.paused ?? !player.isPaused())
      case PlayerCommand.SEEK:
        return seek(player, data ?? {})
      case PlayerCommand.SET_VOLUME:
        player.setVolume(data.volume)
        return true
      case PlayerCommand.SET_MUTED:
        player.setMuted(data?.muted ?? !player.isMuted())
        return true
      case PlayerCommand.TOGGLE_SPEEDOMETER: {
        // An explicit false is kept, because `??` gives way only to null and undefined.
        const speedometerEnabled = data?.visible ?? !state.speedometerEnabled
        updateState({ speedometerEnabled })
        return speedometerEnabled
      }
      case PlayerCommand.SET_DRIVER_HEADER_MODE:
        updateState({ driverHeaderMode: data.mode as DriverHeaderMode })
        return true
      case PlayerCommand.SYNC:
        return sync()
      default:
        return undefined
    }
  })
  // The empty list keeps one registration for the page's lifetime. `answer` is an effect event and
  // still sees the latest player, state and `sync`.
  useEffect(() => window.f1rv.ipc.handle(RendererIpcMethod.PLAYER_COMMAND, answer), [])
}

async function setPaused(player: SteerablePlayer, paused: boolean): Promise<boolean> {
  if (paused) player.pause()
  else await player.play()
  // Comes after the awaited play, so the position is reported once playback has started. If play
  // rejects, nothing is reported and the command fails.
  reportPosition(player)
  return paused
}

function seek(
  player: SteerablePlayer,
  { relative, absolute }: { relative?: number; absolute?: number },
): number {
  invariant(!player.isLive(), 'Cannot seek in live mode')
  // A relative step wins if both are given: at 120, a step of -10 leads to 110. Testing the type
  // instead of truthiness lets an absolute 0 through.
  const target = typeof relative === 'number' ? player.getPosition() + relative : absolute
  invariant(typeof target === 'number', 'Seek requires either relative or absolute time')
  player.seek(target)
  return target
}
