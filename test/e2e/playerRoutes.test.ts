// What both player pages must do alike, and what the default one does beyond that.

import type { Page } from 'playwright-core'
import { afterAll, beforeAll, describe, type TestContext, test } from 'vitest'
import type { SdkPlayer } from '../../renderer/players/classic/engine/SdkPlayer.ts'
import { ENCRYPTED_CHANNEL_ID } from '../../weekend/video/feeds.ts'
import { startWeekend, type Weekend } from '../../weekend/weekend.ts'
import type { App } from '../support/app.ts'
import { chooseFromContextMenu } from '../support/dialogs.ts'
import { loseNewestPictures, loseNextSegment } from '../support/lostSegment.ts'
import { readPicture } from '../support/picture.ts'
import type { PlainPlayerScope } from '../support/plainPlayer.ts'
import { clickControl } from '../support/playerControls.ts'
import { startSignedInApp } from '../support/signedInApp.ts'
import { CHANNELS, measureDistance, seekVideo } from '../support/syncedWindows.ts'

// A global of the functions that run in the default player's page.
declare const player: SdkPlayer

type Session = 'live' | 'recorded' | 'practice'

const TARGET_LATENCY = 20
/**
 * Clear Key, which browsers bring along themselves, answers for Widevine through the mapping
 * below, so the encrypted feed needs no Widevine module on the machine.
 */
const OVERRIDES = {
  // Five players run at once, and the smallest picture costs the least to decode.
  abr: { restrictions: { maxHeight: 360 } },
  drm: { keySystemsMapping: { 'com.widevine.alpha': 'org.w3.clearkey' } },
  // Prefetched segments would carry a player over a short cut.
  streaming: { segmentPrefetchLimit: 0 },
}

let weekend: Weekend
let app: App
/**
 * Filled once in `beforeAll`. `practice` stays undefined when the weekend has no recorded practice
 * session, and a route made from it would then contain the word "undefined".
 */
let contentIds: Record<Session, number | undefined>

// One weekend and one app serve all tests here, also those that run side by side. Faults on the
// video service are therefore aimed at the path of a channel, and a new concurrent test that adds
// one needs a channel that the others don't use.
beforeAll(async () => {
  weekend = await startWeekend()
  const { running, recordedRace, sessions } = await weekend.control.getContent()
  const practice = sessions.find(({ kind, state }) => kind === 'practice' && state === 'recorded')
  contentIds = {
    live: running.contentId,
    recorded: recordedRace.contentId,
    practice: practice?.contentId,
  }
  const config = {
    baseTargetLatency: TARGET_LATENCY,
    forwardBufferDurationSeconds: 2,
    openPlayerConfigOverrides: OVERRIDES,
  }
  app = await startSignedInApp({ weekend, config })
})

// The optional calls matter when `beforeAll` failed halfway and left one of them unset. The app
// stops first, while the server that it talks to is still up.
afterAll(async () => {
  await app?.stop()
  await weekend?.stop()
})

/**
 * Takes the context of the test because the window has to close when that very test ends, and with
 * several running at once only the context tells which one it is. The window is found by its path,
 * so route, session and channel together should be unique among the open windows.
 */
async function open(context: TestContext, route: string, session: Session, channelId: number) {
  const path = `${route}/${contentIds[session]}/${channelId}`
  await app.openWindow(path)
  const page = await app.waitForWindow(path)
  context.onTestFinished(() => page.close())
  return page
}

function readPosition(page: Page): Promise<number> {
  return page.locator('video').evaluate((video: HTMLVideoElement) => video.currentTime)
}

/** Waits until the video has played for a second beyond `position`. */
async function playsBeyond(page: Page, position: number): Promise<void> {
  // Runs inside the page, so it can't reach variables of the test and gets its limit as an
  // argument. A page without a video element counts as being at 0, which keeps the wait going
  // instead of throwing. For position 600 the wait ends once the time is above 601, which a seek
  // to 600 alone can't bring about.
  const hasPassed = (time: number) => (document.querySelector('video')?.currentTime ?? 0) > time
  await page.waitForFunction(hasPassed, position + 1)
}

// Cases that run side by side each have a channel of their own, and so faults of their own.
describe.concurrent.for([
  ['/player', 1001],
  ['/player-v2', 1005],
] as const)('on %s', ([route, firstChannelId]) => {
  // The cut is set before the seek, because the seek asks for a part that isn't buffered yet; the
  // other way round, the segments might already have arrived. No dialog at the end means that
  // nobody had to press anything.
  test('a recording stalls during a cut and goes on by itself', async (context) => {
    const page = await open(context, route, 'recorded', firstChannelId)
    await playsBeyond(page, 0)
    const cut = { service: 'video', path: `/${firstChannelId}/` } as const
    await weekend.control.addFault({ ...cut, type: 'cut', forMs: 4000 })
    await seekVideo(page, 600)
    await playsBeyond(page, 600)
    context.expect(await page.getByRole('dialog').count()).toBe(0)
  })

  test.for(['recorded', 'live'] as const)(
    'too many streams are asked for once, and again at each "Dismiss": %s',
    async (session, context) => {
      const { expect } = context
      // Both sessions are tested side by side on both pages: the default page gets 1002 for live
      // and 1003 for recorded, the other one 1006 and 1007.
      const channelId = firstChannelId + (session === 'live' ? 1 : 2)
      const page = await open(context, route, session, channelId)
      await readPicture(page)
      if (session === 'recorded') await seekVideo(page, 321)
      await playsBeyond(page, await readPosition(page))

      const segments = { service: 'video', path: `/${channelId}/.*\\.m4s` } as const
      await weekend.control.addFault({ ...segments, type: 'refuse', status: 453 })
      const dismiss = page.getByRole('button', { name: 'Dismiss' })
      await dismiss.waitFor()
      const requests = await weekend.control.getRequests(segments)
      const refused = requests.filter(({ status }) => status === 453).map(({ url }) => url)
      // A set drops repeated URLs, so the two lists are equal only if no segment was refused
      // twice: [a, b, a] would be compared with [a, b] and fail.
      expect(refused).toEqual([...new Set(refused)])

      // A handle stays with this one button, while the locator would also find the button of the
      // next dialog. Only so can the test see the first dialog go and a second one come, which
      // shows that segments were asked for again and refused again.
      const firstDialog = await dismiss.elementHandle()
      await dismiss.click()
      await firstDialog?.waitForElementState('hidden')
      await dismiss.waitFor()
      await weekend.control.clearFaults('video', segments.path)
      await dismiss.click()
      await playsBeyond(page, (await readPicture(page)).currentTime)
      if (session === 'recorded') expect(await readPosition(page)).toBeGreaterThan(321)
      expect(await page.getByRole('dialog').count()).toBe(0)
    },
  )

  test('a refused manifest is explained, and can be tried again', async (context) => {
    const channelId = firstChannelId + 3
    const manifest = { service: 'video', path: `/${channelId}/.*manifest` } as const
    await weekend.control.addFault({ ...manifest, type: 'refuse', status: 403 })
    const page = await open(context, route, 'recorded', channelId)
    // This 1001 is part of the message and not a channel: the channels here are 1004 and 1008.
    await page.getByText('Error code 1001').waitFor()
    await weekend.control.clearFaults('video', manifest.path)
    await page.getByRole('button', { name: 'Try again' }).click()
    await playsBeyond(page, 0)
  })

  test('subtitles go on behind a lost segment, and never hold up the picture', async (context) => {
    const channelId = firstChannelId + 13
    const subtitles = { service: 'video', path: `/${channelId}/.*\\.vtt` } as const
    // Matches names whose last character before the extension is 0 or 5, two digits of ten, such
    // as `10.vtt` and `15.vtt` but not `12.vtt`.
    const oneInFive = { service: 'video', path: `/${channelId}/.*[05]\\.vtt` } as const
    await weekend.control.addFault({ ...oneInFive, type: 'refuse', status: 404 })
    const page = await open(context, route, 'live', channelId)
    await readPicture(page)
    // The function is sent to the page and sees nothing of the test's variables, so the name of
    // the global travels as an argument. The engine is found under `player_base` on the default
    // page and under `player` on the other.
    await page.evaluate(
      (name) => {
        const engine: PlainPlayerScope['player'] = Reflect.get(window, name)
        for (const track of engine.getTextTracks()) engine.selectTextTrack(track)
      },
      route === '/player' ? 'player_base' : 'player',
    )
    // Further than the buffer before the first one that is lost.
    await playsBeyond(page, (await readPosition(page)) + 30)
    await page.getByText('Session time').waitFor()

    // Unlike the refusals above, this covers every subtitle file of the channel. A player that
    // waited for subtitles before showing pictures would run out of buffer before the 16 seconds
    // that are asked for here.
    await weekend.control.addFault({ ...subtitles, type: 'stall' })
    await playsBeyond(page, (await readPosition(page)) + 15)
  })
})

test.concurrent.for([
  ['/player', 1015],
  ['/player-v2', 1016],
] as const)('%s opens behind what the server of a live session has lost', async (row, context) => {
  const [route, channelId] = row
  await loseNewestPictures(weekend, channelId)
  const page = await open(context, route, 'live', channelId)
  await readPicture(page)
  await playsBeyond(page, await readPosition(page))
})

test.concurrent('the encrypted feed plays on both pages, unless its licence is refused', async (context) => {
  const classic = await open(context, '/player', 'practice', ENCRYPTED_CHANNEL_ID)
  const other = await open(context, '/player-v2', 'practice', ENCRYPTED_CHANNEL_ID)
  await Promise.all([playsBeyond(classic, 0), playsBeyond(other, 0)])
  // Set only after both pages have played, and followed by reloads because a running page already
  // has its licence. It names no channel, so one fault reaches both pages.
  await weekend.control.addFault({ service: 'licence', type: 'refuse', status: 403 })
  await Promise.all([classic.reload(), other.reload()])
  await classic.getByText('(error code: LICENSE_REQUEST_FAILED)').waitFor()
  await other.getByText('(error code: 403)').waitFor()
})

test('each page leads a recording and follows the other', async (context) => {
  const classic = await open(context, '/player', 'recorded', CHANNELS.ahead)
  const other = await open(context, '/player-v2', 'recorded', CHANNELS.behind)
  for (const [leader, follower, position] of [
    [classic, other, 1234.5],
    [other, classic, 2345.7],
  ] as const) {
    await Promise.all([readPicture(leader), readPicture(follower)])
    await seekVideo(leader, position)
    await readPicture(leader)
    // Paused pictures don't depend on how long a busy machine takes to seek.
    await leader.keyboard.press('Shift+Space')
    // Shows that the follower has made the jump before the close comparison starts: in the first
    // round it must get beyond 1214.5, in the second beyond 2325.7, which is far from where the
    // first round left it.
    await context.expect.poll(() => readPosition(follower)).toBeGreaterThan(position - 20)
    await context.expect.poll(() => measureDistance(leader, [follower])).toBeLessThan(0.1)
    await leader.keyboard.press('Shift+Space')
    await playsBeyond(follower, await readPosition(follower))
  }
})

test('each page leads a live stream and follows the other', async (context) => {
  const { expect } = context
  const classic = await open(context, '/player', 'live', CHANNELS.ahead)
  const other = await open(context, '/player-v2', 'live', CHANNELS.main)
  const isPaused = (page: Page) =>
    page.locator('video').evaluate((video: HTMLVideoElement) => video.paused)
  await Promise.all([readPicture(classic), readPicture(other)])
  // Slow motion from the live edge would take more than a minute to get here.
  await expect
    .poll(() => classic.evaluate(() => player.getLatency()))
    .toBeCloseTo(TARGET_LATENCY, 0)

  await classic.keyboard.press('s')
  await expect.poll(() => measureDistance(classic, [other])).toBeLessThan(0.5)
  // All stop at the leader's moment, however long the sync document takes.
  const document = { service: 'maker', path: '/sessions/' } as const
  // `document` is the target of the fault here and hides the page global of that name. The delay
  // stays on for both rounds and is lifted before the live check after them.
  await weekend.control.addFault({ ...document, type: 'slow', delayMs: 1000 })
  for (const [leader, follower] of [
    [classic, other],
    [other, classic],
  ] as const) {
    await leader.keyboard.press('Shift+Space')
    // The pause is awaited before the distance is measured, because two running videos can be
    // close for a moment without the follower having stopped.
    await expect.poll(() => isPaused(follower)).toBe(true)
    await expect.poll(() => measureDistance(leader, [follower])).toBeLessThan(0.1)
    await leader.keyboard.press('Shift+Space')
    await expect.poll(() => isPaused(follower)).toBe(false)
  }
  await weekend.control.clearFaults(document.service, document.path)
  await expect.poll(() => measureDistance(classic, [other])).toBeLessThan(0.5)

  await other.keyboard.press('ArrowUp')
  await expect.poll(() => measureDistance(other, [classic])).toBeGreaterThan(0.7)
  await other.keyboard.press('s')
  await expect.poll(() => measureDistance(other, [classic])).toBeLessThan(0.4)
})

describe.concurrent('the default page', () => {
  test('shifts a live stream in time, and returns to its target', async (context) => {
    const { expect } = context
    const page = await open(context, '/player', 'live', 1009)
    const readLatency = () => page.evaluate(() => player.getLatency())
    await readPicture(page)
    // Not even the first picture is one from the live edge.
    expect(await readLatency()).toBeGreaterThan(TARGET_LATENCY - 0.5)

    await playsBeyond(page, await readPosition(page))
    await page.keyboard.press('Shift+ArrowLeft')
    // Going back in time adds to the latency: from about 20 it must rise above 49, so the jump is
    // one of roughly 30 seconds.
    await expect.poll(readLatency).toBeGreaterThan(TARGET_LATENCY + 29)
    await clickControl(page.getByLabel('Configure sync'))
    await page.getByText('Suspended', { exact: true }).waitFor()
    await page.getByText('Jump to Live').click()
    await expect.poll(readLatency).toBeCloseTo(TARGET_LATENCY, 0)
    // The latency is right, and the tracker idle, before the seek has ended. A busy machine loses seconds to it, and
    // each takes five to make up.
    await playsBeyond(page, await readPosition(page))
    await expect.poll(readLatency).toBeCloseTo(TARGET_LATENCY, 0)
    await page.getByText('Idle', { exact: true }).waitFor()

    for (const key of ['Alt+ArrowUp', 'ArrowUp', 'Alt+ArrowDown']) await page.keyboard.press(key)
    await page.getByText('Falling back', { exact: true }).waitFor()
    // The three keys together must leave the target one second higher, at 21. Without a
    // `lowLatency` object the call yields undefined, and the check below fails rather than passing
    // unseen.
    const target = await page.evaluate(() => player.lowLatency?.getTargetLatency())
    expect(target).toBeCloseTo(TARGET_LATENCY + 1, 5)

    // The overlay's speed menu does the same.
    await page.evaluate(() => Object.assign(player.video, { playbackRate: 0.5 }))
    await page.getByText('Suspended', { exact: true }).waitFor()
  })

  test('stops on whole frames, and saves only a quality that was chosen', async (context) => {
    const { expect } = context
    const page = await open(context, '/player', 'recorded', CHANNELS.main)
    await playsBeyond(page, 0)
    // With 25 frames a second, 112.345 lies at frame 2808.6, and the pause has to end on frame
    // 2809, which is 112.36. The key then goes back ten frames, to 2799 or 111.96.
    await page.evaluate(() => {
      player.seek(112.345)
      player.pause()
    })
    await expect.poll(() => readPosition(page)).toBeCloseTo(112.36, 4)
    await page.keyboard.press('Shift+Comma')
    await expect.poll(() => readPosition(page)).toBeCloseTo(111.96, 4)

    // Must match the order in which the state is serialised, with the title right before the
    // content ID. If no window matches, `readSaved` returns undefined, and reading `videoQuality`
    // from that throws.
    const ownStream = `"title":"INTERNATIONAL","contentId":"${contentIds.recorded}"`
    const readSaved = async () => {
      const windows = await page.evaluate(() => window.f1rv.setupManager.getWindows())
      const own = windows.find(({ state }) => JSON.stringify(state).includes(ownStream))
      return Reflect.get(own?.state ?? {}, 'playerState')
    }
    expect((await readSaved()).videoQuality).toBeUndefined()
    await page.mouse.click(100, 100, { button: 'right' })
    await chooseFromContextMenu(page, 'Set Video Quality')
    await page.getByRole('menu').getByLabel(/720p/).click()
    await page.mouse.click(100, 100, { button: 'right' })
    await chooseFromContextMenu(page, 'Set Audio Track', 'Deutsch')
    await expect
      .poll(readSaved)
      .toMatchObject({ audioLanguage: 'de', videoQuality: { height: 720 } })
    await page.mouse.click(100, 100, { button: 'right' })
    await chooseFromContextMenu(page, 'Set Video Quality', 'Auto')
    await expect.poll(async () => (await readSaved()).videoQuality).toBeUndefined()
  })

  test('opens with a saved quality and a language in three letters', async (context) => {
    // The saved values needn't match a stream exactly: the page is expected to settle on 720 for a
    // height of 700, and to report `de` for `deu`.
    const videoQuality = { width: 1200, height: 700, bitrate: 1 }
    const state = JSON.stringify({ playerState: { audioLanguage: 'deu', videoQuality } })
    const query = new URLSearchParams({ setupWindowState: state })
    await app.openWindow(`/player/${contentIds.practice}?${query}`)
    const page = await app.waitForWindow(`/player/${contentIds.practice}`)
    context.onTestFinished(() => page.close())
    await playsBeyond(page, 0)
    const read = () => [player.getAudio()?.lang, player.getVideoQuality().height]
    context.expect(await page.evaluate(read)).toEqual(['de', 720])
  })

  test('repeats a request that failed, but not one for something that is missing', async (context) => {
    const manifest = { service: 'video', path: '/1011/.*manifest' } as const
    // The first refusal is used up after one request, and the lasting one then takes over. One 500
    // followed by one 404 shows a repeat after the first and none after the second.
    await weekend.control.addFault({ ...manifest, type: 'refuse', status: 500, times: 1 })
    await weekend.control.addFault({ ...manifest, type: 'refuse', status: 404 })
    const page = await open(context, '/player', 'recorded', 1011)
    await page.getByText('Something went wrong during playback').waitFor()
    const requests = await weekend.control.getRequests(manifest)
    context.expect(requests.map(({ status }) => status)).toEqual([500, 404])
  })

  test('waits for what a live stream lacks for a moment', async (context) => {
    const page = await open(context, '/player', 'live', 1012)
    await readPicture(page)
    await playsBeyond(page, await readPosition(page))
    // Each of the two paths refuses twice, which makes the four that are counted below. They are
    // added during playback, so that opening the stream isn't affected.
    for (const path of ['/1012/.*\\.m4s', '/1012/.*playlist']) {
      const fault = { service: 'video', path, type: 'refuse', status: 404, times: 2 } as const
      await weekend.control.addFault(fault)
    }
    const countRefusals = async () => {
      const requests = await weekend.control.getRequests({ service: 'video', path: '/1012/' })
      return requests.filter(({ status }) => status === 404).length
    }
    await context.expect.poll(countRefusals).toBe(4)
    // Further than any buffer that it had by then.
    await playsBeyond(page, (await readPosition(page)) + 20)
    context.expect(await page.getByRole('dialog').count()).toBe(0)
  })

  test('goes on behind a segment that the server of a live session has lost', async (context) => {
    const page = await open(context, '/player', 'live', 1013)
    await readPicture(page)
    await playsBeyond(page, await readPosition(page))
    await loseNextSegment(weekend, 1013, '\\d+p')
    await playsBeyond(page, (await readPosition(page)) + 20)
  })

  test('pans an on-board stream, as its debug panel shows', async (context) => {
    const page = await open(context, '/player', 'recorded', 1010)
    await playsBeyond(page, 0)
    await page.keyboard.press('d')
    // Each press moves one step on, so the order of the list matters. The label and its value
    // stand next to each other without a space, hence the joined text.
    for (const direction of ['right', 'left', 'center']) {
      await page.keyboard.press('p')
      await page.getByText(`panDirection${direction}`).waitFor()
    }
  })
})
