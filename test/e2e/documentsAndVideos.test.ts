/*
 * Checks the official documents, the website's videos and the embedded players in one app that
 * starts signed out, against a weekend whose race stands still. The main page and its state are
 * shared, so order counts: some checks hold only because no earlier test has opened an external
 * address, loaded the player or signed in. After each test the faults are cleared and the other
 * windows closed. Later tests break single services on purpose and expect a message, or playback
 * that goes on regardless.
 */
import type { Page } from 'playwright-core'
import { afterAll, afterEach, beforeAll, describe, expect, test } from 'vitest'
import type { RequestPattern } from '../../weekend/frame/faults.ts'
import { startWeekend, type Weekend } from '../../weekend/weekend.ts'
import { type App, startApp } from '../support/app.ts'
import { ONBOARDED } from '../support/onboarded.ts'

/**
 * Longer than the 20 seconds that the message for a stalled request names; a shorter wait would
 * give up before that message could appear.
 */
const PATIENTLY = { timeout: 40_000 }
const [NEWEST_VIDEO, OTHER_VIDEO] = ['1837200511', '1837200510']

let weekend: Weekend
let app: App
let page: Page
let season: string

beforeAll(async () => {
  weekend = await startWeekend({ speed: 0 })
  // The app is configured with the weekend's own seasons, and the first of them is the one that
  // headings and routes below expect.
  const fiaSeasons = await weekend.control.getDocumentSeasons()
  season = String(fiaSeasons[0])
  app = await startApp({ weekend, config: { ...ONBOARDED, fiaSeasons } })
  page = app.mainPage
  await page.getByText('To get started, sign in').waitFor()
})
afterEach(async () => {
  await weekend.control.clearFaults()
  for (const other of app.windows()) if (other !== page) await other.close()
})
afterAll(async () => {
  await app?.stop()
  await weekend.stop()
})

async function paste(link: string): Promise<void> {
  await page.getByPlaceholder('Search or open link...').fill(link)
  await page.keyboard.press('Enter')
}

async function expectPlaying(player: Page): Promise<void> {
  // A page without a video element yet reads as 0, so the poll goes on instead of failing.
  const readTime = () => player.evaluate(() => document.querySelector('video')?.currentTime ?? 0)
  await expect.poll(readTime, PATIENTLY).toBeGreaterThan(0.3)
}

describe('official documents', () => {
  test('a misspelt word finds a document, whose preview is a PDF until it closes', async () => {
    await app.goTo('/fia/documents')
    await page.getByRole('heading', { name: `FIA Documents F1 ${season}` }).waitFor()
    // The list must be complete before the filter is used, or the single hit below could come from
    // a list still loading.
    await expect.poll(() => page.getByText(/Entry List/).count()).toBe(2)

    await page.getByLabel('Filter documents').fill('unsave')
    await page.getByRole('option', { name: 'unsafe' }).click()
    await expect.poll(() => page.getByText(/^Doc \d/).count()).toBe(1)
    await page.getByText(/Unsafe release/).click()

    const src = String(await page.locator('iframe').getAttribute('src'))
    expect(src).toMatch(/^blob:.*#toolbar=0&navpanes=0&view=FitV$/)
    // A blob address resolves only for the origin that made it, so the fetch runs inside the page.
    // It is called twice: while the preview is open it gives the type, and after closing it must
    // fail because the blob has been released.
    const readType = () =>
      page.evaluate(async (blob) => (await fetch(blob)).headers.get('content-type'), src)
    expect(await readType()).toBe('application/pdf')
    await page.getByText('Download PDF').click()
    // The whole list is compared, so nothing earlier in this app may have opened an external
    // address.
    await expect
      .poll(() => app.openedExternally())
      .toEqual([expect.stringMatching(`^${weekend.services.fiaWebsite}/.*/unsafe-release.pdf`)])

    await page.keyboard.press('Escape')
    await page.locator('iframe').waitFor({ state: 'detached' })
    await expect(readType()).rejects.toThrow()
  })

  test('a document that is no PDF says so, and no frame of the page shows another site', async () => {
    await app.goTo('/fia/documents')
    // The page is shared with the test before, whose filter would leave only the unsafe release in
    // the list.
    await page.getByLabel('Filter documents').fill('')
    await page.getByText(/Media Schedule/).click()
    await page.getByText("The document isn't a PDF").waitFor()
    await page.getByRole('button', { name: 'Close', exact: true }).click()

    // Adds a foreign frame by hand and waits for its load event, so that the request check below
    // doesn't run too early. The clean-up removes the first iframe in the document, so no preview
    // may be open at this point.
    await page.evaluate(
      (src) =>
        new Promise((onload) => {
          document.body.append(Object.assign(document.createElement('iframe'), { src, onload }))
        }).then(() => document.querySelector('iframe')?.remove()),
      `${weekend.services.twitchWebsite}/framed`,
    )
    expect(await weekend.control.getRequests({ service: 'twitchWebsite' })).toEqual([])
  })

  test("the timing window's header lists the documents of the session's season", async () => {
    await page.evaluate(() =>
      window.f1rv.config.update({ telemetryShowPopoutWindowDialogOnStart: false }),
    )
    // The app started signed out, and nothing later signs out again, so the tests after this one
    // run with the premium account.
    await page.evaluate(
      ({ login, password }) => window.f1rv.f1tvAuth.signInWithCredentials(login, password),
      weekend.accounts.premium,
    )
    const timing = await app.openWindow(
      '/live-timing/replay/2025/2025-07-06_British_Grand_Prix/2025-07-06_Race/',
    )
    await timing.getByRole('button', { name: 'FIA Documents' }).click(PATIENTLY)
    await timing.getByText(/Unsafe release/).waitFor()
  })
})

describe("the website's videos", () => {
  test('can be paged through and played, and only then load the player', async () => {
    await app.goTo('/f1/videos')
    const cards = page.locator('main a[href^="#/f1/videos/"]')
    await expect.poll(() => cards.count()).toBe(24)
    await page.getByLabel('Next page').click()
    // Two full pages have the same number of cards, so the count can't show that the page has
    // turned. The enabled Previous button does.
    await page.getByRole('button', { name: 'Previous page', disabled: false }).waitFor()
    await page.getByLabel('Next page').click()
    await expect.poll(() => cards.count()).toBe(12)
    expect(await page.getByLabel('Next page').isDisabled()).toBe(true)
    await page.getByRole('tab', { name: 'Must See' }).click()
    await expect.poll(() => cards.count()).toBe(9)

    // Looks through the rules of every style sheet for the player's class prefix. The first call
    // must give false, which holds only while no earlier test has played a video in this page.
    const hasPlayerStyles = () =>
      page.evaluate(() =>
        [...document.styleSheets].some((sheet) =>
          [...sheet.cssRules].some(({ cssText }) => cssText.includes('.shaka-')),
        ),
      )
    expect(await hasPlayerStyles()).toBe(false)
    await cards.first().click()
    await expectPlaying(page)
    expect(await hasPlayerStyles()).toBe(true)
    await page.getByRole('heading', { name: /^Must see/ }).waitFor()
    await expect.poll(() => cards.count()).toBe(4)
  })

  test('open from a pasted link, once the service knows the video', async () => {
    const linkTo = (id: string) => `${weekend.services.sportWebsite}/en/latest/video.a-b.${id}.html`
    // The service knows no video 7, so a well-formed link still ends in the message. The next link
    // differs only in its id and has to work.
    await paste(linkTo('7'))
    await page.getByText('Failed to load video from URL').waitFor()
    await paste(linkTo(NEWEST_VIDEO))
    await page.getByRole('heading', { name: /^Race highlights/ }).waitFor()
    await expectPlaying(page)

    await page.getByText('Copy Ravelton link').click()
    await expect
      .poll(() => page.evaluate(() => navigator.clipboard.readText()))
      .toBe(`${weekend.services.makerShortLinks}/go/app/f1/videos/${NEWEST_VIDEO}`)
    // The next page brings its own search box, and what is typed into the old one is lost.
    await app.goTo('/fia/documents')
    await page.getByRole('heading', { name: /^FIA Documents/ }).waitFor()
  })
})

describe('embeds', () => {
  const waitForPlayer = (embed: Page, id: string) =>
    embed.frameLocator('iframe').getByText(`plays "${id}"`).waitFor()

  test.each([
    ['https://www.twitch.tv/paddock', 'twitch', 'paddock'],
    ['https://youtu.be/a1_B-c', 'youtube', 'a1_B-c'],
  ])('%s plays in a window of its own, which follows its route', async (link, site, id) => {
    await paste(link)
    const embed = await app.waitForWindow(`/${site}/${id}`)
    await waitForPlayer(embed, id)
    // Changing the hash inside the embed must swap the player without a new window. The void keeps
    // the location object out of the result that evaluate sends back.
    await embed.evaluate((hash) => void Object.assign(location, { hash }), `/${site}/other`)
    await waitForPlayer(embed, 'other')
  })

  test("a site's script reaches nothing of the application, nor does its pop-up", async () => {
    const ours = page.url().split('#')[0]
    const { twitchWebsite, makerWebsite } = weekend.services
    await app.goTo('/twitch/paddock')
    // The main page itself must not stay on the embed's route: it returns home while the player
    // gets its own window.
    await page.waitForURL(/#\/home$/)
    const embed = await app.waitForWindow(/\/twitch#/)
    await waitForPlayer(embed, 'paddock')
    // Runs inside the embed's window. A relative address asks the embed's own port, which answers
    // 404 for the application's page, while the application's address must fail as a fetch
    // altogether.
    const found = await embed.evaluate(async (address = '') => {
      const read = (url: string) =>
        fetch(url).then(
          ({ status }) => status,
          () => 'refused',
        )
      const globals = ['f1rv', 'RV_SERVICES'].filter((name) => name in window)
      return { globals, ownPort: await read('/main_window'), ourPort: await read(address) }
    }, ours)
    expect(found).toEqual({ globals: [], ownPort: 404, ourPort: 'refused' })

    await embed.evaluate((address) => void window.open(address), `${twitchWebsite}/login`)
    const popUp = await app.waitForWindow(/\/login$/)
    // Splitting gives one piece more than there are matches: two refusals in the output make three
    // pieces, hence the 1 taken off.
    const countRefusals = () => app.output().split('[embeds] refused').length - 1
    const openedBefore = app.openedExternally().length
    for (const guest of [embed, popUp]) {
      for (const address of [`${ours}#/settings`, 'ravelton://app/live-timing']) {
        // Each address is tried twice, as a new window and as a navigation, so the count has to
        // grow by at least 2 before the next address is tried.
        const before = countRefusals()
        await guest.evaluate((url) => {
          window.open(url)
          location.href = url
        }, address)
        await expect.poll(countRefusals).toBeGreaterThanOrEqual(before + 2)
      }
      await guest.evaluate((url) => void window.open(url), `${makerWebsite}/outside`)
    }
    // Earlier tests have opened external addresses too, so only those added since count. Embed and
    // pop-up each opened one, which makes two equal entries.
    await expect
      .poll(() => app.openedExternally().slice(openedBefore))
      .toEqual(Array(2).fill(`${makerWebsite}/outside`))
    // No attempt may have added a window or moved one elsewhere: just the pop-up, the main page
    // and the embed remain.
    expect(
      app
        .windows()
        .map((one) => new URL(one.url()).pathname)
        .sort(),
    ).toEqual(['/login', '/main_window', '/twitch'])
  })
})

test.each([
  [{ type: 'refuse', status: 403 }, /403|Forbidden|Error code/],
  [{ type: 'stall' }, /didn't answer within 20 seconds|doesn't answer/],
] as const)(
  'with the fault %j, every service ends in a message',
  async (fault, message) => {
    // Each case pairs the requests to break with the route that depends on them. The faults add up
    // and stay in force until the test ends.
    const cases: [RequestPattern, route: string][] = [
      [{ service: 'documentMirror' }, '/fia/documents'],
      [{ service: 'maker', path: '/documents/f2/' }, `/fia/documents/f2/${season}`],
      [{ service: 'videoAssets', path: 'limit=' }, '/f1/videos'],
      [{ service: 'clipPlayback', path: NEWEST_VIDEO }, `/f1/videos/${NEWEST_VIDEO}`],
      [{ service: 'clipMedia' }, `/f1/videos/${OTHER_VIDEO}`],
    ]
    const pages: Page[] = []
    // All windows are opened before any message is awaited, so their waits overlap. One after
    // another, five stalls of 20 seconds would take 100 seconds.
    for (const [pattern, route] of cases) {
      await weekend.control.addFault({ ...pattern, ...fault })
      const opened = await app.openWindow(route)
      // The list itself comes from elsewhere and still loads; the broken service is asked only
      // when a document is opened.
      if (pattern.service === 'documentMirror') await opened.getByText(/Unsafe release/).click()
      pages.push(opened)
    }
    for (const opened of pages) {
      await opened.getByRole('alert').filter({ hasText: message }).waitFor(PATIENTLY)
      const spinners = opened.locator('[role=progressbar], .MuiSkeleton-root')
      await expect.poll(() => spinners.count()).toBe(0)
    }
    // This is the F2 window. Its fault matches only the F2 path, so switching to the other series
    // must recover while the fault is still active.
    await pages[1]?.getByRole('tab', { name: 'f1' }).click()
    await pages[1]?.getByText(/Unsafe release/).waitFor()
  },
  150_000,
)

test('a video plays although its details are refused', async () => {
  // Refuses every request for the details, yet the heading and the stream must still arrive.
  await weekend.control.addFault({ service: 'videoAssets', type: 'refuse', status: 500 })
  const video = await app.openWindow(`/f1/videos/${OTHER_VIDEO}`)
  await video.getByText('Failed to get video assets: Internal Server Error').waitFor()
  await video.getByRole('heading', { name: /^Ride with/ }).waitFor()
  await expectPlaying(video)
})
