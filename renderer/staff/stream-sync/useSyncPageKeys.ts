/*
 * Binds the keyboard to the sync page. Plain keys mostly act on the active player, and Shift makes
 * several of them act on all players; other keys select a player or channel, or call back into the
 * page. The players' times and pause states are changed directly on their video elements, while
 * the latency target is the only state kept here. Players that are missing are passed over.
 */
import { useState } from 'react'
import { useHotkeys } from 'react-hotkeys-hook'
import type { SessionKind } from '../../../shared/players/records.ts'
import {
  type PlayerHandle,
  seekOpenPlayerToLatencyTarget,
} from '../../players/latency/liveLatency.ts'
import {
  getFrameCount,
  getLatencyStepSeconds,
  getSeekStepSeconds,
  guessSessionStartSeconds,
  moveByFrames,
} from '../../players/shortcuts/steps.ts'
import { SyncPlayerType } from './calculateOffset.ts'
import { type SyncPlayers, setPaused } from './syncPlayers.ts'

const INITIAL_LATENCY_TARGET_SECONDS = 30

/**
 * Lists the key alone and with one modifier at a time, as in "left", "shift+left" and "alt+left".
 * A shortcut matches only its exact modifiers, so a combination that isn't listed does nothing.
 */
const withModifiers = (key: string, ...modifiers: string[]) => [
  key,
  ...modifiers.map((modifier) => `${modifier}+${key}`),
]
const withAnyModifier = (key: string) => withModifiers(key, 'shift', 'alt', 'ctrl', 'meta')

interface SyncPageControls {
  readonly players: SyncPlayers
  readonly active: SyncPlayerType
  readonly sessionType: SessionKind | undefined
  activate(type: SyncPlayerType): void
  toggleProxy(): void
  alignAll(): void
  stepChannel(direction: 1 | -1): void
  confirm(): void
  push(): void
}

/** The keys with which the operator lines the players up. Returns the latency that "l" seeks to. */
export function useSyncPageKeys(controls: SyncPageControls): number {
  const { players, active } = controls
  const [latencyTarget, setLatencyTarget] = useState(INITIAL_LATENCY_TARGET_SECONDS)
  const activePlayer = players[active]

  type Action = (player: PlayerHandle, event: KeyboardEvent) => void
  // The event is handed on because the size of a step can depend on the modifier that is held.
  const onActive = (act: Action) => (event: KeyboardEvent) => {
    if (activePlayer) act(activePlayer, event)
  }
  const onAll = (act: Action) => (event: KeyboardEvent) => {
    for (const player of Object.values(players)) if (player) act(player, event)
  }

  useKey('i', () => controls.activate(SyncPlayerType.INT))
  useKey('a', () => controls.activate(SyncPlayerType.V1))
  useKey('b', () => controls.activate(SyncPlayerType.V2))
  useKey('p', controls.toggleProxy)
  useKey('s', controls.alignAll)
  useKey('bracketleft', () => controls.stepChannel(-1))
  useKey('bracketright', () => controls.stepChannel(1))
  useKey('enter', controls.confirm)
  // Doesn't also align the players, since the plain "s" doesn't match while a modifier is held.
  // Preventing the default keeps the browser from saving the page.
  useKey(['meta+s', 'ctrl+s'], controls.push)

  const togglePause: Action = (player) => setPaused(player, !player.video.paused)
  useKey('space', onActive(togglePause))
  useKey('shift+space', (event) => {
    // Read once, before any player changes, so that all end up in the same state. If the active
    // player is paused while the others play, all of them play afterwards; toggling each would
    // leave them mixed. Without an active player, all are paused.
    const isPaused = activePlayer?.video.paused ?? false
    onAll((player) => setPaused(player, !isPaused))(event)
  })
  const toggleMute: Action = ({ video }) => {
    video.muted = !video.muted
  }
  useKey('m', onActive(toggleMute))

  const seekTo =
    (seconds: number): Action =>
    ({ video }) => {
      video.currentTime = seconds
    }
  // Guessed from the active player's session type. With Shift, all players go to this same
  // position; the offsets between them aren't applied until "s" aligns them.
  const toSessionStart = seekTo(guessSessionStartSeconds(controls.sessionType))
  useKey('g', onActive(toSessionStart))
  useKey('shift+g', onAll(toSessionStart))
  useKey('shift+r', onAll(seekTo(0)))

  const toLatencyTarget: Action = (player) => seekOpenPlayerToLatencyTarget(player, latencyTarget)
  const moveTarget = (direction: 1 | -1) => (event: KeyboardEvent) =>
    setLatencyTarget((target) => target + direction * getLatencyStepSeconds(event))
  useKey('l', onActive(toLatencyTarget))
  useKey('shift+l', onAll(toLatencyTarget))
  useKey(withAnyModifier('up'), moveTarget(1))
  useKey(withAnyModifier('down'), moveTarget(-1))

  const seek = (direction: 1 | -1) =>
    onActive(({ video }, event) => {
      video.currentTime += direction * getSeekStepSeconds(event)
    })
  // For the fine adjustment by eye: it moves by frames, where the arrow keys move by seconds.
  const step = (direction: 1 | -1) =>
    onActive((player, event) => moveByFrames(player, direction * getFrameCount(event)))
  useKey(withModifiers('left', 'shift', 'alt'), seek(-1))
  useKey(withModifiers('right', 'shift', 'alt'), seek(1))
  useKey(withAnyModifier('comma'), step(-1))
  useKey(withAnyModifier('period'), step(1))

  return latencyTarget
}

/** The default is prevented so that Space and Enter don't also press the button that has the focus. */
function useKey(keys: string | string[], act: (event: KeyboardEvent) => void): void {
  // By default the library ignores keys typed into form fields, so entering an offset doesn't
  // trigger shortcuts.
  useHotkeys(keys, (event) => act(event), { preventDefault: true })
}
