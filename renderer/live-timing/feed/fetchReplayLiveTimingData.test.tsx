/*
 * Checks that a page's fetch of a topic file turns to the configured mirror when the archive lacks
 * it, using a stubbed `fetch`.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { installBridge } from '../../../test/support/pages.tsx'
import { fetchReplayLiveTimingData } from './fetchReplayLiveTimingData.ts'

test("a page gets a file that the archive lacks from the mirror, and else the archive's own error", async () => {
  installBridge({ config: { f1LivetimingProxyBaseURL: 'https://mirror.test/static/' } })
  // The archive answers 404 and the mirror 500 for other files, so the status in the error tells
  // whose failure is reported. The served text starts with a byte order mark, which the result
  // must lack.
  vi.stubGlobal('fetch', async (url: string) =>
    url === 'https://mirror.test/static/2025/race/LapCount.jsonStream'
      ? new Response('\uFEFFlaps')
      : new Response('', { status: url.startsWith('https://archive.test/') ? 404 : 500 }),
  )
  onTestFinished(() => void vi.unstubAllGlobals())

  expect(await fetchReplayLiveTimingData('2025/race/', 'LapCount', 'archive.test')).toBe('laps')
  await expect(
    fetchReplayLiveTimingData('2025/race/', 'TeamRadio', 'archive.test'),
  ).rejects.toThrow('Failed to fetch 2025/race/TeamRadio.jsonStream (HTTP 404)')
})
