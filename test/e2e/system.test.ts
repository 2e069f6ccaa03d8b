/*
 * Starts the app against a simulated weekend and checks what its shell does for the pages: request
 * headers, cookies, clipboard, windows, links and start-up. The tests act inside a page through
 * `window.f1rv` and then look at the outcome from outside, in the weekend's record of requests,
 * the clipboard, the open windows or the files on disk. Most share one signed-in app, so a zoom
 * factor or window left behind would reach the tests after them. The last two start an app of
 * their own, one because it relaunches and one because it has to start while a service is silent.
 */
import { existsSync } from 'node:fs'
import { mkdir, readFile } from 'node:fs/promises'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, onTestFinished, test } from 'vitest'
import { shellEntry } from '../../scripts/launch.ts'
import { testBuildDir } from '../../scripts/paths.ts'
import { ColorTheme } from '../../shared/config/enumerations.ts'
import { isValidInstallId } from '../../shared/installId.ts'
import type { ServiceName } from '../../weekend/frame/listen.ts'
import { startWeekend, type Weekend } from '../../weekend/weekend.ts'
import { type App, startApp } from '../support/app.ts'
import { readClipboardPicture } from '../support/clipboard.ts'
import { startSignedInApp } from '../support/signedInApp.ts'

/**
 * Set before the app starts, so that its first look at the maker's clock already shows the
 * difference.
 */
const SKEW_MS = 90_000

let weekend: Weekend
let app: App

beforeAll(async () => {
  weekend = await startWeekend()
  await weekend.control.setTimeSkew(SKEW_MS)
  app = await startSignedInApp({ weekend })
})

afterAll(async () => {
  await app?.stop()
  await weekend?.stop()
})

test("a page's requests reach each service with the headers that it expects, and can be read", async () => {
  const { streaming, sportAPI, sportWebsite, liveTiming, videoHosts, makerHosts } = weekend.services

  // Fetches from the page and returns the headers that arrived at the service. Reading the body is
  // part of the check, as it fails if the page isn't allowed to see the answer. Only the first
  // recorded request is used, so a second probe of the same service could return the old headers.
  async function probe(service: ServiceName, origin: string) {
    await app.mainPage.evaluate(
      async (url) => (await fetch(url, { credentials: 'include' })).text(),
      `${origin}/static/probe`,
    )
    const [request] = await weekend.control.getRequests({ service, path: 'probe' })
    // The shell can only empty a referrer or a cookie, not take the header away.
    return Object.fromEntries(Object.entries(request?.headers ?? {}).filter(([, value]) => value))
  }

  // Must come before the streaming probe, which expects this cookie last, behind the login
  // session. With `sameSite: 'none'` the browser may send it across sites.
  await app.mainPage.evaluate(() => cookieStore.set({ name: 'own', value: '1', sameSite: 'none' }))
  const referer = `${sportWebsite}/`
  expect(await probe('streaming', streaming)).toMatchObject({
    origin: streaming,
    referer,
    cookie: expect.stringMatching(/login-session=.*; own=1$/),
  })
  expect(await probe('timing', liveTiming)).toMatchObject({
    origin: sportWebsite,
    referer,
    authorization: expect.stringMatching(/^Bearer ./),
  })
  expect(await probe('makerReserve', `http://${makerHosts[0]}`)).toMatchObject({
    'user-agent': expect.stringMatching(/^rv\/v\d/),
    'x-requested-with': 'com.ravelton.app',
  })

  const video = await probe('video', `http://${videoHosts[0]}`)
  // The probe drops empty headers, so undefined here covers both a header that is missing and one
  // that was emptied.
  expect([video.origin, video.referer, video.cookie]).toEqual([streaming, referer, undefined])
  const api = await probe('sportAPI', sportAPI)
  expect([api.origin, api.referer, api.cookie]).toEqual([sportWebsite, undefined, undefined])
})

test("the timing service's cookie comes back, and its socket is opened as from the sport's website", async () => {
  const { liveTiming, sportWebsite } = weekend.services
  const probe = { service: 'timing', path: 'negotiation' } as const
  const headers = { 'set-cookie': 'balancer=1; Path=/' }
  // The fault serves to plant a cookie: one request is answered with status 200 and `set-cookie`.
  // It applies once, so the socket's request has to bring the cookie by itself.
  await weekend.control.addFault({ ...probe, type: 'refuse', status: 200, headers, times: 1 })

  await app.mainPage.evaluate(async (url) => {
    await fetch(url, { credentials: 'include' })
    const socket = new WebSocket(url.replace('https', 'wss'))
    // A socket that fails to open also fires `close`, so the service needn't accept it. Without
    // this wait the requests could be read before the handshake has arrived.
    await new Promise((resolve) => socket.addEventListener('close', resolve))
  }, `${liveTiming}/negotiation`)

  // The first request is the fetch that received the cookie, so it is skipped.
  const [, handshake] = await weekend.control.getRequests(probe)
  expect(handshake?.headers).toMatchObject({
    upgrade: 'websocket',
    origin: sportWebsite,
    cookie: expect.stringContaining('balancer=1'),
  })
})

test('a signed remote value shows in an open window at once', async () => {
  const page = app.mainPage
  const readBackground = () => page.evaluate(() => getComputedStyle(document.body).backgroundColor)
  const before = await readBackground()

  await weekend.control.setRemoteConfig({ override_config: { colorTheme: ColorTheme.LIGHT } })
  await page.evaluate(() => window.f1rv.config.updateOTA())

  await expect.poll(readBackground).not.toBe(before)
  const requests = await weekend.control.getRequests({ service: 'maker', path: 'ota-config' })
  // The newest request counts, as start-up may have made earlier ones.
  expect(requests.at(-1)?.url).toMatch(/f1tv_entitlement=PREMIUM$/)
})

test("a page learns how far the system clock is from the maker's", async () => {
  // A page that reports 89,600 ms is 400 ms off, which passes.
  const readErrorMs = async () =>
    Math.abs((await app.mainPage.evaluate(() => window.f1rv.clockOffset.get())) - SKEW_MS)
  await expect.poll(readErrorMs).toBeLessThan(1000)
})

test('screenshots of a page and of a zoomed element reach the clipboard, and a miss is reported', async () => {
  const page = app.mainPage
  await page.evaluate(async () => {
    // The size and the colour are what the check of the clipboard picture below relies on.
    const style = 'position:absolute;top:3000px;left:400px;width:200px;height:50px;background:#f00'
    document.body.insertAdjacentHTML('beforeend', `<div id="subject" style="${style}"></div>`)
    await window.f1rv.utils.screenshotToClipboard()
  })
  expect(await readClipboardPicture(page)).toMatchObject({ width: 1400 })

  // The pictures asked for below must keep their size in spite of the zoom.
  await setZoom(page, 1.5)
  const other = await app.openWindow('/live-timing/map')
  const captureBody = () => {
    document.body.style.minHeight = '50px'
    return window.f1rv.utils.screenshotElementToClipboard('body')
  }
  // Both windows capture at the same time, and neither may make the other fail.
  const captures = [page.evaluate(captureBody), other.evaluate(captureBody)]
  expect(await Promise.all(captures)).toEqual([true, true])
  await other.close()

  // An element that isn't there has to give false. A rejection would fail the whole `Promise.all`.
  const results = await page.evaluate(() =>
    Promise.all([
      window.f1rv.utils.screenshotElementToClipboard('#subject', { width: 100 }, 'png'),
      window.f1rv.utils.screenshotElementToClipboard('#absent'),
    ]),
  )
  expect(results).toEqual([true, false])
  // The box of 200 by 50, scaled to a width of 100, is 25 high. `isAllRed` shows that nothing
  // around it got into the picture.
  expect(await readClipboardPicture(page)).toEqual({ width: 100, height: 25, isAllRed: true })
  // Capturing must leave the user's zoom as it was.
  await expect.poll(() => page.evaluate(() => devicePixelRatio)).toBe(1.5)
  await setZoom(page, 1)
})

test('a page reaches the clipboard, its cookies, its window and facts of the system', async () => {
  const page = app.mainPage
  const answers = await page.evaluate(async () => {
    const { utils } = window.f1rv
    await cookieStore.set('probe', '1')
    // Counts the cookies by that name: 1 after setting it and 0 after removing it, hence `[1, 0]`
    // below.
    const readCookies = async () => (await utils.getCookies({ name: 'probe' }))?.length
    const cookies = [await readCookies()]
    await utils.removeCookie(location.origin, 'probe')
    cookies.push(await readCookies())

    await utils.copyToClipboard('copied')
    await utils.setWindowAlwaysOnTop(true, 'floating')
    await utils.setWindowOpacity(0.5)
    await utils.openChromeURI('https://example.test/')
    await utils.openChromeURI('chrome://version')
    localStorage.setItem('probe', '1')
    await utils.clearStorage()
    return {
      cookies,
      opacity: await utils.getWindowOpacity(),
      pointer: await utils.getCursorScreenPoint(),
      system: await utils.getSystemInfo(),
      secrets: await utils.getSecretStorage(),
      drm: await utils.getCDMInformation(),
    }
  })

  expect(answers).toMatchObject({
    cookies: [1, 0],
    opacity: 0.5,
    pointer: { x: expect.any(Number) },
    system: { platform: process.platform, currentThermalState: 'unknown' },
    secrets: { available: false },
    drm: { status: {} },
  })
  await expect.poll(() => page.evaluate(() => localStorage.getItem('probe'))).toBeNull()
  const internal = await app.waitForWindow(/^chrome:\/\/version/)
  expect(app.windows()).toHaveLength(2)
  await internal.close()
  // The browser lets only a focused page read the clipboard, and the other window had come in
  // between.
  await page.bringToFront()
  await expect.poll(() => page.evaluate(() => navigator.clipboard.readText())).toBe('copied')
})

test('links arrive from a second start and from a short link in the search box', async () => {
  const { running } = await weekend.control.getContent()
  // The second start hands its link over, and the window opens in the app that is already running.
  await app.startSecond(['ravo://app/live-timing/race-control'])
  await (await app.waitForWindow('/live-timing/race-control')).close()

  const search = app.mainPage.getByPlaceholder(/search/i)
  await search.fill(`${weekend.services.makerShortLinks}/go/f1tv/detail/${running.contentId}/race`)
  await search.press('Enter')
  await app.waitForWindow(`/content/${running.contentId}`)
})

test('a link on the command line is followed, and not again after the relaunch that it causes', async () => {
  const started = await startApp({ weekend, args: ['ravelton://app/reset-widevine'] })
  onTestFinished(() => started.stop())
  const drmFolder = join(started.userDataDir, 'shell/profile/WidevineCdm/broken')
  // Created before the question is answered, so that its absence at the end shows that the reset
  // deleted it.
  await mkdir(drmFolder, { recursive: true })

  const question = await started.waitForDialog()
  if (process.platform === 'linux') {
    // Every account can read this. `npm start` looks there for the script.
    const commandLine = await readFile(`/proc/${started.pid}/cmdline`, 'utf8')
    expect(commandLine).not.toContain('ravelton://')
    expect(commandLine).toContain(`node ${shellEntry(testBuildDir)} `)
  }
  // The choice is passed as a callback because it is what sets off the relaunch to be followed.
  await started.followRelaunch(() => question.choose('Reset Widevine and Restart App'))

  // With the link still among the arguments, the relaunched app would follow it again.
  const args = await started.mainPage.evaluate(() => window.f1rv.utils.getArgv())
  expect(args.join(' ')).not.toContain('ravelton://')
  expect(existsSync(drmFolder)).toBe(false)
  const stored = JSON.parse(await readFile(join(started.userDataDir, 'config.json'), 'utf8'))
  expect(isValidInstallId(stored.installId)).toBe(true)
})

test("the main window opens although the maker's service stays silent", async () => {
  await weekend.control.addFault({ service: 'maker', type: 'stall' })
  await weekend.control.addFault({ service: 'makerReserve', type: 'stall' })
  // The weekend is shared, so the faults must go even if the start fails.
  onTestFinished(() => weekend.control.clearFaults())

  // That this resolves at all is half of the test.
  const started = await startApp({ weekend })
  onTestFinished(() => started.stop())

  // The second host is asked after 35 s, so start-up hasn't waited for it.
  const asked = await weekend.control.getRequests({ service: 'makerReserve', path: 'ota-config' })
  expect(asked).toEqual([])
})

/** As the user's keys do, which a test can't press: through the shell's helper extension. */
async function setZoom(page: Page, factor: number): Promise<void> {
  // Without a helper the call is skipped, and the wait below then times out.
  const [helper] = page.context().serviceWorkers()
  await helper?.evaluate(`chrome.tabs.query({ url: 'http://localhost/*' })
    .then(([tab]) => chrome.tabs.setZoom(tab.id, ${factor}))`)
  // Compares the ratio with the factor itself, which holds on a display with a scale of 1.
  await page.waitForFunction((expected) => devicePixelRatio === expected, factor)
}
