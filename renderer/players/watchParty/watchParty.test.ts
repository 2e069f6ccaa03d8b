/*
 * Tests both halves of the watch party without a real player or network. `follow` runs
 * `followHost` on a fake engine that records each call as a step, so that the order of pauses,
 * seeks, notices and syncs can be compared. The polling and publishing tests replace `fetch`. All
 * of them run on fake timers from a fixed time, which makes elapsed seconds and poll times exact.
 */
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import type { WatchPartyState } from '../../../shared/maker/watchParty.ts'
import type { SdkPlayerEvents } from '../classic/engine/SdkPlayer.ts'
import { followHost, type GuestEngine } from './followHost.ts'
import { pollParty, publishState } from './partyService.ts'

const NOW_TS = 1_772_978_400_000
const PARTY = { apiEndpoint: 'https://maker.test', publicKey: 'a/b' }

beforeEach(() => void vi.useFakeTimers({ now: NOW_TS }))
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

/** Follows with a guest that plays at 100 s, and returns what happens to it. */
function follow(change: Partial<WatchPartyState>, isLive = false) {
  const steps: string[] = []
  let handlers: Partial<SdkPlayerEvents> = {}
  const engine: GuestEngine = {
    isLive: () => isLive,
    // The guest starts out playing and counts as paused once a pause has been recorded.
    isPaused: () => steps.includes('pause'),
    pause: () => void steps.push('pause'),
    play: async () => void steps.push('play'),
    // The position stays at 100 even after a seek, so a later check finds the guest out of place
    // again.
    getCurrentTime: () => 100,
    seek: (position) => void steps.push(`seek ${position}`),
    timeShift: (time) => void steps.push(`shift ${time}`),
    listen(getHandlers) {
      handlers = getHandlers()
      return () => {
        handlers = {}
      }
    },
  }
  const stop = followHost(
    engine,
    { isPaused: false, suggestedDelaySeconds: 0, ...change },
    { onPauseChange: () => steps.push('notice'), onSync: () => steps.push('sync') },
  )
  return { steps, stop, finishSeek: () => handlers.onSeeked?.() }
}

/**
 * A host that is playing has moved on by two seconds since: 98.4 becomes 100.4, which is within
 * 0.5 s of the guest's 100. With 103 and a delay of -1.5 the target is 103.5. A paused host stays
 * where it was, so 97 remains 97. In the last case 1 + 2 - 9 is -6, below the start, so the guest
 * goes to 0 and pauses.
 */
const twoSecondsAgo = (seconds: number) => ({ position: { seconds, ts: NOW_TS - 2000 } })

test.each<[name: string, state: Partial<WatchPartyState>, steps: string[], isLive?: boolean]>([
  ['stays within half a second', twoSecondsAgo(98.4), []],
  [
    'adds elapsed time and delay',
    { ...twoSecondsAgo(103), suggestedDelaySeconds: -1.5 },
    ['seek 103.5'],
  ],
  ['shifts a live stream', twoSecondsAgo(103), ['shift 105'], true],
  [
    'pauses where the host did',
    { ...twoSecondsAgo(97), isPaused: true },
    ['pause', 'notice', 'seek 97'],
  ],
  [
    'syncs a pause at once',
    { ...twoSecondsAgo(100.2), isPaused: true },
    ['pause', 'notice', 'sync'],
  ],
  ['waits at the start', { ...twoSecondsAgo(1), suggestedDelaySeconds: -9 }, ['seek 0', 'pause']],
])('a guest %s', (_name, state, steps, isLive) => {
  expect(follow(state, isLive).steps).toEqual(steps)
})

test('a guest syncs once for a finished seek, looks again after 5 s, and stops when it leaves', () => {
  const { steps, stop, finishSeek } = follow(twoSecondsAgo(103))
  finishSeek()
  // The first finished seek used up the pending sync, so this one adds no step.
  finishSeek()
  // Seven seconds have now passed since the host's report, which makes the target 110.
  vi.advanceTimersByTime(5000)
  // The check at five seconds has armed another sync, so only the removed listener keeps the next
  // `finishSeek` silent.
  stop()
  finishSeek()
  vi.advanceTimersByTime(5000)
  expect(steps).toEqual(['seek 105', 'sync', 'seek 110'])
})

test.each([
  ['guest', false, [0, 1500, 3000]],
  ['host', true, [0, 60_000, 120_000]],
])('a %s polls through a failure until the content changes', async (_name, isHost, expected) => {
  const describe = (id: string) => ({ revalidate_interval: '1.5', state: { content_id: id } })
  // The missing second document makes that response fail. The guest keeps the 1.5 s interval from
  // the first one, and the third names other content, which ends the polling.
  const documents = [describe('7'), undefined, describe('8')]
  const times: number[] = []
  vi.stubGlobal('fetch', async () => {
    // `push` returns the new length, so one less is the index of this request.
    const document = documents[times.push(Date.now() - NOW_TS) - 1]
    return { ok: Boolean(document), json: async () => document }
  })
  const contentIds: unknown[] = []
  onTestFinished(
    pollParty(PARTY, { contentId: '7', isHost }, (state) => contentIds.push(state?.contentId)),
  )
  // Long enough for a fourth host poll at 180 s, which would show up in `times`.
  await vi.advanceTimersByTimeAsync(200_000)
  expect({ times, contentIds }).toEqual({ times: expected, contentIds: ['7', '8'] })
})

test('a refused update is logged without the private key', async () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  // The refusal echoes the request's body, private key included, so logging the response's text
  // would fail the test.
  vi.stubGlobal(
    'fetch',
    async (_url: string, { body }: RequestInit) => new Response(body, { status: 403 }),
  )
  await publishState(PARTY, 'secret', {})
  expect(log.mock.calls).toEqual([["[watch-party] Couldn't publish the state: HTTP status 403"]])
})
