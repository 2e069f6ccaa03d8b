/*
 * Tests the shortcuts from the key press or wheel turn through to the video element, the tracker,
 * the window state or the clipboard. A small component mounts the real hook with a bare video and
 * a stub player, so bindings, step sizes and focus rules are checked together. The last test needs
 * no page and reads the help rows directly.
 */
import { fireEvent, screen } from '@testing-library/react'
import { afterEach, expect, onTestFinished, test, vi } from 'vitest'
import { PlayerType } from '../../../shared/config/enumerations.ts'
import { PlayerChannel, type PlayerStateEntry } from '../../../shared/ipc/player.ts'
import { UtilsChannel } from '../../../shared/ipc/utils.ts'
import { SessionKind, type StreamData } from '../../../shared/players/records.ts'
import { pressKey, renderPage } from '../../../test/support/pages.tsx'
import { getBoostedVolumePercent } from '../engine/boostedVolume.ts'
import type { OpenPlayerInstance } from '../engine/playerInstance.ts'
import type { LatencyTracker } from '../latency/useLatencyTracker.ts'
import { getShortcutHelp } from './shortcutHelp.ts'
import { type PlayerShortcutInputs, usePlayerShortcuts } from './usePlayerShortcuts.ts'

type VideoState = Partial<
  Pick<HTMLVideoElement, 'currentTime' | 'playbackRate' | 'volume' | 'muted'>
>

const shiftKey = true
afterEach(() => vi.useRealTimers())

/**
 * The range input carries the volume bar's class, so it stands in for the overlay's slider when a
 * test needs the focus or the wheel to be there.
 */
function Player(inputs: PlayerShortcutInputs) {
  usePlayerShortcuts(inputs)
  return <input className="shaka-volume-bar-container" type="range" />
}

/**
 * The stub has no variant tracks, so frame steps use the default frame rate, and it counts as
 * live, which the latency report requires. `inputs` is spread last and can replace any of the
 * defaults.
 */
async function renderPlayer(state: VideoState, inputs?: Partial<PlayerShortcutInputs>) {
  const video = Object.assign(document.createElement('video'), state)
  const player = { getVariantTracks: () => [], isDynamic: () => true }
  const disengage = vi.fn()
  const { main } = await renderPage(
    <Player
      playerInstanceRef={{ current: { video, player } as unknown as OpenPlayerInstance }}
      latencyTracker={{ disengage } as unknown as LatencyTracker}
      {...inputs}
    />,
  )
  return { video, disengage, main }
}

// The frame rows fit 50 frames a second: 10.01 s is frame 500.5, which rounds down to 500, so one
// step on is 501 × 0.02 = 10.02 and one back is 9.98. With Ctrl, 10.011 s rounds up to frame 501,
// and five back is 496 × 0.02 = 9.92.
test.each<[string, KeyboardEventInit, VideoState, VideoState]>([
  ['ArrowLeft', {}, { currentTime: 100 }, { currentTime: 90 }],
  ['ArrowRight', { shiftKey }, { currentTime: 100 }, { currentTime: 130 }],
  ['Period', {}, { currentTime: 10.01 }, { currentTime: 10.02 }],
  ['Comma', {}, { currentTime: 10.01 }, { currentTime: 9.98 }],
  ['Comma', { ctrlKey: true }, { currentTime: 10.011 }, { currentTime: 9.92 }],
  ['BracketRight', {}, { playbackRate: 1.1 }, { playbackRate: 1.25 }],
  ['BracketRight', {}, { playbackRate: 3 }, { playbackRate: 3 }],
  ['BracketLeft', {}, { playbackRate: 1.1 }, { playbackRate: 1 }],
  ['Backslash', {}, { playbackRate: 0.1 }, { playbackRate: 1 }],
  ['KeyG', { shiftKey }, { currentTime: 5 }, { currentTime: 300 }],
])('%s with %j takes %j to %j, and the tracker lets go', async (code, keys, before, after) => {
  const { video, disengage } = await renderPlayer(before)
  pressKey(code, keys)
  expect(video).toMatchObject(after)
  expect(disengage).toHaveBeenCalledOnce()
})

// Each video starts muted. Turning up unmutes even where the volume is already at its maximum, as
// in the NumpadAdd row, while turning down leaves it muted. 0.98 plus 0.1 stops at 100 percent
// without boost and reaches 108 with it.
test.each([
  ['Equal', { shiftKey }, 0.98, false, 100, false],
  ['Equal', { shiftKey }, 0.98, true, 108, false],
  ['NumpadAdd', {}, 1, false, 100, false],
  ['Minus', {}, 0.03, false, 0, true],
])(
  '%s with %j at %d, boost %s, gives %d percent, muted %s',
  async (code, keys, volume, volumeBoost, percent, muted) => {
    const { video } = await renderPlayer({ volume, muted: true }, { volumeBoost })
    pressKey(code, keys)
    expect([getBoostedVolumePercent(video), video.muted]).toEqual([expect.closeTo(percent), muted])
  },
)

test('a focused slider keeps the arrows for itself, but not the other keys', async () => {
  const { video } = await renderPlayer({ currentTime: 100, muted: true })
  for (const key of [
    { code: 'ArrowLeft', key: 'ArrowLeft' },
    { code: 'KeyM', key: 'm' },
  ]) {
    fireEvent.keyDown(screen.getByRole('slider'), key)
    // The key is released before the next one goes down, so that M isn't taken for part of a
    // combination with the arrow.
    fireEvent.keyUp(screen.getByRole('slider'), key)
  }
  expect(video).toMatchObject({ currentTime: 100, muted: false })
})

test.each([
  ['that was clicked', '<p><button></button></p>', 1],
  ['that Tab has reached', '<p class="shaka-keyboard-navigation"><button></button></p>', 0],
  ['of a dialog', '<p role="dialog"><button></button></p>', 0],
])('Space on a button %s reaches the player %i times', async (_name, controls, count) => {
  const { video } = await renderPlayer({})
  // The new video is paused, so Space leads to play(). The handler calls it before its first
  // await, which is why the count can be checked right after the key press.
  const play = vi.spyOn(video, 'play').mockResolvedValue()
  const place = document.body.appendChild(document.createElement('div'))
  onTestFinished(() => place.remove())
  place.innerHTML = controls

  fireEvent.keyDown(screen.getByRole('button'), { code: 'Space', key: ' ' })
  expect(play).toHaveBeenCalledTimes(count)
})

// No `sessionStart` is passed, so the jump falls back to the guess for a race, 420 s. The state
// has no header mode either, which counts as live timing, and the mode after that is the driver
// header.
test("the window's state decides the session start and the next header", async () => {
  const updateState = vi.fn()
  const streamData = { sessionType: SessionKind.RACE } as StreamData
  const { video } = await renderPlayer({}, { windowState: { streamData }, updateState })

  pressKey('KeyG', { shiftKey })
  pressKey('KeyT')

  expect(video.currentTime).toBe(420)
  expect(updateState.mock.calls).toEqual([[{ driverHeaderMode: 'driver_header' }]])
})

// One step is 0.05. Three turns of -40 make one step up together, but neither a single -40 nor
// turns that are 250 ms apart do. Deltas in lines (mode 1) weigh more: 3 of them are enough for a
// step down.
test.each([
  ['small turns add up within one gesture', [-40, -40, -40], 0, 50, 0.55],
  ['a pause starts afresh', [-40, -40, -40], 0, 250, 0.5],
  ['so does a change of direction', [-90, 20, -40], 0, 50, 0.5],
  ['three lines are one notch', [3], 1, 50, 0.45],
])('the wheel: %s', async (_name, deltas, deltaMode, pauseMs, expected) => {
  const { video } = await renderPlayer({ volume: 0.5 })
  // The clock is faked only once the page has rendered, so that rendering isn't held up by it.
  vi.useFakeTimers()
  // A large turn outside the volume control must neither change the volume nor count towards the
  // gesture that follows.
  fireEvent.wheel(document.body, { deltaY: -500 })
  for (const deltaY of deltas) {
    vi.advanceTimersByTime(pauseMs)
    fireEvent.wheel(screen.getByRole('slider'), { deltaY, deltaMode })
  }
  expect(video.volume).toBeCloseTo(expected)
})

test('Shift+S copies how far each feed is behind the international one', async () => {
  const { main } = await renderPlayer({})
  const entry = (title: string, liveLatency: number) =>
    ({ streamData: { title }, liveLatency }) as PlayerStateEntry
  const [data, international] = [entry('DATA', 32), entry('INTERNATIONAL', 30)]
  // The report is copied after several asynchronous calls, so the test waits for the clipboard
  // message itself.
  const copied = new Promise<string>((resolve) =>
    main.answer({
      [PlayerChannel.GET_PLAYERS]: () => [data, international],
      [UtilsChannel.COPY_TO_CLIPBOARD]: resolve,
    }),
  )

  pressKey('KeyS', { shiftKey })

  expect(JSON.parse(await copied)).toEqual([
    { ...data, diff: 2 },
    { ...international, diff: 0 },
  ])
})

test.each([
  [PlayerType.OPEN, 'win32', 'Ctrl 5', 'sessionStart'],
  [PlayerType.OPEN, 'darwin', 'Cmd 5', 'sessionStart'],
  [PlayerType.COMMERCIAL, 'linux', 'Super 5', 'debugData'],
])("the %s engine's help on %s says %s, and alone has %s", (player, platform, step, ownId) => {
  // The groups are flattened because only the rows matter here. A missing id shows that the other
  // engine's shortcut was filtered out.
  const rows = getShortcutHelp(player, platform).flatMap(({ shortcuts }) => shortcuts)
  const byId = Object.fromEntries(rows.map((row) => [row.id, row]))

  expect(byId.frameBack?.detail).toContain(step)
  expect([byId.pauseAll?.combos, byId.help?.combos]).toEqual([[['Shift', 'Space']], [['?']]])
  expect(['sessionStart', 'debugData'].filter((id) => id in byId)).toEqual([ownId])
})
