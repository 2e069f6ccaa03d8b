/*
 * Checks how players of a bare source recover from a failed load and report a silent host. Shaka's
 * `attach` and `load` are replaced, so no media is ever played: each test decides whether loading
 * succeeds, fails or hangs, and sets the state of the media element by hand.
 */
import { act, fireEvent, screen } from '@testing-library/react'
import { createRef } from 'react'
import { Route, Routes } from 'react-router'
import { afterEach, expect, test, vi } from 'vitest'
import { invariant } from '../../shared/invariant.ts'
import { WindowChannel } from '../../shared/ipc/window.ts'
import { renderPage } from '../../test/support/pages.tsx'
import { shaka } from './engine/shaka.ts'
import { PlainVideo } from './PlainPlayer.tsx'
import { RadioPlayer } from './radio/RadioPlayer.tsx'
import { IndycarVODPlayer } from './series/screens.tsx'

// Only `requireService` is replaced, and it gives the same address for every service. The rest of
// the module stays real.
vi.mock('../../shared/services.ts', async (importOriginal) => ({
  ...(await importOriginal<object>()),
  requireService: () => 'https://radio.test/stations',
}))

// Gives the test page a `mediaDevices` that can take listeners and lists no devices.
Object.assign(navigator, {
  mediaDevices: Object.assign(new EventTarget(), { enumerateDevices: async () => [] }),
})
const answers = { [WindowChannel.IS_FULL_SCREEN]: () => false }
/**
 * Advancing the clock inside `act` also lets pending promises and React updates settle before the
 * next assertion.
 */
const wait = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms))

function findMedia(): HTMLMediaElement {
  const media = document.querySelector<HTMLMediaElement>('video, audio')
  invariant(media, 'The page has no media element')
  return media
}

afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

test('"Try again" goes on where the recording stood, as loud, at the address that is valid now', async () => {
  vi.spyOn(shaka.Player.prototype, 'attach').mockResolvedValue(undefined)
  // Loading succeeds by default, but the first call is rejected below, which brings up the dialog
  // with "Try again".
  const load = vi.spyOn(shaka.Player.prototype, 'load').mockResolvedValue(undefined)
  load.mockRejectedValueOnce(new Error('The address has expired'))
  // Each request returns a new address: the first ends in 1, the one after the retry in 2.
  let requests = 0
  vi.spyOn(window, 'fetch').mockImplementation(async () =>
    Response.json({ message: { playback_url: `https://video.test/${++requests}` } }),
  )
  await renderPage(
    <Routes>
      <Route path="/video/:id" element={<IndycarVODPlayer />} />
    </Routes>,
    {
      route: '/video/race',
      answers: {
        ...answers,
        'indycar:auth:get-tokens': () => ({ body: { access_token: 'token' }, expiresAt: Infinity }),
      },
    },
  )
  const retry = await screen.findByText('Try again')
  const video = findMedia()
  Object.assign(video, { currentTime: 62.5, volume: 0.4, muted: false })
  // Nothing really plays here, so the element has to claim a played range to look like a recording
  // that was under way.
  vi.spyOn(video, 'played', 'get').mockReturnValue({ length: 1 } as TimeRanges)

  fireEvent.click(retry)
  await expect.poll(() => load.mock.calls).toHaveLength(2)
  // The second load must use the new address and start at 62.5 seconds, where the first player
  // stood.
  expect(load).toHaveBeenLastCalledWith('https://video.test/2', 62.5, undefined)
  // The element is looked up again because a new attempt mounts a new player, which starts with
  // the old volume only if that was carried over.
  expect(findMedia()).toMatchObject({ volume: 0.4, muted: false })
})

test.each([
  [
    'a video',
    <PlainVideo
      key="video"
      playerInstanceRef={createRef()}
      source={{ src: 'https://video.test/1' }}
    />,
    /hasn't started to play/,
  ],
  ['the radio', <RadioPlayer key="radio" />, /This station can't be played/],
])('%s whose host stays silent says so until it plays after all', async (_name, page, message) => {
  // Only timeouts are faked; everything else that depends on time stays real.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  vi.spyOn(shaka.Player.prototype, 'attach').mockResolvedValue(undefined)
  // A promise that never settles is a host that neither answers nor fails, so no error can trigger
  // the message.
  vi.spyOn(shaka.Player.prototype, 'load').mockReturnValue(new Promise(() => {}))
  vi.spyOn(window, 'fetch').mockResolvedValue(
    Response.json({ data: [{ attributes: { slug: '' } }] }),
  )
  await renderPage(page, { answers })
  await wait(0)

  // Nothing may show after 19 seconds, and one second later the message must be there.
  await wait(19_000)
  expect(screen.queryByText(message)).toBeNull()
  await wait(1000)
  expect(screen.queryByText(message)).not.toBeNull()

  // A late first picture withdraws the message without a retry.
  fireEvent.loadedData(findMedia())
  expect(screen.queryByText(message)).toBeNull()
})
