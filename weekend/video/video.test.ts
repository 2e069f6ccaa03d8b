/*
 * Runs the video service over real HTTP and checks its live window, refusals, shared clips and
 * licences. Each test calls start for a service of its own, set ten minutes into a race, and asks
 * getStream for the address from which it derives the others. All of them share one temporary
 * directory, which is removed at the end.
 */
import { mkdtemp, readdir, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, afterEach, expect, onTestFinished, test, vi } from 'vitest'
import { ACCOUNTS } from '../accounts/accounts.ts'
import { Tokens } from '../accounts/tokens.ts'
import { createFrame } from '../frame/frame.ts'
import { createCalendar, MINUTE_MS } from '../session/calendar.ts'
import { SessionClock } from '../session/clock.ts'
import { ENCRYPTED_CHANNEL_ID, MAIN_CHANNEL_ID } from './feeds.ts'
import { type StreamOrder, startVideo } from './video.ts'

const directory = await mkdtemp(join(tmpdir(), 'weekend-video-'))
afterAll(() => rm(directory, { recursive: true }))
afterEach(() => vi.useRealTimers())

async function start() {
  const { frame, calls, stop } = await createFrame(directory)
  onTestFinished(stop)
  const tokens = new Tokens(frame.secrets)
  const clock = new SessionClock(10 * MINUTE_MS)
  const video = await startVideo(frame, tokens, createCalendar('race', clock.wallTsAt(0)), clock)
  const getStream = (order: Partial<StreamOrder> = {}) =>
    video.calls.getStream({ isLive: false, channelId: MAIN_CHANNEL_ID, format: 'hls', ...order })
  return { ...calls, tokens, clock, getStream }
}

const readText = async (url: string | URL) => (await fetch(url)).text()

test('a live window slides with the wall clock, and only new players follow a moved session', async () => {
  // Only Date is faked, since the servers and fetch need timers that run by themselves.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-07-05T14:10:00Z') })
  const { getStream, clock } = await start()
  const { url } = getStream({ isLive: true })
  const openPlaylist = async () =>
    new URL((await readText(url)).match(/^.*360p.*$/m)?.[0] ?? '', url)
  const readWindow = async (playlist: URL) => {
    const text = await readText(playlist)
    const segments = text.match(/^\d+(?=\.m4s)/gm)?.map(Number)
    return [text.match(/DATE-TIME:(.*)/)?.[1], segments?.at(0), segments?.at(-1)]
  }

  // The stream's second 0 is dated 13:45:02.200, by the offset of the timing.
  const playlist = await openPlaylist()
  // At 14:10 the stream is 1497.8 seconds old, which makes 748 whole segments of two seconds. The
  // window holds the last 150, from 598, which is dated 1196 seconds after second 0.
  expect(await readWindow(playlist)).toEqual(['2026-07-05T14:04:58.200Z', 598, 747])

  vi.advanceTimersByTime(10_500)
  clock.moveTo(60 * MINUTE_MS)
  // Another 10.5 seconds make it 1508.3, so 754 segments are whole and the window moves by six.
  // The playlist opened earlier keeps its start although the clock has moved.
  expect(await readWindow(playlist)).toEqual(['2026-07-05T14:05:10.200Z', 604, 753])
  // For new players the session is now at minute 60 and the stream 4497.8 seconds old: 2248 whole
  // segments, the last being 2247.
  expect(await readWindow(await openPlaylist())).toEqual(['2026-07-05T14:05:08.700Z', 2098, 2247])
})

// The paths are resolved against the manifest's address, so a leading ../ replaces the airing and
// ../../ the channel.
test.each<[name: string, isLive: boolean, path: string]>([
  ['a segment of the future', true, '360p/3000.m4s'],
  ["a segment behind a recording's end", false, '360p/9000.m4s'],
  ['a language that the feed lacks', false, 'teamradio/0.m4s'],
  ['a recording of the running session', true, '../recorded/manifest.mpd'],
  ['an unknown channel', false, '../../9999/recorded/manifest.mpd'],
])('%s is not found', async (_name, isLive, path) => {
  const { getStream } = await start()
  expect((await fetch(new URL(path, getStream({ isLive }).url))).status).toBe(404)
})

test('segments can be refused while the manifest is served, in a way that pages can read', async () => {
  const { getStream, addFault } = await start()
  addFault({ service: 'video', path: '\\.m4s', type: 'refuse', status: 453 })
  const { url } = getStream()
  const refusal = await fetch(new URL('360p/0.m4s', url), { headers: { origin: 'http://page' } })

  expect((await fetch(url)).status).toBe(200)
  expect(refusal.status).toBe(453)
  expect(refusal.headers.get('access-control-allow-origin')).toBe('http://page')
})

test('weekends that make the same segment at once both serve it and leave one file', async () => {
  const weekends = await Promise.all([start(), start()])
  const [first, second] = await Promise.all(
    weekends.map(async ({ getStream }) => {
      const response = await fetch(new URL('360p/7.m4s', getStream().url))
      return Buffer.from(await response.arrayBuffer())
    }),
  )

  // An MP4 box starts with four bytes of length, then its type, so a segment has moof at byte 4.
  expect(first?.toString('latin1', 4, 8)).toBe('moof')
  expect(second).toEqual(first)
  // The tests above share this directory but fetch no segment successfully, so the single file is
  // the clip made here.
  expect(await readdir(join(directory, 'video'))).toEqual([expect.stringMatching(/\.mp4$/)])
})

test('the licence server wants three headers, all of one subscriber', async () => {
  const { getStream, tokens } = await start()
  const { url, laURL = '', drmToken = '' } = getStream({ channelId: ENCRYPTED_CHANNEL_ID })
  const keyId = (await readText(new URL('360p/playlist.m3u8', url))).match(/KEYID=0x(\w+)/)?.[1]
  const body = JSON.stringify({ kids: [Buffer.from(keyId ?? '', 'hex').toString('base64url')] })
  const headers = {
    ascendontoken: tokens.issue('subscription', ACCOUNTS.premium),
    entitlementtoken: tokens.issue('entitlement', ACCOUNTS.premium),
    customdata: drmToken,
  }
  // Each call changes at most one header of a request that otherwise succeeds, so a 403 can be put
  // down to that header alone.
  const ask = async (change: Partial<typeof headers>) =>
    (await fetch(laURL, { method: 'POST', headers: { ...headers, ...change }, body })).status

  expect({
    complete: await ask({}),
    signedOut: await ask({ ascendontoken: '' }),
    borrowed: await ask({ entitlementtoken: tokens.issue('entitlement', ACCOUNTS.pro) }),
    withoutCustomData: await ask({ customdata: '' }),
  }).toEqual({ complete: 200, signedOut: 403, borrowed: 403, withoutCustomData: 403 })
})

test('a segment that has left the live window is still served', async () => {
  const { getStream } = await start()
  // Segment 10 covers seconds 20 to 22, far behind a window that reaches back five minutes in a
  // stream about 25 minutes old.
  expect((await fetch(new URL('fx/10.m4s', getStream({ isLive: true }).url))).status).toBe(200)
})
