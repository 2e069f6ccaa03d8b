import { describe, expect, onTestFinished, test, vi } from 'vitest'
import { defaultConfig } from '../../../shared/config/defaultConfig.ts'
import { describeForReport } from '../dialogs/describeForReport.ts'
import { describePlayerError, isRetryableStreamingError } from './engineErrors.ts'
import { getEngineSettings } from './engineSettings.ts'
import { shaka } from './shaka.ts'
import { recoverStreaming } from './streamingRecovery.ts'
import { findNearestVariant } from './tracks.ts'

const { Category, Code, Severity } = shaka.util.Error
const { RequestType } = shaka.net.NetworkingEngine

const failure = (code: number, ...data: unknown[]) =>
  new shaka.util.Error(Severity.CRITICAL, Category.NETWORK, code, ...data)

function refusal(status?: number, type = RequestType.SEGMENT) {
  const headers = { 'x-token': 'secret' }
  return failure(Code.BAD_HTTP_STATUS, 'https://cdn.test/secret/1', status, 'No', headers, type)
}

test.each([
  ['a broken connection', failure(Code.HTTP_ERROR), true, true],
  ['a timeout', failure(Code.TIMEOUT), true, true],
  ['a broken segment', failure(Code.MEDIA_SOURCE_OPERATION_FAILED), false, false],
  ['a refused licence', failure(Code.LICENSE_REQUEST_FAILED, refusal(500)), false, false],
  ['no status', refusal(), true, false],
  ['404', refusal(404), true, false],
  ['408', refusal(408), true, true],
  ['503', refusal(503), true, true],
  ['401', refusal(401), false, false],
  ['453', refusal(453), false, false],
])('after %s, streaming is retried or not', (_name, error, whenLive, whenRecorded) => {
  expect([true, false].map((isLive) => isRetryableStreamingError(error, isLive))).toEqual([
    whenLive,
    whenRecorded,
  ])
})

test('neither log nor report gets the address or the headers of a refused request', () => {
  const error = failure(Code.LICENSE_REQUEST_FAILED, refusal(500, RequestType.LICENSE))
  expect(describePlayerError(error)).toContain('HTTP status 500 for LICENSE request to cdn.test')
  expect(JSON.stringify([describePlayerError(error), describeForReport(error)])).not.toContain(
    'secret',
  )
})

test('a report names only the origin of an address that could not be reached', () => {
  const cause = new TypeError("Can't load https://me:secret@cdn.test/secret?a=secret now")
  cause.stack = `${cause}\n    at load (https://app.test/assets/player.js:12:34)`
  const error = failure(Code.HTTP_ERROR, "https://cdn.test/it's a secret.mpd", cause, 0)
  const message = "Can't load https://cdn.test/[redacted] now"
  const stack = `TypeError: ${message}\n    at load (https://app.test/assets/player.js:12:34)`
  expect(describeForReport(error)).toMatchObject({
    data: ['https://cdn.test/[redacted]', { message, stack }, 0],
  })
})

test('retries wait longer and longer, and start over when a segment has arrived', async () => {
  const player = new shaka.Player()
  const retry = vi.spyOn(player, 'retryStreaming')
  recoverStreaming(player)
  const fail = player.getConfiguration().streaming.failureCallback

  for (let count = 0; count < 7; count++) fail(refusal(503))
  fail(refusal(403))
  player.dispatchEvent(new shaka.util.FakeEvent('segmentappended'))
  fail(refusal(503))
  expect(retry.mock.calls.flat()).toEqual([1, 2, 4, 8, 16, 30, 30, 1])
  await player.destroy()
})

/** A live picture at `position`, whose buffer ends at 250.2 and whose newest segment ends at 280. */
function showLivePicture(position: number, playTime: number, isPaused: boolean) {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const player = new shaka.Player()
  onTestFinished(() => player.destroy())
  const video = Object.assign(document.createElement('video'), { currentTime: position })
  vi.spyOn(video, 'readyState', 'get').mockReturnValue(2)
  vi.spyOn(video, 'paused', 'get').mockReturnValue(isPaused)
  vi.spyOn(player, 'getMediaElement').mockReturnValue(video)
  vi.spyOn(player, 'isDynamic').mockReturnValue(true)
  vi.spyOn(player, 'seekRange').mockReturnValue({ start: 0, end: 280 })
  const total = [{ start: 200, end: 250.2 }]
  vi.spyOn(player, 'getBufferedInfo').mockReturnValue({ total, audio: [], video: [], text: [] })
  const stats = { ...player.getStats(), maxSegmentDuration: 2, playTime }
  vi.spyOn(player, 'getStats').mockReturnValue(stats)
  recoverStreaming(player)

  function missSegment(contentType = 'video'): void {
    const data = new Map<string, object>([
      ['error', refusal(404)],
      ['request', { contentType }],
    ])
    player.dispatchEvent(new shaka.util.FakeEvent('downloadfailed', data))
  }
  return { player, video, missSegment }
}

test.each<
  [name: string, from: number, to: number, playTime?: number, change?: string, type?: string]
>([
  ['goes on behind it, though there are other qualities to try', 250.1, 252.4],
  ['starts behind it', 250.1, 252.4, 0, 'pause'],
  ['stays while it has something to play', 245, 245],
  ['stays while it is paused', 250.1, 250.1, 50, 'pause'],
  ['stays where the user has moved it meanwhile', 250.1, 250.1, 50, 'seeking'],
  ['stays if only the subtitles lack it', 250.1, 250.1, 50, undefined, 'text'],
])('a live picture before a segment that its server has lost %s', (...row) => {
  const [, from, to, playTime = 50, change, contentType] = row
  const { player, video, missSegment } = showLivePicture(from, playTime, change === 'pause')
  const onJump = vi.fn()
  player.addEventListener('gapjumped', onJump)

  // Picture and sound lack it, and both are asked for again and again.
  for (let count = 0; count < 4; count++) missSegment(contentType)
  if (change) video.dispatchEvent(new Event(change))
  vi.advanceTimersByTime(5000)
  expect(video.currentTime).toBeCloseTo(to)
  // Otherwise, the latency tracker would take it for the user's seek.
  expect(onJump).toHaveBeenCalledTimes(from === to ? 0 : 1)
})

test('the steps over lost segments double up to the live edge, until something plays', () => {
  const { video, missSegment } = showLivePicture(250.1, 50, false)
  const positions = Array.from({ length: 7 }, (_, step) => {
    // Once it has played for a moment, the next gap is a new one.
    if (step === 3) video.currentTime += 0.5
    missSegment()
    vi.advanceTimersByTime(3000)
    return Number(video.currentTime.toFixed(1))
  })
  expect(positions).toEqual([252.4, 256.6, 264.8, 267.5, 271.7, 278, 278])
})

test('a request for a segment waits for less than 8 s between two attempts', async () => {
  vi.useFakeTimers()
  // The waits are varied at random, and these are the longest.
  const random = vi.spyOn(Math, 'random').mockReturnValue(1)
  onTestFinished(() => {
    vi.useRealTimers()
    random.mockRestore()
  })
  const attempts: number[] = []
  shaka.net.NetworkingEngine.registerScheme('outage', () => {
    attempts.push(Date.now())
    const { RECOVERABLE } = Severity
    const error = new shaka.util.Error(RECOVERABLE, Category.NETWORK, Code.HTTP_ERROR)
    return shaka.util.AbortableOperation.failed(error)
  })
  const player = new shaka.Player()
  player.configure(getEngineSettings(defaultConfig))
  const { retryParameters } = player.getConfiguration().streaming
  const request = shaka.net.NetworkingEngine.makeRequest(['outage://segment'], retryParameters)
  const answer = player.getNetworkingEngine()?.request(RequestType.SEGMENT, request).promise
  await Promise.all([expect(answer).rejects.toBeDefined(), vi.runAllTimersAsync()])

  const waits = attempts.slice(1).map((ts, index) => ts - (attempts[index] ?? 0))
  expect(waits).toHaveLength(9)
  expect(Math.max(...waits)).toBeLessThan(8000)
  await player.destroy()
})

describe('the first quality', () => {
  const variants = ['en', 'de'].flatMap((language) =>
    [null, 540, 720, 1080].map((height) => ({
      language,
      height,
      width: height && (height * 16) / 9,
      bandwidth: (height ?? 100) * 5000,
    })),
  )

  test.each([
    ['de', { videoQualityResolution: [1280, 720] as const }, { language: 'de', height: 720 }],
    ['de', { videoQualityResolution: [640, 360] as const }, { language: 'de', height: 540 }],
    ['fr', { videoQualityBitrate: 5_000_000 }, { language: 'en', height: 1080 }],
  ])('in "%s" is the nearest to %j', (language, wanted, expected) => {
    expect(findNearestVariant(variants, language, wanted)).toMatchObject(expected)
  })
})
