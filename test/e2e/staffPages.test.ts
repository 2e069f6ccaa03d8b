/*
 * Drives the operator's sync page against a simulated weekend. Each case seeds a session with
 * wrong offsets, stops three players at the same picture, pushes the result and reads back what
 * the service stored. A first round uses the version 1 reference and a second the version 2
 * reference, which builds on what the first one saved. Both cases share one app and one weekend.
 */
import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, onTestFinished, test } from 'vitest'
import type { SyncData } from '../../shared/maker/sessionDocument.ts'
import { getOffset } from '../../shared/players/syncOffsets.ts'
import { startWeekend, type Weekend } from '../../weekend/weekend.ts'
import type { App } from '../support/app.ts'
import { getSecondsAhead, getTrueOffset, readPicture } from '../support/picture.ts'
import { startSignedInApp } from '../support/signedInApp.ts'
import { CHANNELS, seekVideo } from '../support/syncedWindows.ts'

const INT = '[aria-label="INT/V2"] video'
const V1 = '[aria-label="A/V1"] video'
const V2 = '[aria-label="B/V2"] video'

const channelId = CHANNELS.behind
/**
 * Belongs to no channel, so the pushes must leave it as it is; the end of the test compares it.
 */
const REPLAY_ROW = { streamData: { title: 'REPLAY_LIVE_TIMING' }, diff: 0.7 }
/**
 * The 1.4 is also the value expected after the first round, which may correct only `diff`.
 */
const WRONG_ROW = { streamData: { channelId }, diff: 0.6, diffV2: 1.4 }

let weekend: Weekend
let app: App

beforeAll(async () => {
  weekend = await startWeekend()
  const f1rvAPISecret = await weekend.control.getStaffSecret()
  app = await startSignedInApp({
    weekend,
    config: { environment: 'development', f1rvAPISecret, forwardBufferDurationSeconds: 4 },
  })
})

afterAll(async () => {
  // If the start failed, these are still undefined, and the teardown must not fail on top of that.
  await app?.stop()
  await weekend?.stop()
})

/** Waits until the players of INT, V1 and V2 have loaded the streams that they should. */
function expectStreams(page: Page, referenceVersion: 1 | 2) {
  // Runs inside the page. A player that doesn't exist yet gives undefined, which matches no path,
  // so the poll goes on.
  const readAddresses = () =>
    ['int', 'v1', 'v2'].map((type) => Reflect.get(window, `player_${type}`)?.getAssetUri())
  const paths = [
    `/v${referenceVersion}/\\d+/${CHANNELS.main}/`,
    `/v1/\\d+/${channelId}/`,
    `/v2/\\d+/${channelId}/`,
  ]
  return expect
    .poll(() => page.evaluate(readAddresses))
    .toEqual(paths.map((path) => expect.stringMatching(path)))
}

/** Does what the operator does by eye: stops the three players at one and the same picture. */
async function lineUp(page: Page): Promise<void> {
  await Promise.all([INT, V1, V2].map((video) => readPicture(page, video)))
  await page.locator('video').evaluateAll((videos: HTMLVideoElement[]) => {
    for (const video of videos) video.pause()
  })
  // An end of 3600.7 puts INT at 3600 - 30.02 = 3569.98.
  const end = await page.evaluate(() => Reflect.get(window, 'player_int').seekRange().end)
  await seekVideo(page, Math.floor(end) - 30.02, INT)
  await page.keyboard.press('i')
  await page.keyboard.press('s')
  const reference = await readPicture(page, INT)
  for (const video of [V1, V2]) {
    const { currentTime, seconds } = await readPicture(page, video)
    // A video at 100 s whose picture is 1.5 s ahead of the reference goes back to 98.5 s.
    await seekVideo(page, currentTime - getSecondsAhead(seconds, reference.seconds), video)
  }
}

test.each(['recordedRace', 'running'] as const)(
  'lining up the pictures of the %s session and pushing stores the true offsets',
  async (name) => {
    const { contentId, meetingKey, sessionKey } = (await weekend.control.getContent())[name]
    await weekend.control.changeSessionDocument(sessionKey, {
      sync_offsets: { sync_offsets: [WRONG_ROW, REPLAY_ROW] },
    })
    const page = await app.openWindow(`/admin/sync/${contentId}`)
    // Registered before the first check, so the window closes even when one fails.
    onTestFinished(() => page.close())
    const [diff, diffV2] = [getTrueOffset(channelId, 1), getTrueOffset(channelId, 2)]

    async function readStored(): Promise<SyncData> {
      const path = `/api/v1/meetings/${meetingKey}/sessions/${sessionKey}`
      return (await fetch(weekend.services.f1rvAPIEndpoint + path)).json()
    }

    // The page itself moves a player soon after it has loaded, so a first attempt may be undone.
    async function calibrate() {
      await lineUp(page)
      await page.keyboard.press('Enter')
      // The wait starts before the keys are pressed, or a quick answer could be missed.
      const saved = page.waitForResponse((response) => response.request().method() === 'PUT')
      await page.keyboard.press('Control+s')
      await saved
      return getOffset(await readStored(), { channelId })
    }

    await page.getByRole('button', { name: 'Pit Lane' }).click()
    await page.getByRole('button', { name: 'INT V1' }).click()
    await expectStreams(page, 1)
    // Each attempt lines up and pushes anew until the stored `diff` is within 0.05 s of the true
    // one.
    await expect
      .poll(calibrate, { timeout: 40_000 })
      .toMatchObject({ diff: expect.closeTo(diff, 1), diffV2: WRONG_ROW.diffV2 })

    await page.getByRole('button', { name: 'INT V2' }).click()
    await expectStreams(page, 2)
    await expect
      .poll(calibrate, { timeout: 40_000 })
      .toMatchObject({ diff: expect.closeTo(diff, 1), diffV2: expect.closeTo(diffV2, 1) })
    expect((await readStored()).sync_offsets?.sync_offsets).toContainEqual(REPLAY_ROW)

    // The secret was handed over in the start-up config, and its key must not end up in the
    // settings on disk.
    const settings = await readFile(join(app.userDataDir, 'config.json'), 'utf8')
    expect(settings).not.toContain('f1rvAPISecret')
  },
)
