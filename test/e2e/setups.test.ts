/*
 * Arranges live timing layouts and windows, saves four windows as a setup, and opens that setup
 * again. The tests build on each other: the second saves "Race day" during the live session,
 * restarts the app and opens the setup on a recorded race, and the third opens it once more while
 * those windows still stand. Window states are compared through getWindows and describeWindows,
 * and what a player really plays through readPlayback.
 */
import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { PlayerType } from '../../shared/config/enumerations.ts'
import type { Setup } from '../../shared/ipc/setupManager.ts'
import type { PlayerWindowState } from '../../shared/players/records.ts'
import { startWeekend, type Weekend } from '../../weekend/weekend.ts'
import type { App } from '../support/app.ts'
import { chooseFromContextMenu } from '../support/dialogs.ts'
import { readPicture } from '../support/picture.ts'
import type { PlainPlayerScope } from '../support/plainPlayer.ts'
import { startSignedInApp } from '../support/signedInApp.ts'
import { TIMING_WINDOW_CONFIG } from '../support/timingWindow.ts'

const MAIN_FEED_CHANNEL_ID = 1025
const ON_BOARD_CHANNEL_ID = 1001
/** A restart and eight windows take a busy machine longer than the usual limit. */
const RESTART_TEST_TIMEOUT_MS = 240_000
/**
 * What the main player's video should report after each restoring. The volume of 0.37 is the 37 of
 * the saved player state.
 */
const CHOSEN = { volume: 0.37, muted: false, videoHeight: 720, language: 'de' }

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
    config: TIMING_WINDOW_CONFIG,
  })
})

afterAll(async () => {
  await app?.stop()
  await weekend?.stop()
})

/**
 * Waits for the Live Timing checkbox as the sign that the content page is ready. A setup opens for
 * the content that is showing, so this must come before openSetup.
 */
async function showContent(contentId: number): Promise<void> {
  await app.goTo(`/content/${contentId}`)
  await app.mainPage.getByRole('checkbox', { name: /Live Timing/i }).waitFor()
}

async function place(page: Page, left: number, top: number, width: number, height: number) {
  // Playwright's page can't move its window, so this goes through the DevTools protocol, which
  // finds the window that holds the page. The bounds are those of the outer window.
  const session = await page.context().newCDPSession(page)
  const { windowId } = await session.send('Browser.getWindowForTarget')
  await session.send('Browser.setWindowBounds', { windowId, bounds: { left, top, width, height } })
  await session.detach()
}

function getWindows() {
  return app.mainPage.evaluate(() => window.f1rv.setupManager.getWindows())
}

/** Everything about the windows that doesn't depend on the session, from left to right. */
function describeWindows(windows: Setup['windows']) {
  // Windows come in no promised order, so they are sorted by their left edge. This works because
  // the test gives each window a different one: 13, 57, 841 and 905.
  return windows
    .toSorted((a, b) => a.windowState.bounds.x - b.windowState.bounds.x)
    .map(({ type, state, windowState }) => {
      // Of the stream's data just the title is kept, and the live flag is dropped, because a setup
      // saved on a live session is compared with windows that show a recording.
      const { streamData, live: _live, ...rest } = state as PlayerWindowState
      // The round trip through JSON leaves out undefined fields, such as the title of a window
      // without a stream, so live states and states read from the file have the same form.
      return JSON.parse(JSON.stringify({ type, title: streamData?.title, ...rest, ...windowState }))
    })
}

async function openSetup(name: string): Promise<void> {
  // Two buttons share this name. The one on the page opens the dialog, and the one inside the
  // dialog confirms the choice.
  await app.mainPage.getByRole('button', { name: 'Open setup' }).click()
  await app.mainPage.getByRole('option', { name }).click()
  await app.mainPage.getByRole('dialog').getByRole('button', { name: 'Open setup' }).click()
}

/** What a player on either page is playing. */
function readPlayback(page: Page) {
  return page.locator('video').evaluate(({ volume, muted, videoHeight }: HTMLVideoElement) => {
    // The two player pages keep their engine under different global names, and the address tells
    // which page this is. The function runs inside the page, so it can't use anything from this
    // module.
    const name = location.hash.startsWith('#/player-v2/') ? 'player' : 'player_base'
    const engine: PlainPlayerScope['player'] = Reflect.get(window, name)
    const language = engine.getAudioTracks().find(({ active }) => active)?.language
    return { volume, muted, videoHeight, language }
  })
}

function getTabs(page: Page) {
  return page.locator('[role=tab]').allTextContents()
}

test('layouts and columns are sorted by keyboard and pointer, and the window follows', async () => {
  const page = await app.openWindow('/live-timing')
  await page.getByRole('button', { name: 'Edit the Live Timing layouts' }).click()

  await page.getByRole('button', { name: 'Move Overview' }).press('Space')
  await page.getByText('Over position 1').waitFor({ state: 'attached' })
  // The list listens for arrows only a moment after the pick-up.
  await expect
    .poll(
      async () => {
        // The arrow is pressed again only while the item is still at position 1, so a late
        // announcement isn't answered with one press too many. The half second between tries gives
        // it time to appear.
        if ((await page.getByText('Over position 1').count()) > 0)
          await page.keyboard.press('ArrowDown')
        return page.getByText(/Over position [2-9]/).count()
      },
      { interval: 500 },
    )
    .toBe(1)
  await page.keyboard.press('Space')
  await expect.poll(() => getTabs(page)).toEqual(['Race', 'Overview'])

  await page.getByRole('button', { name: 'Edit layout' }).first().click()
  await page.getByRole('button', { name: 'Move Last lap time' }).hover()
  await page.mouse.down()
  // The first handle in the list marks the place to drop on. It is measured while the mouse button
  // is already down.
  const first = await page
    .getByRole('button', { name: /^Move / })
    .first()
    .boundingBox()
  // The movement is split into ten steps, so that the list sees a drag and not a single jump.
  await page.mouse.move((first?.x ?? 0) + 10, (first?.y ?? 0) + 10, { steps: 10 })
  await page.getByText('Over position 1').waitFor({ state: 'attached' })
  await page.mouse.up()
  await expect.poll(() => page.locator('th').first().textContent()).toBe('Last lap')

  // The sample would end the live feed.
  const questions: string[] = []
  // Without a listener Playwright dismisses dialogs itself. With one, the listener must answer, or
  // the page stays blocked.
  page.on('dialog', (question) => {
    questions.push(question.message())
    void question.dismiss()
  })
  await expect
    .poll(async () => {
      await page.getByRole('link', { name: 'Open live timing sample' }).click()
      return questions
    })
    .toEqual([expect.stringContaining('ends the live timing')])
  await page.getByRole('button', { name: 'Save' }).click()
  await page.getByRole('button', { name: 'Close', exact: true }).click()
  // The address is unchanged, so dismissing the question kept the page on the live timing.
  expect(page.url()).toMatch(/#\/live-timing$/)
})

test(
  'a setup saved in one session comes back after a restart, on another',
  async () => {
    await showContent(liveId)
    const timing = await app.waitForWindow('/live-timing')
    const raceControl = await app.openWindow('/live-timing/race-control')
    const main = await app.openWindow(`/player-v2/${liveId}/${MAIN_FEED_CHANNEL_ID}`)
    const onBoard = await app.openWindow(`/player-v2/${liveId}/${ON_BOARD_CHANNEL_ID}`)
    await Promise.all([readPicture(main), readPicture(onBoard)])
    await timing.getByRole('tab', { name: 'Overview' }).click()
    // The volume is set on the video element itself, behind the player's controls, and the player
    // has to notice it and put 37 in its state.
    await main.locator('video').evaluate((video: HTMLVideoElement) => {
      Object.assign(video, { volume: 0.37, muted: false })
    })
    await main.mouse.click(100, 100, { button: 'right' })
    await chooseFromContextMenu(main, 'Set Audio Track', 'Deutsch')
    await main.mouse.click(100, 100, { button: 'right' })
    await chooseFromContextMenu(main, 'Set Video Quality')
    await main.getByLabel(/^HD 720p/).click()
    await onBoard.mouse.click(100, 100, { button: 'right' })
    await chooseFromContextMenu(onBoard, 'Always on Top')
    await onBoard.mouse.click(100, 100, { button: 'right' })
    await chooseFromContextMenu(onBoard, 'Maintain Aspect Ratio')
    await place(main, 13, 27, 800, 450)
    await place(onBoard, 57, 603, 512, 400)
    await place(timing, 841, 31, 960, 540)
    await place(raceControl, 905, 611, 700, 333)
    // The states follow the changes with a delay, so they are polled until the fields that matter
    // here match.
    await expect
      .poll(async () => describeWindows(await getWindows()))
      .toMatchObject([
        {
          bounds: { x: 13, width: 800 },
          playerState: { volume: 37, videoQuality: { height: 720 } },
        },
        { bounds: { x: 57, height: 400 }, isAlwaysOnTop: true, maintainAspectRatio: false },
        { bounds: { x: 841, width: 960 }, activeLiveTimingLayoutId: 1 },
        { bounds: { x: 905, height: 333 }, type: 'f1.live-timing.race-control' },
      ])

    await app.mainPage.getByRole('button', { name: 'Save setup' }).click()
    // Two players, the timing window and race control make four. The main window isn't counted.
    await app.mainPage.getByText('Your current setup contains 4 windows.').waitFor()
    // The name field already has the focus, and the line break is typed as Enter, which submits
    // the dialog.
    await app.mainPage.keyboard.type('Race day\n')
    await app.mainPage.getByRole('dialog').waitFor({ state: 'detached' })
    const file = JSON.parse(await readFile(join(app.userDataDir, 'setups.config.json'), 'utf8'))

    await app.restart()
    await app.mainPage.waitForURL(/#\/home$/)
    await showContent(recordedId)
    await openSetup('Race day')

    // The setup was saved under the live session's id, yet the windows must open with the recorded
    // one. The channel is what carries over.
    const restoredMain = await app.waitForWindow(RegExp(`/${recordedId}/${MAIN_FEED_CHANNEL_ID}$`))
    const restoredOnBoard = await app.waitForWindow(
      RegExp(`/${recordedId}/${ON_BOARD_CHANNEL_ID}$`),
    )
    await Promise.all([readPicture(restoredMain), readPicture(restoredOnBoard)])
    // For a recording, the live timing window comes back at a replay address.
    const replay = await app.waitForWindow(/#\/live-timing\/replay\//)
    await replay.getByRole('tab', { name: 'Overview', selected: true }).waitFor()
    await expect
      .poll(async () => describeWindows(await getWindows()))
      .toEqual(describeWindows(file.setups[0].windows))
    // Asks the window itself, as the state compared above could be right while the window stands
    // elsewhere.
    expect(await restoredMain.evaluate(() => [screenX, screenY, outerWidth, outerHeight])).toEqual([
      13, 27, 800, 450,
    ])
    await expect.poll(() => readPlayback(restoredMain)).toEqual(CHOSEN)
  },
  RESTART_TEST_TIMEOUT_MS,
)

test('open windows are reused, on the engine that the settings name now', async () => {
  const restoredMain = await app.waitForWindow(`/player/${recordedId}/${MAIN_FEED_CHANNEL_ID}`)
  const change = { playerType: PlayerType.OPEN }
  await app.updateConfig(change)
  await openSetup('Race day')
  // The wait is on the page object from before the change, so it succeeds only if the same window
  // moves to the other player.
  await restoredMain.waitForURL(/#\/player-v2\//)
  // Reading fails while the page is changing or its engine isn't there yet. The undefined result
  // makes the poll try again.
  await expect.poll(() => readPlayback(restoredMain).catch(() => undefined)).toEqual(CHOSEN)
  expect(await getWindows()).toHaveLength(4)
})
