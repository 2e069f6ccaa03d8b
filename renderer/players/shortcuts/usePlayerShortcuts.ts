/*
 * Connects the keys and the volume wheel to a player on the open-source engine. One hook per area
 * binds its actions by id through useShortcut, and the handlers read the player from the ref at
 * the time of the key press, since it can be absent. Seeks, frame steps and speed changes go
 * through takeOver, which first releases the latency tracker. Latency keys talk to the tracker
 * instead, and volume keys leave it alone.
 */
import { useHotkeys } from 'react-hotkeys-hook'
import { PlayerType } from '../../../shared/config/enumerations.ts'
import { DriverHeaderMode, type PlayerWindowState } from '../../../shared/players/records.ts'
import { maxVolumePercent } from '../../../shared/players/volume.ts'
import { type ChannelPannerControls, PanDirection } from '../channelPanner.ts'
import { getBoostedVolumePercent, setBoostedVolume } from '../engine/boostedVolume.ts'
import type { OpenPlayerInstance, PlayerInstanceRef } from '../engine/playerInstance.ts'
import type { LatencyTracker } from '../latency/useLatencyTracker.ts'
import { isInsideSlider } from './controlTargets.ts'
import { copyLatencyReport } from './copyLatencyReport.ts'
import type { ShortcutId } from './shortcutTable.ts'
import {
  getFrameCount,
  getLatencyStepSeconds,
  getSeekStepSeconds,
  guessSessionStartSeconds,
  keyboardVolumeStep,
  moveByFrames,
  NEXT_HEADER_MODE,
  stepPlaybackSpeed,
  stepVolume,
} from './steps.ts'
import { useEngineShortcut } from './useEngineShortcut.ts'
import { useVolumeWheel } from './useVolumeWheel.ts'

/**
 * Goes round in a circle, so pressing the key three times leads back to the start.
 */
const NEXT_PAN_DIRECTION = {
  [PanDirection.CENTER]: PanDirection.LEFT,
  [PanDirection.LEFT]: PanDirection.RIGHT,
  [PanDirection.RIGHT]: PanDirection.CENTER,
}

/** A key whose input the page doesn't give does nothing. */
export interface PlayerShortcutInputs {
  readonly playerInstanceRef: PlayerInstanceRef
  readonly latencyTracker: LatencyTracker
  readonly syncManager?: { readonly sync: () => unknown }
  readonly channelPanner?: ChannelPannerControls
  readonly sessionStart?: {
    /** Absent until the page has found the session's start. */
    readonly playheadTime?: number
    readonly skipToSessionStart: () => void
  }
  readonly windowState?: PlayerWindowState
  readonly updateState?: (change: PlayerWindowState) => void
  /**
   * Raises the upper limit of the volume keys and the wheel; left out, it counts as off.
   */
  readonly volumeBoost?: boolean
  readonly onToggleRadioGatePanel?: () => void
}

/** The keys and the volume wheel of a player on the open-source engine. */
export function usePlayerShortcuts(inputs: PlayerShortcutInputs): void {
  usePlayPauseShortcuts(inputs)
  useSeekShortcuts(inputs)
  useSpeedShortcuts(inputs)
  useVolumeShortcuts(inputs)
  useLiveShortcuts(inputs)
  useViewShortcuts(inputs)
}

function usePlayPauseShortcuts({ playerInstanceRef, syncManager }: PlayerShortcutInputs): void {
  // Resolves once playback has begun or the pause has been requested, so a caller can act on the
  // new state.
  async function togglePause(event: KeyboardEvent): Promise<void> {
    // Space would otherwise scroll the page. This has to come before the first await, while the
    // event is still being handled.
    event.preventDefault()
    const video = playerInstanceRef.current?.video
    if (video?.paused) await video.play()
    else video?.pause()
  }

  useShortcut('playPause', togglePause)
  useShortcut('pauseAll', async (event) => {
    // The others are told the new state, so playing must have begun.
    await togglePause(event)
    if (playerInstanceRef.current) syncManager?.sync()
  })
}

function useSeekShortcuts(inputs: PlayerShortcutInputs): void {
  const { sessionStart, windowState } = inputs

  const seek = (direction: 1 | -1) => (event: KeyboardEvent) => {
    // Leaving before takeOver matters: an arrow key that moves a slider must not disengage the
    // tracker.
    if (isInsideSlider(event.target)) return
    takeOver(inputs, ({ video }) => {
      video.currentTime += direction * getSeekStepSeconds(event)
    })
  }
  useShortcut('seekBack', seek(-1))
  useShortcut('seekForward', seek(1))

  // Unlike the arrows, the comma and period keys mean nothing to a slider, so no check for it is
  // needed.
  const step = (direction: 1 | -1) => (event: KeyboardEvent) =>
    takeOver(inputs, (instance) => moveByFrames(instance, direction * getFrameCount(event)))
  useShortcut('frameBack', step(-1))
  useShortcut('frameForward', step(1))

  useShortcut('sessionStart', (event) => {
    event.preventDefault()
    takeOver(inputs, ({ video }) => {
      // Compared with undefined because a session start at 0 s is a valid result.
      if (sessionStart?.playheadTime !== undefined) sessionStart.skipToSessionStart()
      else video.currentTime = guessSessionStartSeconds(windowState?.streamData?.sessionType)
    })
  })
}

function useSpeedShortcuts(inputs: PlayerShortcutInputs): void {
  // `next` gets the current rate at the time of the key press, so repeated presses build on each
  // other.
  const setSpeed = (next: (rate: number) => number) => () =>
    takeOver(inputs, ({ video }) => {
      video.playbackRate = next(video.playbackRate)
    })
  const slower = (rate: number) => stepPlaybackSpeed(rate, -1)
  const faster = (rate: number) => stepPlaybackSpeed(rate, 1)
  const normal = () => 1

  useShortcut('speedDown', setSpeed(slower))
  useShortcut('speedUp', setSpeed(faster))
  useShortcut('speedReset', setSpeed(normal))
}

function useVolumeShortcuts({
  playerInstanceRef,
  volumeBoost = false,
}: PlayerShortcutInputs): void {
  const maximum = maxVolumePercent(volumeBoost) / 100

  // In fractions, where 1 is 100 % and boost can go beyond it. Undefined means that there is no
  // player, as distinct from a volume of 0.
  function readVolume(): number | undefined {
    const video = playerInstanceRef.current?.video
    return video && getBoostedVolumePercent(video) / 100
  }

  // The default for `unmutes` is worked out before the body runs, so it compares the new volume
  // with the one still set: louder unmutes, quieter or equal doesn't.
  function writeVolume(volume: number, unmutes = volume > (readVolume() ?? 0)): void {
    const video = playerInstanceRef.current?.video
    if (!video) return
    // Multiplying can leave a remainder, as 0.55 * 100 gives 55.00000000000001, so the percentage
    // is rounded.
    setBoostedVolume(video, Math.round(volume * 100))
    if (unmutes) video.muted = false
  }

  const step = (direction: 1 | -1) => (event: KeyboardEvent) => {
    const volume = readVolume()
    if (volume === undefined || isInsideSlider(event.target)) return
    const delta = direction * keyboardVolumeStep(event.shiftKey)
    // The direction is passed on explicitly because at the maximum the volume no longer rises, yet
    // pressing the key must still unmute.
    writeVolume(stepVolume(volume, delta, maximum), direction > 0)
  }
  useShortcut('volumeDown', step(-1))
  useShortcut('volumeUp', step(1))
  useShortcut('mute', () => {
    const video = playerInstanceRef.current?.video
    if (video) video.muted = !video.muted
  })
  useVolumeWheel(readVolume, writeVolume, maximum)
}

function useLiveShortcuts(inputs: PlayerShortcutInputs): void {
  const { playerInstanceRef, latencyTracker, syncManager } = inputs

  const moveTarget = (direction: 1 | -1) => (event: KeyboardEvent) => {
    if (isInsideSlider(event.target)) return
    const stepSeconds = direction * getLatencyStepSeconds(event)
    // Passing a function makes each press start from the latest target, also when a held key
    // repeats quickly.
    latencyTracker.setTargetLatency((target) => target + stepSeconds)
  }
  useShortcut('latencyUp', moveTarget(1))
  useShortcut('latencyDown', moveTarget(-1))
  useShortcut('latencyReset', () =>
    latencyTracker.setTargetLatency(latencyTracker.defaultTargetLatency),
  )
  useShortcut('latencyTracker', () => latencyTracker.setEnabled((isEnabled) => !isEnabled))
  useShortcut('goLive', () => latencyTracker.returnToLive())
  useShortcut('syncPlayers', () => syncManager?.sync())

  // This key serves whoever measures the feeds' offsets, so the help list leaves it out.
  useHotkeys('shift+s', () => {
    // Without a player, or with a recording, there is no live latency to compare and nothing is
    // copied.
    if (playerInstanceRef.current?.player.isDynamic()) void copyLatencyReport()
  })
}

function useViewShortcuts(inputs: PlayerShortcutInputs): void {
  const { windowState, updateState, channelPanner, onToggleRadioGatePanel } = inputs
  // A window without a stored mode counts as showing live timing, so the first press moves on to
  // the driver header.
  const headerMode = windowState?.driverHeaderMode ?? DriverHeaderMode.OBC_LIVE_TIMING

  useShortcut('fullscreen', () => window.f1rv.layouts.toggleFullscreen())
  useShortcut('exitFullscreen', () => window.f1rv.layouts.exitFullscreen())
  useShortcut('driverHeader', () =>
    updateState?.({ driverHeaderMode: NEXT_HEADER_MODE[headerMode] }),
  )
  useShortcut('audioPan', () => channelPanner?.setPanDirection((pan) => NEXT_PAN_DIRECTION[pan]))
  useShortcut('radioGatePanel', () => onToggleRadioGatePanel?.())
}

function useShortcut(id: ShortcutId, act: (event: KeyboardEvent) => unknown): void {
  useEngineShortcut(PlayerType.OPEN, id, act)
}

/** For what the user does to the playhead or the speed, which the tracker would undo at once. */
function takeOver(
  { playerInstanceRef, latencyTracker }: PlayerShortcutInputs,
  act: (instance: OpenPlayerInstance) => void,
): void {
  // Without a player nothing is changed, so the tracker stays engaged.
  if (!playerInstanceRef.current) return
  // Has to come before the action, so that the tracker has already let go when the playhead or
  // speed changes.
  latencyTracker.disengage()
  act(playerInstanceRef.current)
}
