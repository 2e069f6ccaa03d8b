/*
 * Plays the weekend's streams in a plain page with the player package, without the application,
 * and checks picture, audio languages, subtitles and encryption. `open` gets a stream and returns
 * a page that shows its first frame; `playAcross` then plays over a joint of the loop, and
 * `expectClock` compares the session time in the picture with the one computed from the position.
 * The tests run once for DASH and once for HLS, in one browser but each on a page of its own.
 */
import { type Browser, chromium, type Page } from 'playwright-core'
import { afterAll, beforeAll, describe, expect, onTestFinished, test } from 'vitest'
import { findChromium } from '../../shell/browser/installation.ts'
import { SESSION_START_SECONDS } from '../../weekend/video/airing.ts'
import { ENCRYPTED_CHANNEL_ID, MAIN_CHANNEL_ID } from '../../weekend/video/feeds.ts'
import { LIVE_TIMING_OFFSET_SECONDS } from '../../weekend/video/offsets.ts'
import type { StreamOrder } from '../../weekend/video/video.ts'
import { startWeekend, type Weekend } from '../../weekend/weekend.ts'
import { getSecondsAhead, getTrueOffset, readPicture } from '../support/picture.ts'
import { openPlainPlayer, type PlainPlayerScope } from '../support/plainPlayer.ts'

// The globals of the functions that run in a page.
declare const player: PlainPlayerScope['player']
declare const video: PlainPlayerScope['video']

const ON_BOARD_CHANNEL_ID = 1001
const TOLERANCE_SECONDS = 0.15
const LICENCE_REQUEST_FAILED = 6007

let weekend: Weekend
let browser: Browser

beforeAll(async () => {
  weekend = await startWeekend()
  browser = await chromium.launch({ executablePath: findChromium()?.executable })
})

afterAll(async () => {
  await browser?.close()
  await weekend?.stop()
})

/** Resolves at the first frame: before it, the position isn't set and a change of size can hang HLS. */
async function open(order: StreamOrder, startTime?: number): Promise<Page> {
  const stream = await weekend.control.getStream(order)
  const page = await openPlainPlayer(browser, weekend, stream, {
    startTime,
    config: {
      abr: { restrictToElementSize: true },
      // The package keeps waiting for a prefetched header that a seek has aborted.
      streaming: { bufferingGoal: 4, segmentPrefetchLimit: 0 },
    },
    licenceHeaders: {
      ascendontoken: await weekend.control.issueToken(),
      entitlementtoken: await weekend.control.issueToken({ kind: 'entitlement' }),
      customdata: stream.drmToken ?? '',
    },
  })
  // Registered before the wait for the picture, so a page that never shows one is closed too.
  onTestFinished(() => page.close())
  await readPicture(page)
  return page
}

/** Plays from a second before `joint`, a position where the loop begins again, to behind it. */
async function playAcross(page: Page, joint: number): Promise<void> {
  await page.evaluate(
    (position) => Object.assign(video, { currentTime: position }).play(),
    joint - 1,
  )
  await page.waitForFunction((position) => video.currentTime > position, joint + 0.5)
  const { buffered } = await page.evaluate(() => ({ buffered: player.getBufferedInfo().total }))
  // One range must span the joint: with the joint at 100, 98 to 103 counts, while 98 to 100 and
  // 100.1 to 103 both fail the filter and leave none.
  expect(buffered.filter(({ start, end }) => start < joint - 0.5 && end > joint)).toHaveLength(1)
}

/** Holds the video; its picture must show the session time that `getSeconds` gives for its position. */
async function expectClock(page: Page, getSeconds: (position: number) => number): Promise<void> {
  await page.evaluate(() => {
    video.pause()
    // A busy machine can leave the picture behind the position; a seek brings them together.
    video.currentTime += 0.001
  })
  await expect
    .poll(async () => {
      const { seconds, currentTime } = await readPicture(page)
      return Math.abs(getSecondsAhead(seconds, getSeconds(currentTime)))
    })
    .toBeLessThan(TOLERANCE_SECONDS)
}

describe.each(['dash', 'hls'] as const)('the player package, with %s', (format) => {
  test("shows the session's clock less the latency in a live feed, across a joint", async () => {
    const page = await open({ format, isLive: true, channelId: ON_BOARD_CHANNEL_ID })
    // Read in a single call, so that both values belong to the same moment.
    const { position, playheadTs } = await page.evaluate(() => ({
      position: video.currentTime,
      playheadTs: Number(player.getPlayheadTimeAsDate()),
    }))
    const { wallTs, sessionMs } = await weekend.control.getSessionClock()
    // A delay before the session clock was read cancels out: 0.2 s more adds as much to `wallTs`
    // as to `sessionMs`, and the difference below stays the same.
    const latencySeconds = (wallTs - playheadTs) / 1000
    const sessionSeconds =
      sessionMs / 1000 -
      latencySeconds -
      LIVE_TIMING_OFFSET_SECONDS +
      getTrueOffset(ON_BOARD_CHANNEL_ID, 1)
    expect(latencySeconds).toBeGreaterThan(0)
    expect(latencySeconds).toBeLessThan(60)

    // Goes back to a whole session minute, then one minute more: at position 500 and session time
    // 275, 275 % 60 is 35 and the joint is 500 - 35 - 60 = 405, which is session time 180.
    await playAcross(page, position - (sessionSeconds % 60) - 60)
    await expectClock(page, (now) => sessionSeconds + now - position)
    expect(await page.evaluate(getLanguages)).toEqual(['fx', 'teamradio'])
  })

  test('plays a recording from where it is sought, in the chosen size, language and subtitles', async () => {
    const joint = SESSION_START_SECONDS + 3600
    const page = await open({ format, isLive: false, channelId: MAIN_CHANNEL_ID }, joint - 1)
    expect(await page.evaluate(getLanguages)).toEqual(['en', 'de', 'fr', 'es', 'nl', 'pt', 'fx'])
    await page.evaluate(() => {
      // With the automatic choice left on, the player could replace the variant picked here.
      player.configure({ abr: { enabled: false } })
      const variants = player.getVariantTracks()
      const german = variants.find(({ language, height }) => language === 'de' && height === 540)
      // `true` empties the buffer, so the new size shows without first playing out the old one.
      if (german) player.selectVariantTrack(german, true)
      player.selectTextTrack(player.getTextTracks()[0])
    })
    await page.waitForFunction(() => video.videoHeight === 540)

    await playAcross(page, joint)
    await expectClock(page, (position) => position - SESSION_START_SECONDS)
    // `void` keeps the video element, which `Object.assign` returns, out of the result. Half a
    // second behind the joint is 3600.5 s into the session, and so within the subtitle for
    // 01:00:00.
    await page.evaluate(
      (position) => void Object.assign(video, { currentTime: position }),
      joint + 0.5,
    )
    await expect.poll(() => page.evaluate(getSubtitles)).toEqual(['Session time 01:00:00'])
    const german = await weekend.control.getRequests({ service: 'video', path: '/deu/\\d' })
    expect(german.map(({ status }) => status)).toContain(200)
    // The other format's run must find only its own German requests.
    await weekend.control.clearRequests()
  })

  test('plays the encrypted feed with a licence, and not without', async () => {
    const order = { format, isLive: false, channelId: ENCRYPTED_CHANNEL_ID }
    const joint = SESSION_START_SECONDS + 60
    const page = await open(order, joint - 1)
    await playAcross(page, joint)
    await expectClock(
      page,
      (position) => position - SESSION_START_SECONDS + getTrueOffset(ENCRYPTED_CHANNEL_ID, 1),
    )

    // Added only now, because the first playback needs its licence.
    await weekend.control.addFault({ service: 'licence', type: 'refuse', status: 500 })
    onTestFinished(() => weekend.control.clearFaults())
    // The failure can come as an event or as a rejected `load`; the first to arrive settles the
    // promise and the other is ignored.
    const failure = await page.evaluate(
      () =>
        new Promise((resolve) => {
          player.addEventListener('error', (event) => resolve((event as CustomEvent).detail.code))
          player.load(player.getAssetUri()).catch(({ code }) => resolve(code))
        }),
    )
    expect(failure).toBe(LICENCE_REQUEST_FAILED)
  })
})

function getLanguages(): string[] {
  return player.getAudioTracks().map(({ language }) => language)
}

function getSubtitles(): string[] {
  // `activeCues` is null for a disabled track, which then adds nothing.
  const cues = Array.from(video.textTracks).flatMap((track) => Array.from(track.activeCues ?? []))
  return cues.map((cue) => (cue as VTTCue).text)
}
