/*
 * Plays feeds in the app's open player and disturbs them with cut, stalled, slow or refused
 * requests, to see whether playback goes on or the page says why it can't. One weekend and one app
 * are shared. Most cases run side by side, each with a channel of its own, and the weekend's
 * faults are matched to that channel through the path. The cases about errors use faults that hit
 * every channel, so they run one after another and lift them when they finish. Functions given to
 * a page run there and reach the engine through the page's own globals.
 */
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, describe, type TestContext, test } from 'vitest'
import { PlayerType } from '../../shared/config/enumerations.ts'
import type { Fault } from '../../weekend/frame/faults.ts'
import { SESSION_START_SECONDS } from '../../weekend/video/airing.ts'
import { ENCRYPTED_CHANNEL_ID, MAIN_CHANNEL_ID } from '../../weekend/video/feeds.ts'
import { startWeekend, type Weekend } from '../../weekend/weekend.ts'
import type { App } from '../support/app.ts'
import { chooseFromContextMenu } from '../support/dialogs.ts'
import { loseNextSegment } from '../support/lostSegment.ts'
import { getSecondsAhead, readPicture } from '../support/picture.ts'
import type { PlainPlayerScope } from '../support/plainPlayer.ts'
import { clickControl } from '../support/playerControls.ts'
import { startSignedInApp } from '../support/signedInApp.ts'

// A global of the functions that run in a player's page.
declare const player: PlainPlayerScope['player']
declare const shaka: PlainPlayerScope['shaka']

/**
 * Picks one of the weekend's contents: the running session, the recorded race or a recorded
 * practice.
 */
type Session = 'live' | 'recorded' | 'practice'

/** This Chromium has no Widevine; the weekend's licence server speaks the clear-key protocol. */
const WITH_KEY_SYSTEM = { drm: { keySystemsMapping: { 'com.widevine.alpha': 'org.w3.clearkey' } } }

/**
 * Twice the forward buffer of 5 s that the app is configured with, so the player must run dry
 * before the network returns.
 */
const CUT_MS = 10_000
/**
 * How long after the network's return the first segment may take to be served.
 */
const RECOVERY_MS = 20_000

let weekend: Weekend
let app: App
let contentIds: Record<Session, number>

beforeAll(async () => {
  weekend = await startWeekend()
  const { running, recordedRace, sessions } = await weekend.control.getContent()
  // Used for the encrypted feed. Without such a session the ID becomes NaN, and only the tests
  // that open it fail.
  const practice = sessions.find(({ kind, state }) => kind === 'practice' && state === 'recorded')
  contentIds = {
    live: running.contentId,
    recorded: recordedRace.contentId,
    practice: practice?.contentId ?? Number.NaN,
  }
  app = await startSignedInApp({
    weekend,
    config: {
      // A switch of stream opens the page that this names.
      playerType: PlayerType.OPEN,
      forwardBufferDurationSeconds: 5,
      openPlayerConfigOverrides: WITH_KEY_SYSTEM,
    },
  })
})

afterAll(async () => {
  await app?.stop()
  await weekend?.stop()
})

/** Cases that run side by side each have a channel of their own, and so faults of their own. */
async function openFeed({ onTestFinished }: TestContext, session: Session, channelId: number) {
  const route = `/player-v2/${contentIds[session]}/${channelId}`
  await app.openWindow(route)
  const page = await app.waitForWindow(route)
  // The page closes when the test ends, also when it fails, so no player goes on loading beside
  // the other tests.
  onTestFinished(() => page.close())
  return page
}

/**
 * Takes all values in one call, so they belong to the same moment. The language comes from the
 * engine's active audio track and is undefined if there is none.
 */
function readVideo(page: Page) {
  return page.locator('video').evaluate((video: HTMLVideoElement) => {
    const { currentTime, videoHeight, muted, volume } = video
    const language = player.getAudioTracks().find(({ active }) => active)?.language
    return { currentTime, videoHeight, muted, volume, language }
  })
}

/** Waits until the video has played for a second beyond `position`, by default its present one. */
async function playsOn(page: Page, position?: number): Promise<void> {
  const from = position ?? (await readPicture(page)).currentTime
  // A second is added because `currentTime` takes on the target as soon as a seek starts. After a
  // seek to 600, only a time beyond 601 proves that the video plays.
  await page.waitForFunction(
    (time) => (document.querySelector('video')?.currentTime ?? 0) > time,
    from + 1,
  )
}

/**
 * Returns as soon as the position is set, without waiting for the seek to finish. Several tests
 * depend on that to act in the middle of one.
 */
async function seekTo(page: Page, currentTime: number): Promise<void> {
  await page.locator('video').evaluate((video, change) => void Object.assign(video, change), {
    currentTime,
  })
}

/**
 * Seconds between the present and the moment at which the picture on screen was broadcast. It
 * makes sense only for a live session.
 */
function readLatency(page: Page): Promise<number> {
  return page.evaluate(() => (Date.now() - Number(player.getPlayheadTimeAsDate())) / 1000)
}

/** Gives the time at which the network returns. */
async function cutConnections(channelId: number): Promise<number> {
  // Noted before the fault is requested, so the cut really ends slightly after this time and not
  // before it.
  const returnTs = Date.now() + CUT_MS
  // The slashes keep the match to this channel; the cases beside it stay connected.
  const path = `/${channelId}/`
  await weekend.control.addFault({ service: 'video', path, type: 'cut', forMs: CUT_MS })
  return returnTs
}

/**
 * When the player first got a segment again. Its picture is no measure of that: on a first run the
 * weekend has yet to encode the segments, which takes many seconds on a busy machine.
 */
async function findResumptionTs(channelId: number, returnTs: number): Promise<number> {
  const path = `/${channelId}/.*\\.m4s`
  const requests = await weekend.control.getRequests({ service: 'video', path })
  const first = requests.find(
    ({ receivedAtMs, status }) => status === 200 && receivedAtMs > returnTs,
  )
  // Infinity fails any check for an upper limit, so a player that never got a segment can't pass.
  return first?.receivedAtMs ?? Number.POSITIVE_INFINITY
}

async function stallsAndGoesOn(page: Page): Promise<void> {
  // The picture may stand before the engine counts itself as buffering.
  await page.waitForFunction(() => player.getBufferFullness() < 0.05)
  // First the buffer must have been all but empty, then fill again. Without the first wait, a
  // player that had not yet noticed the cut would pass at once.
  await page.waitForFunction(() => player.getBufferFullness() > 0.2)
  await playsOn(page)
}

/**
 * Waits for a dialog to appear, so it can be called right after the page opens.
 */
function readDialog(page: Page): Promise<string | null> {
  return page.getByRole('dialog').textContent()
}

// These cases overlap in time, so each uses the `expect` of its own test context, and no two may
// share a channel.
describe.concurrent('a feed in its window', () => {
  test('tells of a play request that gets no answer', async (context) => {
    // The streaming service is shared by all cases, so the fault is tied to the channel in the
    // request's query.
    await weekend.control.addFault({ service: 'streaming', path: 'channelId=1010', type: 'stall' })
    const page = await openFeed(context, 'live', 1010)
    context.expect(await readDialog(page)).toContain("didn't answer within 20 seconds")
  })

  test.for([
    ['live', 1001],
    ['recorded', 1002],
  ] as const)(
    'stalls while its connections are cut, and goes on by itself: %s',
    async ([session, channelId], context) => {
      const { expect } = context
      const page = await openFeed(context, session, channelId)
      await readPicture(page)
      // A live player has to have settled behind the live edge before the cut, or its start would
      // be mixed up with the recovery.
      if (session === 'live') await expect.poll(() => readLatency(page)).toBeGreaterThan(25)
      await playsOn(page)
      // Five prefetched segments on top of the buffer would carry the player over the cut.
      await page.evaluate(() => player.configure('streaming.segmentPrefetchLimit', 0))

      const returnTs = await cutConnections(channelId)
      await stallsAndGoesOn(page)
      // Shows that the player really stood still until the network was back, and did not live on
      // its buffer.
      expect(Date.now()).toBeGreaterThan(returnTs)
      expect(await findResumptionTs(channelId, returnTs)).toBeLessThan(returnTs + RECOVERY_MS)
      // A cut that ends by itself must not leave an error on the screen.
      expect(await page.getByRole('dialog').count()).toBe(0)
    },
  )

  test('goes on after a seek in the middle of a change of quality', async (context) => {
    const page = await openFeed(context, 'recorded', 1004)
    await playsOn(page)
    const header = { service: 'video', path: '/1004/.*360p/init' } as const
    // Only the first request for the small picture's header hangs; a repeated one is answered. The
    // player must therefore give up the hanging request after the seek and ask again.
    await weekend.control.addFault({ ...header, type: 'stall', times: 1 })
    await page.evaluate(() => {
      // With adaptation on, the engine could choose another quality by itself and undo the switch.
      player.configure('abr.enabled', false)
      const smallest = player.getVideoTracks().find(({ height }) => height === 360)
      // The second argument clears the buffer, so the new quality is needed at once.
      if (smallest) player.selectVideoTrack(smallest, true)
    })
    // The seek must fall while the header is outstanding, so it waits until the request has
    // reached the server.
    await context.expect.poll(() => weekend.control.getRequests(header)).not.toEqual([])
    await seekTo(page, 600)
    await playsOn(page, 600)
  })

  test('goes on when its quality changes while a seek still clears its buffer', async (context) => {
    const page = await openFeed(context, 'recorded', 1011)
    await playsOn(page)
    await page.evaluate(() => {
      // Delays each removal from the buffer by 500 ms, while the quality changes 100 ms after the
      // seek starts. The change thus comes while the buffer is still being cleared, which is
      // otherwise over too quickly to hit.
      const { remove } = SourceBuffer.prototype
      SourceBuffer.prototype.remove = function (...range) {
        setTimeout(() => remove.apply(this, range), 500)
      }
      player.configure('abr.enabled', false)
      const other = player.getVideoTracks().find(({ active }) => !active)
      const change = () => setTimeout(() => other && player.selectVideoTrack(other), 100)
      document.querySelector('video')?.addEventListener('seeking', change, { once: true })
    })
    await seekTo(page, 600)
    await playsOn(page, 600)
  })

  test('goes on after a seek while the playlist of its new quality is on its way', async (context) => {
    const page = await openFeed(context, 'live', 1013)
    await playsOn(page)
    // Picks a height that isn't playing and hands it back, because the faults are set from outside
    // the page and need it in their paths.
    const height = await page.evaluate(() => {
      player.configure({ abr: { enabled: false }, streaming: { segmentPrefetchLimit: 0 } })
      return player.getVideoTracks().find(({ active }) => !active)?.height
    })
    const playlist = { service: 'video', path: `/1013/.*/${height}p/playlist` } as const
    const header = { service: 'video', path: `/1013/.*/${height}p/init` } as const
    // The playlist doesn't arrive at all for now, and the header arrives 2 s late. This holds the
    // switch half-way for as long as the test needs.
    await weekend.control.addFault({ ...playlist, type: 'stall' })
    await weekend.control.addFault({ ...header, type: 'slow', delayMs: 2000 })
    await page.evaluate((wanted) => {
      const other = player.getVideoTracks().find((track) => track.height === wanted)
      if (other) player.selectVideoTrack(other)
    }, height)
    await context.expect.poll(() => weekend.control.getRequests(playlist)).not.toEqual([])
    // 100 s back is far outside the buffer of a few seconds, so the seek needs segments that the
    // player doesn't have.
    const position = (await readVideo(page)).currentTime - 100
    await seekTo(page, position)
    // Lifted only after the seek, which makes sure that the seek came while the playlist was still
    // missing.
    await weekend.control.clearFaults('video', playlist.path)
    await playsOn(page, position)
  })

  test('gets the sound of a new language whose playlist could not be fetched at first', async (context) => {
    const page = await openFeed(context, 'live', 1008)
    await playsOn(page)
    const playlist = { service: 'video', path: '/1008/.*/fx/playlist' } as const
    await weekend.control.addFault({ ...playlist, type: 'refuse', status: 503, times: 1 })
    await page.evaluate(() => {
      // With a single attempt, the engine's own retry can't hide the refusal. The failure reaches
      // the code that asked for the playlist, which must then ask again.
      player.configure('manifest.retryParameters.maxAttempts', 1)
      const other = player.getAudioTracks().find(({ language }) => language === 'fx')
      if (other) player.selectAudioTrack(other)
    })
    // The refused request is in the log with its 503, so only an entry with 200 shows that the
    // playlist was fetched later.
    await context.expect
      .poll(() => weekend.control.getRequests(playlist))
      .toContainEqual(context.expect.objectContaining({ status: 200 }))
    await playsOn(page)
  })

  test('keeps its live window when quality and language change during a playlist update', async (context) => {
    const { expect } = context
    const page = await openFeed(context, 'live', 1007)
    await readPicture(page)
    await expect.poll(() => readLatency(page)).toBeGreaterThan(25)
    // The handle keeps the array inside the page, where listeners go on adding to it. Each
    // `jsonValue()` below copies its present state.
    const updates = await page.evaluateHandle(() => {
      const windows: number[] = []
      const network = player.getNetworkingEngine()
      const { MANIFEST } = shaka.net.NetworkingEngine.RequestType
      const pause = (ms: number) => new Promise<void>((resolve) => setTimeout(resolve, ms))
      let held = 0
      // The update's two playlists arrive after the change, and the new streams' playlists later still.
      network?.registerRequestFilter(async (type) => {
        // Holds four requests and lets the rest pass. The first two wait 2 s, and the change comes
        // 500 ms after the first, so it falls in the middle of the update. The third and fourth
        // wait 4 s.
        if (type !== MANIFEST || held >= 4) return
        held += 1
        if (held > 2) return pause(4000)
        if (held === 1) setTimeout(change, 500)
        return pause(2000)
      })
      function change(): void {
        const variants = player.getVariantTracks()
        const playing = variants.find(({ active }) => active)
        // Differs in both height and language, so that picture and sound each need a new playlist.
        const other = variants.find(
          ({ height, language }) => height !== playing?.height && language !== playing?.language,
        )
        player.configure('abr.enabled', false)
        if (other) player.selectVariantTrack(other, true)
        // Registered during the change, so the list holds only windows measured after it.
        player.addEventListener('manifestupdated', () =>
          windows.push(player.seekRange().end - player.seekRange().start),
        )
      }
      return windows
    })
    await expect.poll(async () => (await updates.jsonValue()).length).toBeGreaterThan(1)
    // The smallest window counts: even one update that shrank it for a moment would fail here.
    expect(Math.min(...(await updates.jsonValue()))).toBeGreaterThan(100)
    expect(await readLatency(page)).toBeGreaterThan(25)
  })

  test('keeps its live window while playlists arrive late', async (context) => {
    const { expect } = context
    const page = await openFeed(context, 'live', 1009)
    await readPicture(page)
    const windows = await page.evaluateHandle(() => {
      const { MANIFEST } = shaka.net.NetworkingEngine.RequestType
      const readWindow = () => player.seekRange().end - player.seekRange().start
      // The engine waits for the promise of a response filter, so every playlist reaches it 7 s
      // late.
      player.getNetworkingEngine()?.registerResponseFilter(async (type) => {
        if (type === MANIFEST) await new Promise((resolve) => setTimeout(resolve, 7000))
      })
      // The first entry is the window before any late playlist, and serves as the measure for the
      // rest.
      const seconds = [readWindow()]
      player.addEventListener('manifestupdated', () => seconds.push(readWindow()))
      return seconds
    })
    await expect.poll(async () => (await windows.jsonValue()).length).toBeGreaterThan(3)
    const [first = Number.NaN, ...later] = await windows.jsonValue()
    // At least three later updates are compared, with a second of leeway: from 300 s at first,
    // none may drop to 299 s or below.
    expect(Math.min(...later)).toBeGreaterThan(first - 1)
  })

  // The last value is a pattern for the part of a segment's path that tells picture from sound.
  test.for([
    ['picture', 1014, '\\d+p'],
    ['sound', 1012, 'teamradio'],
  ] as const)(
    'goes on behind a segment that the server of a live session has lost: %s',
    async ([, channelId, track], context) => {
      const page = await openFeed(context, 'live', channelId)
      await readPicture(page)
      await context.expect.poll(() => readLatency(page)).toBeGreaterThan(25)
      await loseNextSegment(weekend, channelId, track)
      // The newest segment was at the live edge, 30 s from here.
      await playsOn(page, (await readVideo(page)).currentTime + 35)
    },
  )

  test('takes a smaller picture when frames are dropped, never a larger one', async (context) => {
    const page = await openFeed(context, 'recorded', 1006)
    await playsOn(page)
    const heights = await page.locator('video').evaluateHandle((video: HTMLVideoElement) => {
      const readHeight = () => player.getVideoTracks().find(({ active }) => active)?.height
      // Starts with the height in use, so the check at the end covers that one as well.
      const chosen = [readHeight()]
      // On a busy machine, the bandwidth may lead to the smaller picture first.
      for (const type of ['variantchanged', 'adaptation']) {
        player.addEventListener(type, () => chosen.push(readHeight()))
      }
      // Reports every frame as dropped: both counts are the same number, and it grows with the
      // page's clock.
      video.getVideoPlaybackQuality = () => {
        const frames = Math.round(performance.now())
        return { totalVideoFrames: frames, droppedVideoFrames: frames } as VideoPlaybackQuality
      }
      return chosen
    })
    await context.expect.poll(() => heights.jsonValue()).toContain(360)
    // The engine looks every two seconds, and finds that the smallest drops frames too.
    await playsOn(page, (await readVideo(page)).currentTime + 2)
    // Read after more than two further seconds of playback, so the engine has looked at least once
    // more. Dropped frames at the smallest size must not send it back up.
    context.expect(await heights.jsonValue()).not.toContain(720)
  })

  test('stays 30 s behind a live session until the user seeks, and returns to live', async (context) => {
    const { expect } = context
    const page = await openFeed(context, 'live', 1003)
    await playsOn(page)
    // The distance counts in both directions: a latency of 28.5 s gives 1.5 and passes, one of 34
    // s gives 4 and does not.
    const distanceFromTarget = async () => Math.abs((await readLatency(page)) - 30)
    await expect.poll(distanceFromTarget).toBeLessThan(3)
    expect(await readVideo(page)).toMatchObject({ language: 'teamradio' })

    await playsOn(page)
    await page.mouse.move(290, 200)
    // The controls must be on screen first; otherwise the missing "Return to live" below would
    // prove nothing.
    await page.getByLabel('Scale video to fill frame').waitFor()
    expect(await page.getByText('Return to live').count()).toBe(0)
    // A click on the slider seeks far back. The latency must then stay above 100 s, so the player
    // no longer pulls itself towards its target.
    await clickControl(page.getByRole('slider', { name: 'Seek' }))
    await playsOn(page)
    expect(await readLatency(page)).toBeGreaterThan(100)
    await clickControl(page.getByText('Return to live'))
    await expect.poll(distanceFromTarget).toBeLessThan(3)
  })
})

// This one runs alone: beside other new windows, its seek could come after the cut has ended.
test('goes on where it was sought while its connections were cut', async (context) => {
  const page = await openFeed(context, 'recorded', 1005)
  await playsOn(page)
  const returnTs = await cutConnections(1005)
  // Nothing is buffered at 600 s and the network is down, so the player can't show this position
  // until the cut ends.
  await seekTo(page, 600)
  await stallsAndGoesOn(page)
  context.expect(await findResumptionTs(1005, returnTs)).toBeLessThan(returnTs + RECOVERY_MS)
  context.expect((await readVideo(page)).currentTime).toBeGreaterThan(600)
})

test('plays a recording from where it was sought, in the quality and language chosen', async (context) => {
  const { expect } = context
  const page = await openFeed(context, 'recorded', MAIN_CHANNEL_ID)
  await playsOn(page)
  expect(await page.title()).toBe('International — Ravelton')
  expect(await readVideo(page)).toMatchObject({ muted: true, volume: 1, language: 'en' })

  // An hour and 15 s into the session. The recording starts earlier than the session, so the
  // offset has to be added here and taken off again below.
  const position = SESSION_START_SECONDS + 3615
  await seekTo(page, position)
  await playsOn(page, position)
  const { seconds, currentTime } = await readPicture(page)
  expect(currentTime).toBeLessThan(position + 20)
  // Compares the time shown in the picture with the player's position. At 3620 s into the session
  // the picture must show that second, give or take less than one.
  expect(Math.abs(getSecondsAhead(seconds, currentTime - SESSION_START_SECONDS))).toBeLessThan(1)

  await page.mouse.click(100, 100, { button: 'right' })
  await chooseFromContextMenu(page, 'Set Audio Track', 'Deutsch')
  await page.mouse.click(100, 100, { button: 'right' })
  await chooseFromContextMenu(page, 'Set Video Quality')
  await page.getByLabel(/^HD 720p/).click()
  await page.keyboard.press('m')
  const chosen = { videoHeight: 720, language: 'de', muted: false }
  await expect.poll(() => readVideo(page)).toMatchObject(chosen)

  // The choices come along to another feed, as far as it has them.
  await page.mouse.click(100, 100, { button: 'right' })
  await chooseFromContextMenu(page, 'Switch Stream', 'Pit Lane')
  await page.waitForURL(/1022$/)
  await playsOn(page)
  // The new feed has no German sound, so the language falls back to English, while the height and
  // the sound being on are kept.
  await expect.poll(() => readVideo(page)).toMatchObject({ ...chosen, language: 'en' })
})

// Not concurrent: these faults match any channel, and the blocks and settings apply to the whole
// app.
describe("what can't play says why", () => {
  const PLAY = { service: 'streaming', path: 'CONTENT/PLAY' } as const
  const MANIFEST = { service: 'video', path: 'manifest' } as const
  const SEGMENT = { service: 'video', path: '\\.m4s' } as const
  const LICENCE = { service: 'licence' } as const
  // Gives back a function instead of setting the fault. The table below is built while tests are
  // collected, when the weekend hasn't started yet.
  const refuse = (request: Omit<Fault, 'type'>, status: number) => () =>
    weekend.control.addFault({ ...request, type: 'refuse', status })
  const block = (reason: 'vpn' | 'embargo' | 'package' | 'region') => () =>
    weekend.control.blockPlayback(reason)
  const TOO_MANY = 'Too many open streams'

  // Takes back whatever a case has prepared: faults, the block on playback and both settings. It
  // serves as the clean-up after each case, and before a retry as the end of the trouble.
  async function lift(): Promise<void> {
    await weekend.control.clearFaults()
    await weekend.control.blockPlayback(undefined)
    await app.updateConfig({
      openPlayerConfigOverrides: WITH_KEY_SYSTEM,
      f1tvHLSStreamTypes: undefined,
    })
  }

  // The optional last value marks the cases whose dialog offers "Try again". For these, the test
  // goes on until the feed plays.
  test.for<[name: string, prepare: () => unknown, text: string, canRetry?: boolean]>([
    ['451 on the play request', block('vpn'), "VPN detection on F1 TV's end", true],
    ['500 on the play request', refuse(PLAY, 500), 'F1TVApiError: Failed to get playbackUrl'],
    ['an embargo', block('embargo'), 'You may have to wait until after midnight'],
    ['a missing package', block('package'), "current season's replays cannot be viewed."],
    ['another region', block('region'), "this content isn't available"],
    [
      'an unknown format',
      () => app.updateConfig({ f1tvHLSStreamTypes: [] }),
      'Unsupported stream',
      true,
    ],
    ['402 on the manifest', refuse(MANIFEST, 402), TOO_MANY],
    ['429 on the manifest', refuse(MANIFEST, 429), TOO_MANY],
    ['406 on a segment', refuse(SEGMENT, 406), TOO_MANY],
    ['453 on a segment', refuse(SEGMENT, 453), TOO_MANY],
    ['403 on the manifest', refuse(MANIFEST, 403), 'Error code 1001 (category 1)', true],
    ['403 from the licence server', refuse(LICENCE, 403), '(error code: 403)'],
    ['500 from the licence server', refuse(LICENCE, 500), '(error code: 6007)'],
    [
      'no key system',
      () => app.updateConfig({ openPlayerConfigOverrides: {} }),
      '(error code: 6001)',
    ],
  ])('%s', async ([, prepare, text, canRetry], context) => {
    const { expect, onTestFinished } = context
    // Registered before anything is prepared, so a case that fails half-way doesn't spoil the
    // next.
    onTestFinished(lift)
    // Only requests made by this case may count in the check for repeats.
    await weekend.control.clearRequests()
    await prepare()
    const page = await openFeed(context, 'practice', ENCRYPTED_CHANNEL_ID)
    expect(await readDialog(page)).toContain(text)

    if (text === TOO_MANY) {
      // The engine would ask again within 1.5 s.
      await page.waitForTimeout(1600)
      const requests = await weekend.control.getRequests({ service: 'video' })
      const refused = requests.filter(({ status = 0 }) => status >= 400).map(({ url }) => url)
      // No address may have been refused twice: two different ones equal their set, but the same
      // one twice does not. Several refusals are fine, as the player loads more than one file.
      expect(refused).toEqual([...new Set(refused)])
      expect(await readDialog(page)).toContain(text)
    }
    if (canRetry) {
      // The cause is removed first, and the page isn't reloaded: its own button must be enough to
      // start playback.
      await lift()
      await page.getByRole('button', { name: 'Try again' }).click()
      await page.getByRole('dialog').waitFor({ state: 'detached' })
      await playsOn(page, 0)
    }
  })
})

test('the encrypted feed plays with a licence, asked for with its three tokens', async (context) => {
  const { expect } = context
  // Earlier cases asked for licences as well, so their requests must be gone.
  await weekend.control.clearRequests()
  const page = await openFeed(context, 'practice', ENCRYPTED_CHANNEL_ID)
  await playsOn(page)

  const requests = await weekend.control.getRequests({ service: 'licence' })
  // If no such request was made, the headers are undefined and the comparison below fails with a
  // readable difference, in place of a TypeError.
  const { headers } = requests.find(({ method }) => method === 'POST') ?? {}
  const tokens = [headers?.ascendontoken, headers?.entitlementtoken, headers?.customdata]
  // Checks that all three headers were sent as text, whatever they contain.
  expect(tokens).toEqual(Array(3).fill(expect.any(String)))
})
