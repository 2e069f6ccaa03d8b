/*
 * Plays one clip through the whole video page with a mocked engine and a fake clock. The page gets
 * a new address while the first is still in use, then the first fails, and playback must go on at
 * the new address with the old position and sound setting.
 */
import { act } from '@testing-library/react'
import { Route, Routes } from 'react-router'
import { expect, test, vi } from 'vitest'
import { invariant } from '../../shared/invariant.ts'
import { WindowChannel } from '../../shared/ipc/window.ts'
import { renderPage } from '../../test/support/pages.tsx'
import { shaka } from '../players/engine/shaka.ts'
import { F1VideosShowPage } from './F1VideosShowPage.tsx'

// Hoisted code runs before the imports, so the settings exist when the modules that read them are
// evaluated.
vi.hoisted(() => {
  const names = ['clipPlaybackAPI', 'clipAccountId', 'clipPolicyKey']
  const settings = names.map((name) => [name, 'https://clips.test'])
  process.env.RV_SERVICES = JSON.stringify(Object.fromEntries(settings))
})

test('a clip plays on while its address is renewed, and after a failure goes on at the new one', async () => {
  vi.useFakeTimers({ toFake: ['Date', 'setTimeout', 'clearTimeout'] })
  const wait = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms))
  vi.spyOn(shaka.Player.prototype, 'attach').mockResolvedValue(undefined)
  const loading = Promise.withResolvers<void>()
  const load = vi.spyOn(shaka.Player.prototype, 'load').mockResolvedValue(undefined)
  // The first load stays pending until the test rejects it; later loads succeed at once.
  load.mockReturnValueOnce(loading.promise)
  let requests = 0
  vi.spyOn(window, 'fetch').mockImplementation(async () => {
    // Numbered addresses show which request a load took its address from.
    const src = `https://clips.test/${++requests}`
    return Response.json({ sources: [{ type: 'application/x-mpegURL', src }] })
  })
  await renderPage(
    <Routes>
      <Route path="/f1/videos/:id" element={<F1VideosShowPage />} />
    </Routes>,
    { route: '/f1/videos/7', answers: { [WindowChannel.IS_FULL_SCREEN]: () => false } },
  )
  await expect.poll(() => load.mock.calls, { timeout: 10_000 }).toHaveLength(1)
  await wait(5000)
  // SWR asks again when the browser comes back online. The wait before it outlasts the time in
  // which SWR merges equal requests.
  await act(() => window.dispatchEvent(new Event('online')))
  await wait(5000)
  // Two requests but one load: the new address alone must not interrupt the player.
  expect([requests, load.mock.calls]).toEqual([2, [['https://clips.test/1', undefined, undefined]]])

  const video = document.querySelector('video')
  invariant(video, 'The page has no video')
  Object.assign(video, { currentTime: 31.5, muted: true })
  vi.spyOn(video, 'played', 'get').mockReturnValue({ length: 1 } as TimeRanges)
  // By now `src` is already the second address, so the failure leads straight to a restart there,
  // without a click on retry.
  loading.reject(new Error('The address has expired'))
  await wait(5000)
  expect(load).toHaveBeenLastCalledWith('https://clips.test/2', 31.5, undefined)
  expect(document.querySelector('video')?.muted).toBe(true)
})
