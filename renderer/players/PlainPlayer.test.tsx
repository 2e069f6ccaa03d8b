import { act, fireEvent, screen } from '@testing-library/react'
import { createRef } from 'react'
import { afterEach, expect, test, vi } from 'vitest'
import { invariant } from '../../shared/invariant.ts'
import { WindowChannel } from '../../shared/ipc/window.ts'
import { renderPage } from '../../test/support/pages.tsx'
import { shaka } from './engine/shaka.ts'
import { PlainVideo } from './PlainPlayer.tsx'
import { RadioPlayer } from './radio/RadioPlayer.tsx'

vi.mock('../../shared/services.ts', async (importOriginal) => ({
  ...(await importOriginal<object>()),
  requireService: () => 'https://radio.test/stations',
}))

const answers = { [WindowChannel.IS_FULL_SCREEN]: () => false }
const wait = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms))

afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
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
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  vi.spyOn(shaka.Player.prototype, 'attach').mockResolvedValue(undefined)
  vi.spyOn(shaka.Player.prototype, 'load').mockReturnValue(new Promise(() => {}))
  vi.spyOn(window, 'fetch').mockResolvedValue(
    Response.json({ data: [{ attributes: { slug: '' } }] }),
  )
  Object.assign(navigator, {
    mediaDevices: Object.assign(new EventTarget(), { enumerateDevices: async () => [] }),
  })
  await renderPage(page, { answers })
  await wait(0)

  await wait(19_000)
  expect(screen.queryByText(message)).toBeNull()
  await wait(1000)
  expect(screen.queryByText(message)).not.toBeNull()

  const media = document.querySelector('video, audio')
  invariant(media, 'The page has no media element')
  fireEvent.loadedData(media)
  expect(screen.queryByText(message)).toBeNull()
})
