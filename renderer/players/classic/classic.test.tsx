/*
 * Checks the Classic engine's rules that can be tested without a real player: retry delays, frame
 * steps, starting quality, timeline start, licence requests, live sync and offset captures. Most
 * are tables of inputs and results. The sync tests share a fake live engine and a fake clock, and
 * undo both when they finish.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { setClockOffsetMs } from '../../../shared/clockOffset.ts'
import type { F1TVContentContainer } from '../../../shared/f1tv/contentModel.ts'
import { shaka } from '../engine/shaka.ts'
import type { SdkPlayerSource } from '../sources/sdkSource.ts'
import { type ClassicSyncInputs, leadSync, toSteerablePlayer } from './classicSync.ts'
import { createRequestFilter } from './engine/playbackSource.ts'
import { withStartingQuality } from './engine/qualities.ts'
import { decideRetry } from './engine/retries.ts'
import type { SdkPlayer } from './engine/SdkPlayer.ts'
import { readTimelineStart } from './engine/timeline.ts'
import { getFrameTarget } from './frames.ts'
import { captureSyncOffsets } from './staffCaptures.ts'

type Status = number | undefined

// The delays fit 2 s doubled per attempt, shifted by (random - 0.5) * 2.5 s. Attempt 1 with 0
// gives 2000 - 1250 = 750, and attempt 3 with 0.9999 gives 8000 + 1249.75, cut to 9249. By attempt
// 10 the delay is held at 15 s.
test.each<
  [Status, attempt: number, random: number, ms?: number, isOnAir?: boolean, requestType?: string]
>([
  [500, 1, 0, 750],
  [undefined, 3, 0.9999, 9249],
  [401, 10, 0.5, 15_000],
  [500, 11, 0.5, undefined],
  [403, 1, 0.5, undefined],
  [404, 1, 0.5, undefined],
  [429, 1, 0.5, undefined],
  [404, 11, 0.5, 2000, true],
  [403, 1, 0.5, undefined, true],
  [500, 11, 0.5, undefined, true],
  [404, 3, 0.5, 8000, true, 'MANIFEST'],
  [404, 11, 0.5, undefined, true, 'MANIFEST'],
])(
  'status %s at attempt %i (random %f) is retried after %s ms',
  (status, attempt, random, ms, isOnAir = false, requestType = 'SEGMENT') => {
    const request = { requestType, status, attempt, isOnAir }
    // The 10 is the number of attempts allowed. In these rows only a 404 for a segment on air is
    // retried beyond it.
    expect(decideRetry(request, 10, random)).toBe(ms)
  },
)

// Every target is a whole number of frames: 12.36 s is frame 309 at 25 fps. A start between two
// frames, like 1.01 s at 50 fps (frame 50.5), leads to frame 49 going back and 52 going forward.
test.each([
  [1.01, -1, 50, 0.98],
  [1.01, 1, 50, 1.04],
  [12.345, 0, 25, 12.36],
  [12.34, 0, 25, 12.36],
])('from %f s, %i frames at %i fps lead to %f s', (position, count, frameRate, target) => {
  expect(getFrameTarget(position, count, frameRate)).toBe(target)
})

test.each([
  [undefined, undefined],
  ['1280x720_2500000', [1280, 720]],
  [{ width: 640, height: 360, bitrate: 7 }, [640, 360]],
])('the saved quality %j starts the engine near %j', (videoQuality, resolution) => {
  // The stored resolution differs from the one in the string on purpose: the string's own size
  // must win, and without a saved quality the stored resolution must go too.
  const playerData = { videoQuality, videoQualityResolution: [640, 360] as const }
  expect(withStartingQuality(playerData).videoQualityResolution).toEqual(resolution)
})

// The frame's time minus its position is the start: 14:00:12.500 less 100.25 s is 13:58:32.250.
// Text without such a timestamp gives undefined.
test.each([
  ['timestamp.utc\u00002026-03-08T14:00:12.500Z', new Date('2026-03-08T13:58:32.250Z')],
  ['Lap 12', undefined],
])('the ID3 frame %j puts the start of the timeline at %s', (text, start) => {
  const payload = { data: new TextEncoder().encode(text).buffer } as shaka.extern.MetadataFrame
  expect(readTimelineStart({ payload, startTime: 100.25 })).toEqual(start)
})

test('a FairPlay licence request carries the headers and the body that the source asks for', () => {
  const encode = (text: string) => new TextEncoder().encode(text)
  const drm: SdkPlayerSource['drm'] = {
    type: 'fairplay',
    certificateUrl: '',
    headers: { ascendontoken: 'a' },
    getContentId: (uri) => uri.slice(6),
    getLicenseBody: (request, id) => `${request.join()} for ${id}`,
  }
  const request = { headers: {}, body: new Uint8Array([7, 9]).buffer, initData: encode('skd://k') }
  const filter = createRequestFilter({ withCredentials: true, drm })
  filter(shaka.net.NetworkingEngine.RequestType.LICENSE, request as shaka.extern.Request)
  expect(request).toMatchObject({ headers: drm.headers, body: encode('7,9 for k') })
})

const NOW_SECONDS = 1_772_978_400

/** A paused live engine that overstates its latency by 0.75 s, on a machine whose clock is 3 s slow. */
function createLiveEngine(actualLatency: number) {
  vi.setSystemTime((NOW_SECONDS - 3) * 1000)
  // The offset makes up for the 3 s taken off above, so corrected time is NOW_SECONDS and the
  // engine's absolute time is exactly actualLatency behind it.
  setClockOffsetMs(3000)
  // The clock and the offset are global, and would leak into the tests that follow.
  onTestFinished(() => {
    vi.useRealTimers()
    setClockOffsetMs(0)
  })
  const syncToLatency = vi.fn()
  const engine = {
    isLive: () => true,
    isPaused: () => true,
    getCurrentTime: (timeline) => (timeline === 'relative' ? 271 : NOW_SECONDS - actualLatency),
    getLatency: () => actualLatency + 0.75,
  } satisfies Partial<SdkPlayer>
  const whole = {
    ...engine,
    lowLatency: { syncToLatency, getWantedLatency: () => 29 },
  } as unknown as SdkPlayer
  return { engine: whole, syncToLatency }
}

function inputsWith(change: Partial<ClassicSyncInputs['config']>): ClassicSyncInputs {
  const config = { experimentalLiveSyncEnabled: true, liveSyncWithActualLatency: true, ...change }
  return { config, liveLatencyDiff: -0.5 }
}

test.each([
  [
    'its latency and pause',
    31.5,
    true,
    [[{ paused: true, isLive: true, currentTime: NOW_SECONDS - 31.5, wantedLatency: 29 }, 31.5]],
  ],
  ['nothing while its latency is unknown', Number.NaN, true, []],
  ['its position while live sync is off', 31.5, false, [[{ paused: true, currentTime: 271 }]]],
])('a live leader sends %s', (_name, latency, experimentalLiveSyncEnabled, calls) => {
  // One mock stands in for both methods. They are told apart by their arguments, since only
  // liveSync gets the latency as a second one. In the NaN row the latency counts as unknown, so
  // neither is called.
  const send = vi.fn()
  const inputs = inputsWith({ experimentalLiveSyncEnabled })
  leadSync(createLiveEngine(latency).engine, { sync: send, liveSync: send }, inputs)
  expect(send.mock.calls).toMatchObject(calls)
})

test.each([
  [true, 22.75, 31.75],
  [false, 22.5, 32.25],
])(
  'with actual latency %s, a follower turns 22 s into %f s and compares %f s with its target',
  (liveSyncWithActualLatency, target, compared) => {
    // The engine reports 32.25 s. With actual latency on, the correction is 32.25 - 31.5 = 0.75,
    // so 22 becomes 22.75, and the compared figure is 32.25 - 0.5 = 31.75. With it off, the
    // correction is the negated -0.5, giving 22.5, and 32.25 is compared as it is. The wanted 20 s
    // gets the same correction, hence target - 2.
    const { engine, syncToLatency } = createLiveEngine(31.5)
    const player = toSteerablePlayer(engine, () => inputsWith({ liveSyncWithActualLatency }))
    expect(player.getComparedLatency?.()).toBe(compared)
    player.followLatency(22, 20)
    expect(syncToLatency.mock.calls).toEqual([[target, target - 2]])
  },
)

test('the offsets are captured against the international feed, in a file inside "syncs"', async () => {
  const player = (title: string, currentTime: number, startTs?: number) => ({
    streamData: { title, meetingKey: '../12', sessionKey: '34' },
    playbackData: { currentTime, startTimestamp: startTs && new Date(startTs) },
  })
  // With start times, wall clocks are compared: (9 + 100) - (7.5 + 90) = 11.5. The first player
  // has none, so plain positions are: 100 - 103 = -3.
  const players = [player('VAR', 103), player('INTERNATIONAL', 100, 9000), player('PIT', 90, 7500)]
  const utils = { copyToClipboard: vi.fn(), writeFile: vi.fn() }
  vi.stubGlobal('f1rv', { layouts: { getPlayerState: async () => players }, utils })
  onTestFinished(() => void vi.unstubAllGlobals())
  const emfAttributes = { MeetingCountryKey: '2', Global_Title: 'Test GP - Practice 2' }
  const details = { metadata: { year: 2026, emfAttributes } } as F1TVContentContainer

  await captureSyncOffsets(details, false)
  const text = utils.copyToClipboard.mock.lastCall?.[0]
  expect(JSON.parse(text)).toMatchObject([{ diff: -3 }, { diff: 0 }, { diff: 11.5 }])
  await captureSyncOffsets(details, true)
  // A single call shows that the first capture only went to the clipboard. The "../" of the
  // meeting key has become "---", which keeps the path inside the folder.
  expect(utils.writeFile.mock.calls).toEqual([['syncs/2026_---12_34_gb_fp2.json', text]])
})
