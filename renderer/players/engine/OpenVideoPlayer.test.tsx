/*
 * Mounts OpenVideoPlayer with the real engine and overlay, and checks volume, boost, mouse
 * handling, controls, source changes, metadata and forced settings. renderPlayer gives each test
 * the instance of the first render, a ref that follows later ones, and a change function that
 * rerenders with other props.
 */
import { fireEvent, screen } from '@testing-library/react'
import { createRef } from 'react'
import { beforeEach, expect, test, vi } from 'vitest'
import { invariant } from '../../../shared/invariant.ts'
import { WindowChannel } from '../../../shared/ipc/window.ts'
import { renderPage } from '../../../test/support/pages.tsx'
import { getBoostedVolumePercent } from './boostedVolume.ts'
import { OpenVideoPlayer } from './OpenVideoPlayer.tsx'
import type { OpenPlayerInstance } from './playerInstance.ts'
import { shaka } from './shaka.ts'

type Props = Partial<Parameters<typeof OpenVideoPlayer>[0]>

// The engine and its overlay are real; only media can't be played here.
beforeEach(() => {
  // Both resolve without doing anything, so the component goes on as if its media had been
  // attached and loaded.
  vi.spyOn(shaka.Player.prototype, 'attach').mockResolvedValue(undefined)
  vi.spyOn(shaka.Player.prototype, 'load').mockResolvedValue(undefined)
})

async function renderPlayer(props: Props) {
  const ref = createRef<OpenPlayerInstance>()
  const element = (change?: Props) => (
    <OpenVideoPlayer ref={ref} source={{ src: 'https://video.test/1' }} {...props} {...change} />
  )
  // The full screen button asks for this as soon as it is built, and needs an answer.
  const view = await renderPage(element(), {
    answers: { [WindowChannel.IS_FULL_SCREEN]: () => false },
  })
  invariant(ref.current, 'The player has no instance')
  // The spread members belong to the first instance and go stale when the engine is replaced;
  // ref.current then holds the new one.
  return { ...ref.current, ref, change: (change: Props) => view.rerender(element(change)) }
}

// Without the boost a stored volume of 150 is capped at 100; with it, 150 stays. A player whose
// data doesn't say otherwise starts muted.
test.each<[Props, percent: number, muted: boolean]>([
  [{}, 100, true],
  [{ playerData: { volume: 150, muted: false } }, 100, false],
  [{ playerData: { volume: 150 }, volumeBoost: true }, 150, true],
])('with %j a player starts at %i percent', async (props, percent, muted) => {
  const { video } = await renderPlayer(props)
  expect([getBoostedVolumePercent(video), video.muted]).toEqual([percent, muted])
})

test('the boosted bar follows the wheel, and goes with the boost', async () => {
  const playerData = { volume: 180, muted: false }
  const { video, change } = await renderPlayer({ playerData, volumeBoost: true })
  fireEvent.mouseMove(video)
  // One wheel step upwards adds one percent, from 180 to 181.
  fireEvent.wheel(screen.getByTitle('Volume 180% (boosted)'), { deltaY: -100 })
  expect(screen.getByTitle('Volume 181% (boosted)')).toBeDefined()

  change({ volumeBoost: false })
  // Losing the boost has to bring the volume back into the normal range, not just hide the bar.
  expect(getBoostedVolumePercent(video)).toBe(100)
  expect(screen.queryByTitle(/^Volume/)).toBeNull()
})

test('a right click on a slider leaves it alone and opens the menu', async () => {
  const { video } = await renderPlayer({})
  fireEvent.mouseMove(video)
  const slider = screen.getByLabelText<HTMLInputElement>('Volume')
  slider.disabled = false
  const onMenu = vi.fn()
  window.addEventListener('contextmenu', onMenu, { once: true })

  fireEvent.mouseDown(slider, { button: 2 })
  fireEvent.contextMenu(slider, { clientX: 31 })
  // The press must not focus the slider, and the menu event must still reach the window with its
  // position, here 31.
  expect(document.activeElement).not.toBe(slider)
  expect(onMenu.mock.calls).toMatchObject([[{ clientX: 31 }]])
})

test.each(['pause', 'canPlayThrough'] as const)(
  'a player that another window has paused shows its controls at "%s"',
  async (type) => {
    const { video } = await renderPlayer({})
    // The element claims to be playing, so the controls hide. The value then flips without any
    // call to the player, as if the pause came from elsewhere.
    const paused = vi.spyOn(video, 'paused', 'get').mockReturnValue(false)
    fireEvent.canPlayThrough(video)
    expect(screen.queryByLabelText('Fullscreen')).toBeNull()
    paused.mockReturnValue(true)
    fireEvent[type](video)
    expect(screen.getByLabelText('Fullscreen')).toBeDefined()
  },
)

test('a new source gets a new engine, and only one overlay remains', async () => {
  const { player, uiContainer, ref, change } = await renderPlayer({})
  change({ source: { src: 'https://video.test/2' } })
  // Ending the first engine takes most of a second on a busy machine.
  await expect.poll(() => ref.current?.player ?? player, { timeout: 10_000 }).not.toBe(player)
  expect(player.getLoadMode()).toBe(shaka.Player.LoadMode.DESTROYED)
  expect(uiContainer.querySelectorAll('.shaka-controls-container')).toHaveLength(1)
})

test("a segment's time is read from its metadata", async () => {
  const onVideoSegmentStartTimeChange = vi.fn()
  const { player } = await renderPlayer({ onVideoSegmentStartTimeChange })
  const date = new Date('2026-03-08T04:00:02.000Z')
  // The same time comes once as text and once as UTF-8 bytes. Both must be understood, yet only
  // one call is expected, since the second brings no change.
  for (const data of [date.toISOString(), new TextEncoder().encode(date.toISOString()).buffer]) {
    const payload = { description: 'com.elementaltechnologies.timestamp.utc', data }
    player.dispatchEvent(new shaka.util.FakeEvent('metadata', new Map([['payload', payload]])))
  }
  expect(onVideoSegmentStartTimeChange.mock.calls).toEqual([[date]])
})

test('no setting brings back the pages that a stream lays over its picture', async () => {
  // Passes false for both on purpose: the player has to override them with true.
  const ads = { disableDASHInterstitial: false, disableHLSInterstitial: false }
  const { player } = await renderPlayer({ playerConfig: { ads } })
  expect(player.getConfiguration().ads).toMatchObject({
    disableDASHInterstitial: true,
    disableHLSInterstitial: true,
  })
})
