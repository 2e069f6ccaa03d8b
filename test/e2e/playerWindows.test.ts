/*
 * Runs the app against a weekend that the test itself starts, and checks the windows of the
 * `/player-v2` route: how several open together on a live session, and how menu entries and keys
 * change a single one. One weekend and one app serve all tests, and the windows that a test opened
 * are closed after it. Input goes in as clicks and key presses, while results are read back from
 * the pictures, the page or the window state that the main page reports. The tests have to run one
 * after another, as they count windows or expect exactly one player.
 */
import type { Page } from 'playwright-core'
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest'
import { PlayerType } from '../../shared/config/enumerations.ts'
import { LIVE_TIMING_OFFSET_SECONDS } from '../../weekend/video/offsets.ts'
import { startWeekend, type Weekend } from '../../weekend/weekend.ts'
import type { App } from '../support/app.ts'
import { chooseFromContextMenu, readContextMenu } from '../support/dialogs.ts'
import { getSecondsAhead, getTrueOffset, readPicture } from '../support/picture.ts'
import { startSignedInApp } from '../support/signedInApp.ts'

/**
 * Not part of the config that is passed in `beforeAll`, so it has to agree with the latency that
 * the app uses by itself.
 */
const TARGET_LATENCY_SECONDS = 30
/**
 * The keys are the labels of the checkboxes to tick, and the values are the channels that end the
 * URLs of the windows, so both have to fit the same feed.
 */
const FEEDS = {
  International: 1025,
  'Pit Lane': 1022,
  'Driver Tracker': 1023,
  'Data Channel': 1024,
}
const ON_BOARD_CHANNEL_ID = 1001

let weekend: Weekend
let app: App
let liveId: number
let recordedId: number

beforeAll(async () => {
  weekend = await startWeekend()
  const { running, recordedRace } = await weekend.control.getContent()
  liveId = running.contentId
  recordedId = recordedRace.contentId
  app = await startSignedInApp({
    weekend,
    config: { playerType: PlayerType.OPEN, telemetryShowPopoutWindowDialogOnStart: false },
  })
})

// A window left open would break the next test, because `expectPlayerWindow` matches a list of
// exactly one player.
afterEach(async () => {
  const others = app.windows().filter((page) => page !== app.mainPage)
  await Promise.all(others.map((page) => page.close()))
})

afterAll(async () => {
  await app?.stop()
  await weekend?.stop()
})

/** How far the picture's clock is from where the target latency puts it. */
async function readSecondsOffTarget(page: Page): Promise<number> {
  const { seconds, readAtTs } = await readPicture(page)
  const { wallTs, sessionMs } = await weekend.control.getSessionClock()
  // The session clock is asked for after the picture was read, so the time between the two is
  // taken off again. With 100,000 ms at wall time 5,000 and a picture read at 4,800, the session
  // stood at 99.8 seconds.
  const sessionSeconds = (sessionMs + readAtTs - wallTs) / 1000
  const offset = getTrueOffset(Number(page.url().split('/').at(-1)), 2) - LIVE_TIMING_OFFSET_SECONDS
  return Math.abs(getSecondsAhead(seconds, sessionSeconds + offset - TARGET_LATENCY_SECONDS))
}

async function openRecorded(channelId: number): Promise<Page> {
  const page = await app.openWindow(`/player-v2/${recordedId}/${channelId}`)
  await readPicture(page)
  return page
}

async function chooseFromMenu(page: Page, ...labels: string[]): Promise<void> {
  await page.mouse.click(100, 100, { button: 'right' })
  await chooseFromContextMenu(page, ...labels)
}

function listPlayerWindows() {
  return app.mainPage.evaluate(() => window.f1rv.layouts.getWindowState())
}

async function expectPlayerWindow(expected: object): Promise<void> {
  await expect.poll(listPlayerWindows).toMatchObject([expected])
}

test('four ticked feeds and the timing open together, and run on 30 s behind the session', async () => {
  const { mainPage } = app
  await mainPage.evaluate((id) => location.assign(`#/content/${id}`), liveId)
  for (const name of [...Object.keys(FEEDS), 'Live Timing']) {
    await mainPage.getByRole('checkbox', { name }).check()
  }
  await mainPage.getByRole('button', { name: 'Open selected' }).click()

  const players = await Promise.all(
    Object.values(FEEDS).map((channelId) => app.waitForWindow(`/player-v2/${liveId}/${channelId}`)),
  )
  await app.waitForWindow('/live-timing')
  await Promise.all(
    players.map(async (page) => {
      const isOnTarget = async () => (await readSecondsOffTarget(page)) < 1
      // A player that stalls on a busy machine makes up only a fifth of a second each second.
      const expectOnTarget = () => expect.poll(isOnTarget, { timeout: 60_000 }).toBe(true)
      await expectOnTarget()
      const { currentTime } = await readPicture(page)
      await expect
        .poll(async () => (await readPicture(page)).currentTime)
        .toBeGreaterThan(currentTime + 3)
      // Checked a second time after more than 3 seconds of playback, since a picture that stands
      // still could also be right for a moment.
      await expectOnTarget()
    }),
  )

  // Pictures show no minutes, so they alone couldn't tell 30 s from 90.
  const states = await mainPage.evaluate(() => window.f1rv.layouts.getPlayerState(true))
  // Keyed by channel, so the order of the windows doesn't matter, but each feed must be there and
  // no other. A precision of -1 accepts a difference below 5, which lets 25 to 35 seconds pass and
  // rules out 90.
  expect(
    Object.fromEntries(
      states.map(({ streamData, liveLatency }) => [streamData.channelId, liveLatency]),
    ),
  ).toEqual(
    Object.fromEntries(
      Object.values(FEEDS).map((channelId) => [
        channelId,
        expect.closeTo(TARGET_LATENCY_SECONDS, -1),
      ]),
    ),
  )
  // Without `exact` the text would also match the button "Open selected" and spoil the count.
  await expect.poll(() => mainPage.getByText('Open', { exact: true }).count()).toBe(4)

  const [first] = players as [Page]
  await chooseFromMenu(first, 'Close Other Players')
  // What stays is the main page, this player and the live timing.
  await expect.poll(() => app.windows().length).toBe(3)
  await chooseFromMenu(first, 'Close All Windows')
  await expect.poll(() => app.windows().length).toBe(1)
})

test('the menu arranges its window, copies its link and switches its feed', async () => {
  const page = await openRecorded(ON_BOARD_CHANNEL_ID)
  await expectPlayerWindow({
    bounds: { x: 40, y: 40, width: 720, height: 405 },
    driverData: { tla: expect.any(String) },
  })

  await chooseFromMenu(page, 'Set Size', '480p')
  await expectPlayerWindow({ bounds: { width: 854, height: 480 }, maintainAspectRatio: true })
  await chooseFromMenu(page, 'Position Window', 'Top Left')
  await chooseFromMenu(page, 'Always on Top')
  await chooseFromMenu(page, 'Maintain Aspect Ratio')
  const arranged = { bounds: { x: 0, y: 0, width: 854, height: 494 }, isAlwaysOnTop: true }
  await expectPlayerWindow({ ...arranged, maintainAspectRatio: false })

  await chooseFromMenu(page, 'Copy Ravelton URL')
  await page.getByText('Copied URL to clipboard').waitFor()
  expect(await page.evaluate(() => navigator.clipboard.readText())).toBe(
    `${weekend.services.makerShortLinks}/go/f1tv/detail/${recordedId}/${ON_BOARD_CHANNEL_ID}`,
  )

  await chooseFromMenu(page, 'Switch Stream', 'Data Channel')
  // Position, size and staying on top survive the switch, while the driver's data goes, since the
  // new feed isn't an on-board one.
  await expectPlayerWindow({ ...arranged, streamData: { title: 'DATA' }, driverData: undefined })
  await chooseFromMenu(page, 'Close')
  await expect.poll(listPlayerWindows).toEqual([])
})

test('the sound goes to a chosen output, and stays where it was when that is refused', async () => {
  const page = await openRecorded(FEEDS.International)
  // This machine may have no sound devices.
  await page.locator('video').evaluate((video) => {
    const outputs = ['default', 'Headphones', 'Unplugged']
    Object.assign(navigator.mediaDevices, {
      enumerateDevices: async () =>
        outputs.map((label) => ({ kind: 'audiooutput', label, deviceId: label })),
    })
    Object.assign(video, {
      async setSinkId(value: string) {
        if (value === 'Unplugged') throw new Error('No such device')
        // Hides the element's own `sinkId` with a fixed value. It can't be redefined, so only one
        // output can be accepted per page: a second, different one would throw here.
        Object.defineProperty(video, 'sinkId', { value })
      },
    })
    navigator.mediaDevices.dispatchEvent(new Event('devicechange'))
  })
  async function chooseOutput(label: string): Promise<string[]> {
    await chooseFromMenu(page, 'Set Audio Device')
    // Read before the click, so the tick in the returned labels shows the output in use before
    // this choice. That is how the second call proves that the first one took effect.
    const offered = await readContextMenu(page)
    await chooseFromContextMenu(page, label)
    return offered
  }
  const withHeadphones = { playerData: { mediaSinkId: 'Headphones', mediaSinkLabel: 'Headphones' } }

  expect(await chooseOutput('Headphones')).toEqual(['✓ default', 'Headphones', 'Unplugged'])
  await expectPlayerWindow(withHeadphones)
  // The wait starts before the choice that causes the message, or the message could be missed.
  const refusal = page.waitForEvent('console', (line) =>
    line.text().includes('Failed to set audio'),
  )
  expect(await chooseOutput('Unplugged')).toEqual(['default', '✓ Headphones', 'Unplugged'])
  await refusal
  await expectPlayerWindow(withHeadphones)
})

test('keys pause, step by a frame, change the volume, fill the screen and show their list', async () => {
  const page = await openRecorded(FEEDS.International)
  const press = async (...keys: string[]) => {
    for (const key of keys) await page.keyboard.press(key)
  }
  // `Space` toggles, so pressing it before playback has begun would start the video instead of
  // pausing it.
  await page.waitForFunction(() => document.querySelector('video')?.paused === false)

  await page.mouse.move(200, 200)
  await page.getByText('Skip to session start').waitFor()

  await press('Space', 'Shift+G', 'Shift+Period', 'Comma')
  // The start of the session is at 840 here. Ten frames forward and one back leave nine, at 25 a
  // second, so 840.36 is expected. The default precision accepts less than 0.005, well below the
  // 0.04 of one frame.
  expect((await readPicture(page)).currentTime).toBeCloseTo(840 + 9 / 25)

  await press('Shift+Minus', 'Shift+Minus', 'Equal', 'Enter')
  await expectPlayerWindow({ playerData: { volume: 85, muted: false }, isFullScreen: true })
  await press('Escape')
  await expectPlayerWindow({ isFullScreen: false })

  await press('Shift+Slash')
  await page.getByRole('dialog', { name: 'Keyboard shortcuts' }).waitFor()
  await press('Shift+Slash')
  await page.getByRole('dialog').waitFor({ state: 'detached' })
})
