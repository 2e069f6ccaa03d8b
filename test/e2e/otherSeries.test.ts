/*
 * Takes the app through its IndyCar and NASCAR pages and the sign-in, playback and filters of the
 * video platform, all against one weekend. The tests lean on their order. The timing window that
 * the first IndyCar test opens is used by the next two, and the sign-ins made in the platform's
 * first test carry the later ones until the last test undoes them. A test that switches a series
 * off either switches it on again or leaves that to the next one. Expected tables come from the
 * weekend's own truth, and secrets are looked for in the log files.
 */
import { glob, readFile } from 'node:fs/promises'
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, describe, expect, test } from 'vitest'
import { startWeekend, type Weekend } from '../../weekend/weekend.ts'
import { type App, startApp } from '../support/app.ts'
import { ONBOARDED } from '../support/onboarded.ts'

// IndyCar, NASCAR and the video platform. The tests follow one another, and the race stands still.

const COLUMNS = ['position', 'driver-number', 'laps-driven', 'tire-age']
const PATIENTLY = { timeout: 30_000 }

/**
 * `group` is the key under which the page's `window.f1rv` holds the platform's functions. `as
 * const` keeps these keys literal, so they can index that object. `video` and `live` are the names
 * of links.
 */
const PLATFORMS = [
  { route: '/indycar', group: 'indycar', video: 'Harbor 200: Race', live: 'Lakeshore: Race' },
  { route: '/fiawec/plus', group: 'fiawecPlusAuth', video: 'Port Amsel: Race', live: 'Car #8' },
] as const

let weekend: Weekend
let app: App

beforeAll(async () => {
  // At speed 0 the session changes only when a test calls `moveSession`, so the truth can be read
  // before the table without going stale.
  weekend = await startWeekend({ speed: 0 })
  const layout = {
    id: 5,
    label: 'Race',
    type: 'indycar-timing-table',
    indycarTableColumns: COLUMNS,
  }
  const config = {
    ...ONBOARDED,
    experimentalNascarEnabled: true,
    experimentalRendererConsoleLogging: true,
    liveTimingLayouts: [layout],
  }
  // Starts without an F1 sign-in, so the main page's prompt for one is the sign that the app is
  // ready.
  app = await startApp({ weekend, config })
  await app.mainPage.getByText('To get started, sign in').waitFor()
})
afterAll(async () => {
  await app?.stop()
  await weekend.stop()
})

describe("IndyCar's timing", () => {
  // Opened by the first test and closed by the third, so these tests can't run singly.
  let timing: Page

  // The delay is committed with Enter. `force` skips Playwright's checks that the field is visible
  // and editable.
  async function setDelay(delayMs: number | ''): Promise<void> {
    await timing.locator('#indycar-delay').fill(String(delayMs), { force: true })
    await timing.locator('#indycar-delay').press('Enter')
  }

  // Compares the whole table at once, so the order of the rows counts too. The cells are listed in
  // the order of `COLUMNS`, which also sets up the table's layout.
  async function expectRace(): Promise<void> {
    const { cars } = await weekend.control.getTruth()
    const rows = cars.map((car) =>
      [car.position, car.number, car.laps, car.tyres?.ageLaps].map(String),
    )
    await expect.poll(() => readTable(timing, COLUMNS.length), PATIENTLY).toEqual(rows)
  }

  test('waits for its delay, then shows and publishes the race', async () => {
    timing = await app.openWindow('/indycar/live-timing')
    // The subscription must stand first. After it, "No data yet" means that data is being held
    // back, and not that the app has yet to connect.
    await expect.poll(() => weekend.control.countIndycarSubscribers(), PATIENTLY).toBe(1)
    await timing.getByText('No data yet').waitFor()
    await setDelay(1500)
    await expectRace()
    expect(
      await timing.evaluate(() => window.f1rv.universalLiveTiming.get('indycar')),
    ).toMatchObject({
      heartbeats: [{ currentFlag: 'GREEN', totalLaps: 48 }],
    })

    // An emptied field leaves the delay as it was.
    await setDelay('')
    // Taken before the session moves, so the time measured includes the whole delay. Had the empty
    // field been read as 0, the flag would show almost at once. The limit lies 10 ms under the
    // delay of 1500 ms, as leeway for the timers.
    const movedAt = Date.now()
    await weekend.control.moveSession('redFlag', 1000)
    await timing.getByRole('status').getByText('Red Flag').waitFor()
    expect(Date.now() - movedAt).toBeGreaterThan(1490)
  })

  test('comes back after a cut connection, and its key reaches no log', async () => {
    await weekend.control.addFault({ service: 'indycarRealtime', type: 'cut', forMs: 1500 })
    // Moves the race while the connection is cut, so the table can match the truth only after the
    // app has connected again.
    await weekend.control.moveSession('safetyCar', 5000)
    await expectRace()
    await expect.poll(readLogs, PATIENTLY).toContain('[indycar] Connection closed')
    // The poll above has made sure that the connection's own lines are in the log. Only then does
    // the absence of the key mean something.
    expect(await readLogs()).not.toMatch(/header=ey/)
    expect(await readLogs()).not.toContain(await weekend.control.getIndycarApiKey())
  })

  test('goes with its setting', async () => {
    await app.updateConfig({ experimentalIndycarEnabled: false })
    await timing.getByRole('table').waitFor({ state: 'detached' })
    // Closing the view isn't enough: the app must also end its subscription at the server.
    await expect.poll(() => weekend.control.countIndycarSubscribers(), PATIENTLY).toBe(0)
    await timing.close()
    // Later tests open IndyCar pages again and need the setting.
    await app.updateConfig({ experimentalIndycarEnabled: true })
  })
})

describe('NASCAR', () => {
  test('a failed first request is reported, and the live series leads to its timing', async () => {
    // Set before the page opens, so the request that it hits fails at the first attempt.
    await weekend.control.addFault({ service: 'nascar', path: '/drive/2/', type: 'cut' })
    const page = await app.goTo('/nascar')
    await page.getByRole('link', { name: /Elio Varnholt.*Varnholt Motorsports/ }).waitFor()
    await page.getByRole('link', { name: 'Open live timing' }).click()
    await page.getByRole('tab', { name: 'Craftsman Truck Series' }).click()
    await page.getByText("NASCAR's Craftsman Truck Series isn't live", { exact: true }).waitFor()
    await page.getByRole('tab', { name: 'Xfinity Series' }).click()
    await page.getByText('Something went wrong: ').waitFor()

    const timing = await app.waitForWindow(/nascar\/live-timing\/https/)
    const { cars } = await weekend.control.getTruth()
    // The feed's table shows numbers with at least two digits, so car 8 is expected as "08".
    await expect
      .poll(() => readTable(timing, 2), PATIENTLY)
      .toEqual(cars.map(({ position, number }) => [String(position), number.padStart(2, '0')]))
    await app.updateConfig({ experimentalNascarEnabled: false })
    await timing.getByRole('table').waitFor({ state: 'detached' })
    await timing.close()
  })

  test("a link can't make it poll another host", async () => {
    // The test before this one left the setting off.
    await app.updateConfig({ experimentalNascarEnabled: true })
    // Starts the app a second time with a link as its argument; the window must then open in the
    // app that is already running.
    await app.startSecond([
      `ravelton://app/nascar/live-timing/${weekend.services.sportWebsite}/x.json`,
    ])
    const timing = await app.waitForWindow(/x\.json/)
    await timing.getByText("This isn't a NASCAR feed").waitFor()
    // Asked after the message has appeared, when a request would already have been made. An empty
    // list shows that the address was turned down before anything was fetched.
    expect(await weekend.control.getRequests({ service: 'unplayed', path: 'x.json' })).toEqual([])
    await timing.close()
  })
})

test.each([
  ['/nascar', 'Additional feeds'],
  ['/indycar/onboards', 'Available onboards'],
])('a feed of %s plays in a window of its own', async (route, heading) => {
  const page = await app.goTo(route)
  await page.getByRole('heading', { name: heading }).waitFor()
  await page.locator('a[href^="#/play/"]').first().click()
  const player = await app.waitForWindow(/#\/play\//)
  // The length is 0 until something has played, and undefined without a video. Both keep the wait
  // going.
  await player.waitForFunction(() => document.querySelector('video')?.played.length)
  await player.close()
})

describe('the video platform', () => {
  test.each(PLATFORMS)('$route signs in through its site', async ({ route, group }) => {
    // Gives these sign-ins short-lived tokens, which the test of the restart needs.
    await weekend.control.setVideoPlatformTokenLifetime(1800)
    const page = await app.goTo(route)
    await page.getByRole('main').getByRole('button', { name: 'Sign in' }).click()
    const site = await app.waitForWindow(/\/login\?back=/)
    await site.getByLabel('Email').fill(weekend.accounts.pro.login)
    await site.getByLabel('Password').fill(weekend.accounts.pro.password)
    // Counting doesn't wait, so it comes after the form has been filled in, when the site has
    // surely loaded.
    expect(await site.getByText('cookies').count()).toBe(0)
    await site.locator('nav').waitFor({ state: 'hidden' })
    // Unlike `submit()`, `requestSubmit()` validates the form and fires its submit event, as a
    // click on the button would.
    await site.evaluate(() => document.forms[0]?.requestSubmit())
    await page.getByRole('heading', { name: 'Past streams' }).waitFor()
    // The login window has to close by itself; nothing here closes it.
    await expect.poll(() => site.isClosed(), PATIENTLY).toBe(true)
    expect(await page.evaluate((name) => window.f1rv[name].getUser(), group)).toMatchObject({
      user: { email: weekend.accounts.pro.login },
    })
  })

  test('both stay signed in over a restart, and their pages renew tokens that expire soon', async () => {
    // The tokens from the sign-in were issued for 1800 s. A lifetime of 86,400 s below can
    // therefore come only from a renewal after this line.
    await weekend.control.setVideoPlatformTokenLifetime(86_400)
    await app.restart()
    await app.mainPage.getByText('To get started, sign in').waitFor()
    for (const { route, group } of PLATFORMS) {
      const page = await app.goTo(route)
      await page.getByRole('heading', { name: 'Past streams' }).waitFor()
      await expect
        .poll(() => page.evaluate((name) => window.f1rv[name].getTokens(), group), PATIENTLY)
        .toMatchObject({ body: { expires_in: 86_400, refresh_token: expect.any(String) } })
    }
  })

  test.each(PLATFORMS)('$route plays a video and a livestream', async ({ route, video, live }) => {
    const page = await app.goTo(route)
    // The kind is part of the player's address, so a link that opens the wrong sort of player is
    // noticed too.
    for (const [name, kind] of [
      [video, 'video'],
      [live, 'livestream'],
    ]) {
      await page.getByRole('link', { name }).click()
      const player = await app.waitForWindow(new RegExp(`#${route}/${kind}/`))
      await player.waitForFunction(() => document.querySelector('video')?.played.length)
      if (name === 'Car #8') await player.getByRole('group', { name: 'Car' }).waitFor()
      await player.close()
    }
  })

  test('the event filter keeps an event together with its onboards', async () => {
    const page = await app.goTo('/fiawec/plus')
    await page.getByRole('button', { name: 'Filter by event' }).click()
    await page.getByRole('checkbox', { name: '6 Hours of Valdoré 2 additional feeds' }).click()
    await page.keyboard.press('Escape')
    // The other event must go before the onboard is looked for, or its link could still be that of
    // the unfiltered list.
    await page.getByText('Port Amsel: Race').waitFor({ state: 'detached' })
    await page.getByRole('link', { name: 'Car #8' }).waitFor()
    await page.getByRole('button', { name: 'Filter by event' }).click()
    await page.getByRole('button', { name: 'ALMS', exact: true }).click()
    await page.getByRole('button', { name: 'Apply changes' }).click()
    await page.getByText('No upcoming livestreams match the selected events.').waitFor()
  })

  // The encoded slash keeps "no/such" a single part of the path, and the window's address must
  // still have it encoded.
  test.each([
    ['video/season-preview-home-viewers-only', 'cannot be played in your region (NL)'],
    ['livestream/no%2Fsuch', 'Error: Not found'],
  ])('the link to %s says why it does not play', async (path, text) => {
    await app.startSecond([`ravelton://indycar/${path}`])
    const player = await app.waitForWindow(`/indycar/${path}`)
    await player.getByText(text).waitFor()
    await player.close()
  })

  // Comes last, because it takes away the sign-ins that the tests above share. Each platform is
  // signed out by itself.
  test.each(PLATFORMS)('$route asks again after a sign-out', async ({ route, group }) => {
    await app.mainPage.evaluate((name) => window.f1rv[name].signOut(), group)
    const page = await app.goTo(route)
    // A page that was already open starts afresh and has to find out that nobody is signed in.
    await page.reload()
    await page.getByText('Sign in to access content').waitFor()
  })
})

/**
 * Reads all log files anew at each call, so it can be polled. It joins them, as a secret could
 * turn up in any of them.
 */
async function readLogs(): Promise<string> {
  const files = await Array.fromAsync(glob(`${app.userDataDir}/logs/*.*`))
  return (await Promise.all(files.map((file) => readFile(file, 'utf8')))).join('\n')
}

/** The texts of each row's first cells. */
function readTable(page: Page, cellCount: number) {
  // All rows are read in one go inside the page, so they belong to the same moment. It doesn't
  // wait for rows: an empty table gives an empty list, and callers poll. The count is handed over
  // as an argument because the inner function can't see this scope.
  return page
    .locator('tbody tr')
    .evaluateAll(
      (rows, count) =>
        rows.map((row) => [...row.children].slice(0, count).map((cell) => cell.textContent)),
      cellCount,
    )
}
