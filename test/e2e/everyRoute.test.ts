import { readFile } from 'node:fs/promises'
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { defaultConfig } from '../../shared/config/defaultConfig.ts'
import { TIMING_PANELS } from '../../shared/timingPanels.ts'
import { SHOWCASE_DEFAULTS } from '../../weekend/showcase.ts'
import { startWeekend, type Weekend } from '../../weekend/weekend.ts'
import type { App } from '../support/app.ts'
import { ONBOARDED } from '../support/onboarded.ts'
import { startSignedInApp } from '../support/signedInApp.ts'
import { TIMING_WINDOW_CONFIG } from '../support/timingWindow.ts'

const ROUTE_TABLE = new URL('../../renderer/main_window/routing/routes.ts', import.meta.url)
const HOST_REPORTER = new URL('../support/reportHosts.ts', import.meta.url)
const THIS_MACHINE = /^(?:(?:\w+\.)?localhost|127\.0\.0\.1|)$/

const EVERY_FEATURE = {
  ...Object.fromEntries(
    Object.keys(defaultConfig)
      .filter((key) => /^experimental.*Enabled$/.test(key))
      .map((key) => [key, true]),
  ),
  ...SHOWCASE_DEFAULTS,
  environment: 'development',
}

const NOT_ONBOARDED = Object.fromEntries(Object.keys(ONBOARDED).map((key) => [key, undefined]))

let weekend: Weekend
let app: App

beforeAll(async () => {
  // Late enough for pit stops, incidents and deleted laps, so that every panel has something to draw.
  weekend = await startWeekend({ at: 'safetyCar' })
  app = await startSignedInApp({
    weekend,
    config: { ...TIMING_WINDOW_CONFIG, ...EVERY_FEATURE },
    env: { NODE_OPTIONS: `--import=${HOST_REPORTER}` },
  })
})
afterAll(async () => {
  await app?.stop()
  await weekend.stop()
})

test('every route opens without an error, and no request leaves this machine', async () => {
  const page = app.mainPage
  const context = page.context()
  const troubles: string[] = []
  const hosts = new Set<string>()
  let route = ''
  const addHost = (url: string) => hosts.add(new URL(url).hostname)
  context.on('request', (request) => request.url().startsWith('http') && addHost(request.url()))
  page.on('websocket', (socket) => addHost(socket.url()))
  context.on('weberror', (failure) => troubles.push(`${route}: ${failure.error().stack}`))
  context.on('console', (message) => {
    // An error boundary logs what it has caught with this field, and a code group with this text. The last one
    // is the browser's, for a script that our own policy refuses.
    const text = message.text()
    if (/errorInfo|Couldn't load a part|Content Security Policy/.test(text))
      troubles.push(`${route}: ${text}`)
  })

  const timing = await app.openWindow('/live-timing')
  await timing.locator('[data-driver]').first().waitFor({ timeout: 60_000 })
  const routes = await listRoutes()
  expect(routes.length).toBeGreaterThan(60)
  for (route of routes) {
    // A step of the onboarding that has been completed leads on at once.
    const isOnboarding = route.startsWith('/onboarding/')
    const change = isOnboarding ? NOT_ONBOARDED : ONBOARDED
    await page.evaluate((settings) => window.f1rv.config.update(settings), change)
    await open(page, route).catch((error) => troubles.push(`${route}: ${error.message}`))
  }

  for (const [, host = ''] of app.output().matchAll(/\[looked up\] (\S+)/g)) hosts.add(host)
  expect(app.output()).toContain('[looked up] localhost')
  expect(troubles).toEqual([])
  expect([...hosts].filter((host) => !THIS_MACHINE.test(host))).toEqual([])
}, 300_000)

/** The table's paths with their parameters filled in. A new parameter fails until it has a value here. */
async function listRoutes(): Promise<string[]> {
  const { recordedRace, meeting } = await weekend.control.getCalendar()
  const { contentId, meetingKey, sessionKey } = (await weekend.control.getContent()).recordedRace
  const values: Readonly<Record<string, string | number>> = {
    '/search': '/search?q=race',
    '/live-timing/replay/*': `/live-timing/replay/${recordedRace.path}`,
    '/nascar/live-timing/*': '/nascar/live-timing',
    '/play/*': `/play/${btoa(weekend.services.dashTestStream)}`,
    '/f1/videos/:id': '/f1/videos/1837200511',
    ':channelId': 1001,
    ':code': 'ABCD12345',
    ':contentId': contentId,
    ':handle': 'paddock',
    ':id': 'season-preview-home-viewers-only',
    ':meetingKey': meetingKey,
    ':pageId': 395,
    ':season': meeting.season,
    ':series': 'f1',
    ':sessionKey': sessionKey,
    ':slug': 'grand-prix-radio',
    ':videoId': 'abcdefghijk',
  }

  const table = (await readFile(ROUTE_TABLE, 'utf8')).split('const ROUTES')[1] ?? ''
  const routes = [...table.matchAll(/\[\s*'(\/[^']*)',/g)].map(([, path = '']) =>
    String(values[path] ?? path).replace(/:[a-z]\w+/gi, (name) => String(values[name] ?? name)),
  )
  expect(routes.filter((path) => /[:*]/.test(path))).toEqual([])
  // These two replace the feed that the panels read, so they come last.
  const startsFeed = (path: string) => /^\/live-timing(?:$|\/replay)/.test(path)
  return [...routes, ...TIMING_PANELS.map(({ route }) => route)].toSorted(
    (a, b) => Number(startsFeed(a)) - Number(startsFeed(b)),
  )
}

/** Goes to the route, and waits until its screen has stopped loading. */
async function open(page: Page, route: string): Promise<void> {
  await page.evaluate(async (hash) => {
    location.assign(hash)
    for (let frame = 0; frame < 3; frame++) await new Promise(requestAnimationFrame)
  }, `#${route}`)
  await page.waitForFunction(() => {
    const hasContent =
      document.body.textContent.trim() || document.querySelector('video, audio, img')
    return hasContent && !document.querySelector('.MuiCircularProgress-indeterminate')
  })
}
