/*
 * Binds keyboard shortcuts and the volume wheel to the engine, the page and the sync. Groups of
 * hooks register their keys through `useShortcut`, which hands an action the engine only when
 * there is one. Actions that seek or change volume or latency are wrapped in `unlessOnSlider`, so
 * that a focused slider keeps its keys. Most actions work on the engine directly, while the sync,
 * the on-board audio and the window state are reached through the inputs. The staff keys are
 * registered apart from this and need no engine.
 */
import { useHotkeys } from 'react-hotkeys-hook'
import { PlayerType } from '../../../shared/config/enumerations.ts'
import { DriverHeaderMode } from '../../../shared/players/records.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { trackPlayerFeature } from '../page/playerEvents.ts'
import type { PlayerPage } from '../page/usePlayerPage.ts'
import { isInsideSlider } from '../shortcuts/controlTargets.ts'
import type { ShortcutId } from '../shortcuts/shortcutTable.ts'
import {
  getFrameCount,
  getLatencyStepSeconds,
  getSeekStepSeconds,
  keyboardVolumeStep,
  NEXT_HEADER_MODE,
  stepPlaybackSpeed,
  stepVolume,
} from '../shortcuts/steps.ts'
import { useEngineShortcut } from '../shortcuts/useEngineShortcut.ts'
import { useVolumeWheel } from '../shortcuts/useVolumeWheel.ts'
import type { SdkPlayer } from './engine/SdkPlayer.ts'
import { moveByFrames } from './frames.ts'
import type { OnBoardAudio } from './OnBoardAudio.ts'
import type { ClassicSync } from './useClassicSync.ts'

interface ClassicShortcutInputs {
  readonly engine: SdkPlayer | null
  readonly page: PlayerPage
  readonly sync: ClassicSync
  readonly onBoardAudio?: OnBoardAudio
  readonly onToggleDebugPanel: () => void
  readonly onToggleProxy: () => void
}

/**
 * The result is passed back to `useEngineShortcut`, so an action may return whatever the engine
 * call does.
 */
type Action = (engine: SdkPlayer, event: KeyboardEvent) => unknown
type Direction = 1 | -1

/** The keys and the volume wheel of a player on the Classic engine. */
export function useClassicShortcuts(inputs: ClassicShortcutInputs): void {
  // The hooks run on every render, even while `engine` is null; the check for an engine is made
  // when a key is pressed, since hooks can't be called conditionally.
  usePlaybackShortcuts(inputs)
  useVolumeShortcuts(inputs)
  useLiveShortcuts(inputs)
  useViewShortcuts(inputs)
  useStaffShortcuts(inputs)
}

function usePlaybackShortcuts(inputs: ClassicShortcutInputs): void {
  const { content } = inputs.page

  useShortcut(inputs, 'playPause', togglePause)
  // Toggles this player first and then leads the others from its new state, so the same key also
  // resumes them. It calls `lead` and not `syncAllPlayers`, which would record a sync event as
  // well.
  useShortcut(inputs, 'pauseAll', (engine, event) => {
    togglePause(engine, event)
    trackPlayerFeature(content, 'player.pause_all')
    inputs.sync.lead()
  })

  const seek = (direction: Direction): Action =>
    unlessOnSlider((engine, event) => {
      // The sign gives the direction: a step of 10 seconds back makes `value` -10, which is also
      // what the usage event records. A live stream is moved with `timeShift`, a recording with
      // `seek`.
      const value = direction * getSeekStepSeconds(event)
      if (engine.isLive()) engine.timeShift(engine.getCurrentTime() + value)
      else engine.seek(engine.getCurrentTime() + value)
      trackPlayerFeature(content, 'player.seek', { value, is_live: engine.isLive() })
    })
  useShortcut(inputs, 'seekBack', seek(-1))
  useShortcut(inputs, 'seekForward', seek(1))

  function step(engine: SdkPlayer, value: number): void {
    // `moveByFrames` ignores a live stream too, but without this check a usage event would be
    // recorded for a step that never happened.
    if (engine.isLive()) return
    moveByFrames(engine, value)
    trackPlayerFeature(content, 'player.frame_seek', { value })
  }
  useShortcut(inputs, 'frameBack', (engine, event) => step(engine, -getFrameCount(event)))
  useShortcut(inputs, 'frameForward', (engine, event) => step(engine, getFrameCount(event)))

  useShortcut(inputs, 'speedDown', (engine) => changeSpeed(engine, -1))
  useShortcut(inputs, 'speedUp', (engine) => changeSpeed(engine, 1))
  useShortcut(inputs, 'speedReset', (engine) => engine.setPlaybackSpeed(1))
}

function useVolumeShortcuts(inputs: ClassicShortcutInputs): void {
  const step = (direction: Direction): Action =>
    unlessOnSlider((engine, { shiftKey }) => {
      // The engine counts volume from 0 to 100 and the step functions from 0 to 1, so the value is
      // divided on the way in, then multiplied and rounded on the way out: 0.55 becomes 55.
      const volume = stepVolume(engine.getVolume() / 100, direction * keyboardVolumeStep(shiftKey))
      engine.setVolume(Math.round(volume * 100))
      // Turning the volume up makes a muted player audible; turning it down leaves it muted.
      if (direction > 0) engine.setMuted(false)
    })
  useShortcut(inputs, 'volumeDown', step(-1))
  useShortcut(inputs, 'volumeUp', step(1))
  useShortcut(inputs, 'mute', (engine) => engine.setMuted(!engine.isMuted()))

  const { engine } = inputs
  useVolumeWheel(
    () => (engine ? engine.getVolume() / 100 : undefined),
    (volume) => {
      const percent = Math.round(volume * 100)
      // Unmutes only when the wheel raises the volume, as the keys do. The comparison has to come
      // before `setVolume`, which changes the value it compares with.
      if (engine && percent > engine.getVolume()) engine.setMuted(false)
      engine?.setVolume(percent)
    },
  )
}

function useLiveShortcuts(inputs: ClassicShortcutInputs): void {
  const { content, defaultTargetLatency } = inputs.page

  // Passes a function rather than a number, so each press builds on the target in force at that
  // moment. An engine without `lowLatency` ignores these keys.
  const moveTarget = (direction: Direction): Action =>
    unlessOnSlider(({ lowLatency }, event) =>
      lowLatency?.setTargetLatency((target) => target + direction * getLatencyStepSeconds(event)),
    )
  useShortcut(inputs, 'latencyUp', moveTarget(1))
  useShortcut(inputs, 'latencyDown', moveTarget(-1))
  useShortcut(inputs, 'latencyReset', ({ lowLatency }) =>
    lowLatency?.setTargetLatency(defaultTargetLatency),
  )
  useShortcut(inputs, 'syncPlayers', inputs.sync.syncAllPlayers)
  useShortcut(inputs, 'goLive', (engine) => {
    // The event is recorded before the jump, so `is_live` describes the engine as it was when the
    // key was pressed.
    trackPlayerFeature(content, 'player.go_to_live', { is_live: engine.isLive() })
    engine.timeShift(0)
  })
}

function useViewShortcuts(inputs: ClassicShortcutInputs): void {
  const { content, playerWindow } = inputs.page

  useShortcut(inputs, 'fullscreen', (_engine, event) => {
    consume(event)
    window.f1rv.layouts.toggleFullscreen()
  })
  useShortcut(inputs, 'exitFullscreen', () => window.f1rv.layouts.exitFullscreen())
  useShortcut(inputs, 'driverHeader', async () => {
    // Asked anew at each press, because the answer decides which modes can be offered. The mode is
    // chosen only after the reply.
    const hasLiveTiming = await window.f1rv.livetiming.status()
    const driverHeaderMode = getNextHeaderMode(playerWindow.state.driverHeaderMode, hasLiveTiming)
    playerWindow.updateState({ driverHeaderMode })
    trackPlayerFeature(content, 'player.driver_header_mode', { action: driverHeaderMode })
  })
  useShortcut(inputs, 'audioPan', () => {
    // Returns before the usage event, so a player without on-board audio records nothing.
    if (!inputs.onBoardAudio) return
    inputs.onBoardAudio.cyclePan()
    trackPlayerFeature(content, 'player.audio_pan')
  })
  useShortcut(inputs, 'debugData', () => {
    inputs.onToggleDebugPanel()
    trackPlayerFeature(content, 'player.debug_data')
  })
}

/** These keys are for whoever measures the feeds' offsets, and so are not in the help list. */
function useStaffShortcuts({ page, onToggleProxy }: ClassicShortcutInputs): void {
  // Outside development the two captures still copy to the clipboard but write no file, and the
  // proxy key is off.
  const isDevelopment = useConfig().config.environment === 'development'
  const { contentDetails } = page.content

  // The module is imported on the first use of a staff key, so the page doesn't load it at the
  // start.
  const staff = () => import('./staffCaptures.ts')
  useHotkeys(
    'shift+s',
    () => void staff().then((it) => it.captureSyncOffsets(contentDetails, isDevelopment)),
  )
  useHotkeys('meta+shift+s', () => void staff().then((it) => it.captureSessionStart(isDevelopment)))
  // The proxy gets the stream's address with its tokens, and any program may listen on its port.
  useHotkeys('shift+p', onToggleProxy, { enabled: isDevelopment })
}

/**
 * Does nothing while `engine` is null. Every shortcut here is registered for the commercial player
 * type.
 */
function useShortcut({ engine }: ClassicShortcutInputs, id: ShortcutId, act: Action): void {
  useEngineShortcut(PlayerType.COMMERCIAL, id, (event) => engine && act(engine, event))
}

/**
 * Inside a slider the action is skipped, so one key press can't both move the slider and, say,
 * seek the video.
 */
function unlessOnSlider(act: Action): Action {
  return (engine, event) => isInsideSlider(event.target) || act(engine, event)
}

function togglePause(engine: SdkPlayer, event: KeyboardEvent): void {
  consume(event)
  // The result of `play` isn't awaited, so `pauseAll` goes on to lead the sync without waiting for
  // playback to start.
  if (engine.isPaused()) void engine.play()
  else engine.pause()
}

function changeSpeed(engine: SdkPlayer, direction: Direction): void {
  engine.setPlaybackSpeed(stepPlaybackSpeed(engine.getPlaybackSpeed(), direction))
}

/** Without live timing the telemetry header would look like the plain one, so it is skipped. */
function getNextHeaderMode(mode = DriverHeaderMode.OBC_LIVE_TIMING, hasLiveTiming = false) {
  // With live timing the table decides. Without it the key only switches between the plain header
  // and none: `NONE` gives `DRIVER_HEADER`, and both other cases, a telemetry header or an unset
  // mode, give `NONE`.
  if (hasLiveTiming) return NEXT_HEADER_MODE[mode]
  return mode === DriverHeaderMode.NONE ? DriverHeaderMode.DRIVER_HEADER : DriverHeaderMode.NONE
}

/** Otherwise the key would also press whichever button of the controls has the focus. */
function consume(event: KeyboardEvent): void {
  event.preventDefault()
  event.stopPropagation()
}
