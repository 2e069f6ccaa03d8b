/*
 * Compares the app's two player routes with a plain page that runs the player package alone on the
 * same live feeds: time to the first frame, memory and processor time, and dropped frames. A
 * script injected into new pages notes the first frame, and every comparison of the two sides
 * waits for that note before it goes on. The feeds are made in full beforehand, so that neither
 * side pays for that. The live sync is compared once, ahead of the loop over the routes.
 */
import { setTimeout as sleep } from 'node:timers/promises'
import type { Page } from 'playwright-core'
import type { PlayerType } from '../../shared/config/enumerations.ts'
import { sum } from '../../shared/numbers.ts'
import { FEEDS } from '../../weekend/video/feeds.ts'
import { startWeekend } from '../../weekend/weekend.ts'
import type { App } from '../support/app.ts'
import { type Benchmark, type Comparison, measureInTurns } from '../support/benchmark.ts'
import { startSignedInApp } from '../support/signedInApp.ts'
import { waitFor } from '../support/waitFor.ts'
import { compareLiveSync } from './players/liveSync.ts'
import { makeFeed } from './players/makeFeed.ts'
import { readPageProcessCosts } from './players/pageProcesses.ts'
import { getPlainPageAddress, installPlainPage } from './players/plainPage.ts'

/**
 * The main page holds the time of the last click, and a player's page holds the time of its first
 * frame. Both stay undefined until then.
 */
declare global {
  interface Window {
    clickedAtTs?: number
    firstFrameTs?: number
  }
}

/** The addresses of the same live feeds, in Ravelton's player and on the plain page. */
type Addresses = Readonly<Record<'ravelton' | 'plain', readonly string[]>>

// Node runs this file as it is, and can't load an enumeration.
const PAGES = [
  ['commercial' as PlayerType, '/player'],
  ['open' as PlayerType, '/player-v2'],
] as const

const FIRST_FRAME_ROUNDS = 7
const SETTLING_MS = 5000
const COSTS_MS = 20_000
const DROPPED_FRAMES_MS = 25_000
const AGAINST = 'plain pages of the player package'

export const measure: Benchmark = async () => {
  const weekend = await startWeekend()
  const app = await startSignedInApp({ weekend })
  const { mainPage } = app
  const removePlainPage = await installPlainPage(
    await mainPage.evaluate(() => window.f1rv.config.get()),
  )
  try {
    const { contentId } = (await weekend.control.getContent()).running
    // The plain page is handed nothing but a manifest address and the engine settings, so
    // encrypted feeds are left out.
    const channelIds = FEEDS.filter(({ isEncrypted }) => !isEncrypted)
      .map(({ channelId }) => channelId)
      .slice(0, 10)
    const streams = await Promise.all(
      channelIds.map((channelId) =>
        weekend.control.getStream({ isLive: true, channelId, format: 'hls' }),
      ),
    )
    const plain = streams.map(({ url }) => getPlainPageAddress(url))

    // An init script reaches only documents that load after this call, so it has to be in place
    // before the first player opens.
    await mainPage.context().addInitScript(noteFirstFrame)
    // Only the hash changes, so the document stays loaded, and so do the listener and the link
    // that addPlainLink puts into it.
    await mainPage.evaluate((id) => location.assign(`#/content/${id}`), contentId)
    await Promise.all(streams.map(({ url }) => makeFeed(url)))
    await addPlainLink(mainPage, plain[0])

    const comparisons = [await compareLiveSync(app, contentId)]
    for (const [playerType, route] of PAGES) {
      // The first-frame comparison clicks the feed's own link and so depends on this setting. The
      // other two name the route in the address.
      await mainPage.evaluate((change) => window.f1rv.config.update(change), { playerType })
      const ravelton = channelIds.map((channelId) => `#${route}/${contentId}/${channelId}`)
      const ofPage = [
        await compareFirstFrame(app),
        ...(await compareCosts(app, { ravelton, plain })),
        await compareDroppedFrames(app, { ravelton, plain }),
      ]
      comparisons.push(...ofPage.map((one) => ({ ...one, subject: `${route}: ${one.subject}` })))
    }
    return comparisons
  } finally {
    await removePlainPage()
    await app.stop()
    await weekend.stop()
  }
}

async function addPlainLink(mainPage: Page, address: string | undefined): Promise<void> {
  await mainPage.evaluate((href) => {
    // Capturing on the window runs ahead of the handlers on the link itself, so their work is part
    // of the measured time.
    addEventListener('click', () => Object.assign(window, { clickedAtTs: Date.now() }), true)
    const link = { href, target: '_blank', textContent: 'Plain page' }
    const style = 'position: fixed; top: 0; z-index: 9999'
    document.body.append(Object.assign(document.createElement('a'), link, { style }))
  }, address)
}

async function compareFirstFrame(app: App): Promise<Comparison> {
  const { mainPage } = app

  async function timeClick(name: RegExp): Promise<number> {
    await mainPage.getByRole('link', { name }).click()
    // This matches both player routes and also the plain page, whose address ends in
    // "#/player/plain".
    const page = await app.waitForWindow(/#\/player/)
    const firstFrameTs = await waitForFirstFrame(page)
    await page.close()
    // The two times come from different pages, which is why both use Date.now(): performance.now()
    // counts from each page's own start. A click at 5000 and a frame at 5800 give 800 ms.
    return firstFrameTs - Number(await mainPage.evaluate(() => window.clickedAtTs))
  }

  return {
    subject: 'from the click on a feed to its first frame',
    against: AGAINST,
    unit: 'ms',
    aimBelow: 2,
    ...(await measureInTurns(
      FIRST_FRAME_ROUNDS,
      () => timeClick(/^International/),
      () => timeClick(/^Plain page/),
    )),
  }
}

async function compareCosts(app: App, { ravelton, plain }: Addresses): Promise<Comparison[]> {
  async function measureFour(addresses: readonly string[]) {
    // Both readings are taken while the players are open and settled, so their start isn't part of
    // the processor time.
    const { before, after } = await withPlayers(app, addresses.slice(0, 4), async () => {
      const before = await readPageProcessCosts(app.mainPage)
      await sleep(COSTS_MS)
      return { before, after: await readPageProcessCosts(app.mainPage) }
    })
    // The players' processes are those that end with them.
    const own = await waitFor("the end of the players' processes", async () => {
      const left = await readPageProcessCosts(app.mainPage)
      // Processes that the app keeps for itself are still listed after the windows close, and so
      // drop out here.
      const ended = [...after].filter(([id]) => !left.has(id))
      return ended.length === 4 && ended
    })
    // Memory is the state at the second reading, while processor time is a difference: 9000 ms
    // after 3000 ms counts as 6000. A process without a first reading turns the sum into NaN
    // instead of adding its whole life to it.
    return {
      memory: sum(own.map(([, costs]) => costs.memoryMegabytes)),
      cpu: sum(own.map(([id, costs]) => costs.cpuMs - (before.get(id)?.cpuMs ?? Number.NaN))),
    }
  }

  // The elements are awaited in order, so the plain players open only after the app's own have
  // closed, and the two sides don't compete for the processor.
  const [ours, theirs] = [await measureFour(ravelton), await measureFour(plain)]
  const compare = (cost: 'memory' | 'cpu', subject: string, unit: string): Comparison => ({
    subject,
    measured: ours[cost],
    against: AGAINST,
    baseline: theirs[cost],
    unit,
    aimBelow: 1.2,
  })
  return [
    compare('memory', 'memory of the page processes of four players', 'MB'),
    compare('cpu', `their processor time in ${COSTS_MS / 1000} s`, 'ms'),
  ]
}

async function compareDroppedFrames(app: App, { ravelton, plain }: Addresses): Promise<Comparison> {
  // The browser counts dropped frames from the start of a video. Going from 12 to 15 in the
  // interval therefore gives 3, and drops during the start are left out.
  async function countDropped(pages: readonly Page[]): Promise<number> {
    const before = await readDroppedFrames(pages)
    await sleep(DROPPED_FRAMES_MS)
    return (await readDroppedFrames(pages)) - before
  }
  return {
    subject: `frames that ten players drop in ${DROPPED_FRAMES_MS / 1000} s`,
    measured: await withPlayers(app, ravelton, countDropped),
    against: AGAINST,
    baseline: await withPlayers(app, plain, countDropped),
    unit: 'frames',
    aimBelow: 1,
    mayEqualAim: true,
  }
}

/** Runs `observe` once all have played for a while, and closes them afterwards. */
async function withPlayers<Result>(
  app: App,
  addresses: readonly string[],
  observe: (pages: readonly Page[]) => Promise<Result>,
): Promise<Result> {
  const pages: Page[] = []
  // One after the other, because a new window is recognised as the one that is neither the main
  // page nor already in the list. Two opening at once could not be told apart.
  for (const address of addresses) {
    // Without void, evaluate would try to send the opened window back as its result.
    await app.mainPage.evaluate((url) => void window.open(url), address)
    const page = await waitFor('a player', () =>
      app.windows().find((one) => one !== app.mainPage && !pages.includes(one)),
    )
    await waitForFirstFrame(page)
    pages.push(page)
  }
  await sleep(SETTLING_MS)
  const result = await observe(pages)
  await Promise.all(pages.map((page) => page.close()))
  // Their processes end a little later.
  await sleep(1000)
  return result
}

/** Runs in every page before its own scripts. */
function noteFirstFrame(): void {
  // The function travels to the page as source text, so it can use nothing from the module around
  // it.
  function onLoadStart({ target }: Event): void {
    if (!(target instanceof HTMLVideoElement)) return
    target.requestVideoFrameCallback(() => {
      // A video that loads again fires loadstart again, and the first time has to stay.
      window.firstFrameTs ??= Date.now()
    })
  }
  // Media events don't bubble, so a listener on the window sees them only while capturing.
  addEventListener('loadstart', onLoadStart, true)
}

function waitForFirstFrame(page: Page): Promise<number> {
  return waitFor('the first frame', () => page.evaluate(() => window.firstFrameTs))
}

async function readDroppedFrames(pages: readonly Page[]): Promise<number> {
  const read = (video: HTMLVideoElement) => video.getVideoPlaybackQuality().droppedVideoFrames
  // The locator is strict: a page with no video or with two makes the reading fail.
  return sum(await Promise.all(pages.map((page) => page.locator('video').evaluate(read))))
}
