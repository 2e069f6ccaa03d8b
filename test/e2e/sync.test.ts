import type { Page } from 'playwright-core'
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest'
import { SESSION_START_SECONDS } from '../../weekend/video/airing.ts'
import { startWeekend, type Weekend } from '../../weekend/weekend.ts'
import type { App } from '../support/app.ts'
import { getTrueOffset, readPicture } from '../support/picture.ts'
import { clickControl } from '../support/playerControls.ts'
import { startSignedInApp } from '../support/signedInApp.ts'
import {
  CHANNELS,
  measureDistance,
  measureLeads,
  openPlayer,
  openTiming,
  readTiming,
  SYNC_CONFIG,
  seekVideo,
} from '../support/syncedWindows.ts'

/** Every offset of the weekend is over a second. */
const PLAYING_TOLERANCE_SECONDS = 0.5
/** For `expect.closeTo`, which then allows the same half second, and 0.05 s. */
const PLAYING_DIGITS = 0
const PAUSED_DIGITS = 1

// Three videos and a whole race's timing load in one test, which takes minutes on a busy machine.
vi.setConfig({ testTimeout: 300_000 })

let weekend: Weekend
let app: App

beforeAll(async () => {
  weekend = await startWeekend()
  const config = { ...SYNC_CONFIG, liveTimingShowTrackTime: true }
  app = await startSignedInApp({ weekend, config })
})

afterEach(async () => {
  await weekend.control.clearFaults()
  const others = app.windows().filter((page) => page !== app.mainPage)
  await Promise.all(others.map((page) => page.close()))
})

afterAll(async () => {
  await app?.stop()
  await weekend?.stop()
})

async function openPlayers(contentId: number) {
  return {
    main: await openPlayer(app, contentId, CHANNELS.main, 2),
    ahead: await openPlayer(app, contentId, CHANNELS.ahead, 1),
    behind: await openPlayer(app, contentId, CHANNELS.behind, 2),
  }
}

function expectInStep(leader: Page, followers: readonly Page[], digits: number) {
  return expect
    .poll(() => measureLeads(leader, [...followers, readTiming(app, weekend)]), {
      timeout: 40_000,
    })
    .toEqual([...followers, 'timing'].map(() => expect.closeTo(0, digits)))
}

/** How many seconds the window's clock is behind the present, up to a minute. */
async function readShownDelay(timing: Page): Promise<number> {
  const trackTime = await timing.getByRole('group', { name: 'Track time' }).textContent()
  const seconds = Number(trackTime?.match(/\d+:\d+:(\d+)/)?.[1])
  return (Date.now() / 1000 - seconds + 60) % 60
}

const readPosition = async (page: Page) => (await readPicture(page)).currentTime

test('a recorded race: players and timing follow a player, and players follow the timing', async () => {
  const { recordedRace } = await weekend.control.getContent()
  const { recordedRace: session } = await weekend.control.getCalendar()
  const timing = await openTiming(app, session.path)
  const { main, ahead, behind } = await openPlayers(recordedRace.contentId)

  // Pictures show no minutes, so positions are checked too.
  await clickControl(ahead.getByText('Skip to session start'))
  await ahead.keyboard.press('Shift+Space')
  await expect.poll(() => readPosition(main)).toBeCloseTo(SESSION_START_SECONDS - 60, -1)
  await expectInStep(ahead, [main, behind], PAUSED_DIGITS)
  expect((await readTiming(app, weekend)).seconds).toBeCloseTo(-60, -1)

  // The timing leads from elsewhere, and takes the players out of their pause.
  await timing.evaluate(() => {
    window.f1rv.ltEngine.command({ type: 'replay-seek', series: 'f1', toTs: 1_517_000 })
    window.f1rv.ltEngine.command({ type: 'replay-play', series: 'f1' })
  })
  await expect.poll(async () => (await readTiming(app, weekend)).seconds).toBeGreaterThan(617.2)
  await timing.keyboard.press('s')
  await timing.getByText('Synced players to replay live timing').waitFor()
  await expect.poll(() => readPosition(main)).toBeGreaterThan(1518)
  // Loading at a new position takes time, which another sync makes up for.
  await expect
    .poll(
      async () => {
        const distance = await measureDistance(main, [ahead, behind, readTiming(app, weekend)])
        if (distance >= PLAYING_TOLERANCE_SECONDS) await timing.keyboard.press('s')
        return distance
      },
      { interval: 1000 },
    )
    .toBeLessThan(PLAYING_TOLERANCE_SECONDS)

  // Without its window the timing still follows, and a window that closes meanwhile holds nobody up.
  await timing.close()
  await weekend.control.addFault({
    service: 'maker',
    path: '/sessions/',
    type: 'slow',
    delayMs: 800,
  })
  await seekVideo(behind, 2011.3)
  await behind.keyboard.press('Shift+Space')
  await main.close()
  await expectInStep(behind, [ahead], PAUSED_DIGITS)

  // Without a sync document, all go to the leader's position.
  await weekend.control.clearFaults()
  await weekend.control.addFault({
    service: 'maker',
    path: '/sessions/',
    type: 'refuse',
    status: 404,
  })
  await clickControl(behind.getByRole('button', { name: 'Configure sync' }), 'right')
  await expect.poll(() => readPosition(ahead)).toBeCloseTo(await readPosition(behind))
})

test('a live race: players follow the timing, and players and timing follow a player', async () => {
  const { running } = await weekend.control.getContent()
  const timing = await openTiming(app)
  const { main, ahead, behind } = await openPlayers(running.contentId)
  const delayField = timing.getByRole('textbox')

  await delayField.fill('13000')
  await delayField.press('Enter')
  // The window leads by its own clock, which is late on a busy machine.
  await expect.poll(() => readShownDelay(timing)).toBeCloseTo(13.5, 0)
  await timing.keyboard.press('s')
  await timing.getByText('Synced players to live timing').waitFor()
  await expectInStep(main, [ahead, behind], PLAYING_DIGITS)
  expect(await delayField.inputValue()).toBe('13000')

  await clickControl(behind.getByRole('button', { name: 'Configure sync' }))
  const target = 13 - 2.2 + getTrueOffset(CHANNELS.behind, 2)
  await behind.getByRole('button', { name: '+1s' }).click()
  await behind.getByRole('button', { name: '+1s' }).click()
  await behind.getByRole('button', { name: 'Jump to Live' }).click()
  await behind.getByLabel('You are synced to your target latency').waitFor()
  await behind.getByRole('button', { name: 'Live-Sync open players' }).click()
  await expectInStep(behind, [main, ahead], PLAYING_DIGITS)
  const states = await app.mainPage.evaluate(() => window.f1rv.layouts.getPlayerState(true))
  expect(states.at(-1)?.liveLatency).toBeCloseTo(target + 2, 0)
})
