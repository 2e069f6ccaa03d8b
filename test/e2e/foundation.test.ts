/*
 * Checks the frame around the pages: window sizes and reuse, what is handed to the operating
 * system, the local HTTP interface, stored settings and the end of all processes. The cases depend
 * on their order. The early ones close the windows they open, because later ones count windows or
 * expect the main one alone, and the last case needs the two windows that the case before it
 * leaves open.
 */
import { once } from 'node:events'
import { readFile } from 'node:fs/promises'
import { get, type IncomingMessage } from 'node:http'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import manifest from '../../package.json' with { type: 'json' }
import { ColorTheme } from '../../shared/config/enumerations.ts'
import { startWeekend, type Weekend } from '../../weekend/weekend.ts'
import { type App, startApp } from '../support/app.ts'

// One application for the whole file: the cases follow a user from the first start to the last window.
let weekend: Weekend
let app: App

beforeAll(async () => {
  weekend = await startWeekend()
  app = await startApp({ weekend })
})

afterAll(async () => {
  // The optional calls matter when beforeAll fails halfway, since afterAll still runs then.
  await app?.stop()
  await weekend?.stop()
})

const sizeOf = (page: Page) => page.evaluate(() => [outerWidth, outerHeight])
const colorSchemeOf = (page: Page) =>
  page.evaluate(() => getComputedStyle(document.documentElement).colorScheme)
/**
 * void drops the window handle, which evaluate would otherwise try to send back as its result.
 */
const open = (address: string) => app.mainPage.evaluate((url) => void window.open(url), address)

test('the main window opens, knows its addresses and has the bridge', async () => {
  const { mainPage } = app
  await expect.poll(() => sizeOf(mainPage)).toEqual([1200, 1000])
  expect(await mainPage.evaluate(() => window.f1rv.appInfo.getAppVersion())).toBe(manifest.version)
  // Given as a string, the expression is evaluated in the page's global scope; its value is JSON
  // text, hence the parse.
  expect(JSON.parse(await mainPage.evaluate('RV_SERVICES'))).toEqual(weekend.services)
})

test('a script that an outside text brings into a page never runs', async () => {
  const ran = await app.mainPage.evaluate(async () => {
    const box = document.createElement('div')
    // Script elements set through innerHTML don't run, so two other ways are tried: a javascript:
    // address in a frame, and the error handler of an image that can't load. Either would leave
    // its name in window.ran.
    box.innerHTML = `<iframe src="javascript:void (parent.ran = 'frame')"></iframe>
      <img src="data:," onerror="window.ran = 'handler'">`
    document.body.append(box)
    // Both would run some time after the append, and no event tells that nothing happened, so the
    // test waits a fixed time.
    await new Promise((resolve) => setTimeout(resolve, 500))
    box.remove()
    return Reflect.get(window, 'ran')
  })
  expect(ran).toBeUndefined()
})

test.each([
  ['/live-timing/race-control', 1000, 400],
  ['/live-timing/map', 800, 800],
  ['/player/1000000001', 720, 405],
])('%s opens in a window of %i by %i', async (route, width, height) => {
  const page = await app.openWindow(route)
  await expect.poll(() => sizeOf(page)).toEqual([width, height])
  await page.close()
})

test('live timing and its replay share one window, also when asked for twice at once', async () => {
  await app.mainPage.evaluate(() => {
    // Both calls are made in one go, so the second comes before the first window can have loaded.
    window.open('#/live-timing')
    window.open('#/live-timing')
  })
  const timing = await app.waitForWindow('/live-timing')

  await open('#/live-timing/replay/1/2')

  // toBe compares identity: the replay must arrive in the very same page, not in a new window with
  // the same address.
  expect(await app.waitForWindow('/live-timing/replay/1/2')).toBe(timing)
  expect(app.windows()).toHaveLength(2)
  await timing.close()
})

test('other sites open outside, and nothing else reaches the operating system', async () => {
  // Comes first on purpose: had it been passed on, it would stand ahead of the two expected
  // addresses and the list below could never match.
  await open('ms-settings:privacy')
  await open('https://other.example/opened')
  // This navigates the main window itself instead of opening another, so its own address is
  // checked below too.
  await app.mainPage.evaluate(() => location.assign('https://other.example/followed'))

  await expect
    .poll(() => app.openedExternally())
    .toEqual(['https://other.example/opened', 'https://other.example/followed'])
  expect(app.windows().map((page) => new URL(page.url()).pathname)).toEqual(['/main_window'])
})

test('the local interface answers this machine, and refuses a foreign host name', async () => {
  const baseUrl = await app.mainPage.evaluate(() => window.f1rv.api.getBaseURL())
  const address = new URL('/api/v1/app/version', baseUrl)
  // Connects to the right address and port, and only the Host header names another machine, so the
  // name alone must cause the refusal.
  const foreign = get(address, { headers: { host: `other.example:${address.port}` } })
  const [refusal] = (await once(foreign, 'response')) as [IncomingMessage]

  // resume() discards the body, which frees the connection, and returns the same message.
  expect(refusal.resume().statusCode).toBe(403)
  expect(await (await fetch(address)).json()).toMatchObject({ version: manifest.version })
})

test('a setting changed in one window shows in the others and survives a restart', async () => {
  const other = await app.openWindow('/search')
  // Waiting for dark first makes sure that the light seen later is a change.
  await expect.poll(() => colorSchemeOf(app.mainPage)).toBe('dark')

  await other.evaluate((colorTheme) => window.f1rv.config.update({ colorTheme }), ColorTheme.LIGHT)
  await expect.poll(() => colorSchemeOf(app.mainPage)).toBe('light')

  await app.restart()
  await expect.poll(() => colorSchemeOf(app.mainPage)).toBe('light')
  const stored = JSON.parse(await readFile(join(app.userDataDir, 'config.json'), 'utf8'))
  expect(stored.colorTheme).toBe('light')
})

test('a second start ends by itself, and the running one shows its main window again', async () => {
  await app.openWindow('/search')
  // The search window stays open, so the application keeps running without its main window.
  await app.mainPage.close()
  await expect.poll(() => app.windows()).toHaveLength(1)

  expect(await app.startSecond()).toBe(0)

  await expect.poll(() => Promise.all(app.windows().map(sizeOf))).toContainEqual([1200, 1000])
  expect(app.windows()).toHaveLength(2)
})

test('closing the last window ends every process, with the log written', async () => {
  const [first, last] = app.windows()
  // The path has to be asked for now, because no window is left to answer after the last one
  // closes.
  const logPath = (await first?.evaluate(() => window.f1rv.logs.getInfo()))?.mainLogPath ?? ''
  await first?.close()
  await last?.evaluate(() => {
    console.info('[playback-health] the last line')
    // Awaiting an answer over the bridge keeps the window open for a round trip after the line was
    // logged.
    return window.f1rv.appInfo.getAppVersion()
  })
  await last?.close()

  expect(await app.ended).toBe(0)
  // The exit code covers one process only, so the whole group is polled for remaining children.
  await expect.poll(() => hasProcesses(app.pid)).toBe(false)
  expect(await readFile(logPath, 'utf8')).toContain('[playback-health] the last line')
})

function hasProcesses(groupId: number): boolean {
  try {
    // Signal 0 sends nothing and only tests for existence, and a negative number addresses a
    // process group. With no such group the call throws, which counts as no processes. The
    // application must therefore lead a group under its own process id.
    return process.kill(-groupId, 0)
  } catch {
    return false
  }
}
