/*
 * Renders the video pages with a stubbed `fetch` and checks both what they request and what they
 * show: paging and topic in the query, the encoding of an id, and the messages for missing
 * settings.
 */
import { screen } from '@testing-library/react'
import { Route, Routes } from 'react-router'
import { afterEach, expect, test, vi } from 'vitest'
import { renderPage } from '../../test/support/pages.tsx'
import { F1VideosIndexPage, F1VideosShowPage } from './screens.ts'

// Keeps the video engine out of these tests.
vi.mock('./ClipPlayer.tsx', () => ({ ClipPlayer: () => null }))

/**
 * Gives the same answer to each request. The returned function reads the calls when it is called,
 * and cuts off all up to the collection's path.
 */
async function show(route: string, answer: object, f1tvMediaAPIKey = 'key') {
  const fetch = vi.fn(async (_address: string) => Response.json(answer))
  vi.stubGlobal('fetch', fetch)
  await renderPage(
    <Routes>
      <Route path="/f1/videos" element={<F1VideosIndexPage />} />
      <Route path="/f1/videos/:id" element={<F1VideosShowPage />} />
    </Routes>,
    { route, config: { f1tvMediaAPIKey } },
  )
  return () => fetch.mock.calls.map(([address]) => address.split('/video-assets/videos')[1])
}

// Runs before the imports. The clip settings are left out, which the last test relies on.
vi.hoisted(() => {
  process.env.RV_SERVICES = JSON.stringify({ videoAssetsAPI: 'https://assets.test' })
})
afterEach(() => vi.unstubAllGlobals())

test.each([
  ['?page=3&tag=F1%3ATopic%2FMust%20See', '?limit=25&offset=48&tag=F1%3ATopic%2FMust+See'],
  ['?page=-2', '?limit=25&offset=0&tag='],
  ['?page=last', '?limit=25&offset=0&tag='],
])('the index at %s asks for %s', async (query, request) => {
  // 59.9 seconds must be cut to 00:59, not rounded up; 3725 are 1 hour, 2 minutes and 5 seconds.
  const videos = [59.9, 3725].map((seconds) => ({
    videoId: seconds,
    videoDurationInSeconds: seconds,
  }))
  const getRequests = await show(`/f1/videos${query}`, { videos })
  await screen.findByText('00:59')
  screen.getByText('1:02:05')
  expect(getRequests()).toEqual([request])
})

test("a video's id stays one segment of the request that carries the key", async () => {
  // The router decodes this id to `../a?`, so it has to be encoded again for the request.
  const getRequests = await show('/f1/videos/..%2Fa%3F', { caption: 'Pole lap' })
  await screen.findByText('Pole lap')
  expect(getRequests()).toEqual(['/..%2Fa%3F?include=related%2Cfreewall'])
})

test("a video's page names what isn't set up, in place of its placeholders", async () => {
  // The empty key fails the details and the missing address fails the playback, so no request is
  // left to wait for.
  await show('/f1/videos/7', {}, '')
  await screen.findByText(/"f1tvMediaAPIKey" isn't set up/)
  await screen.findByText(/"clipPlaybackAPI" isn't set up/)
  expect(document.querySelector('main .MuiSkeleton-root')).toBeNull()
})
