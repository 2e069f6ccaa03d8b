/*
 * Opens onboard camera windows of the app against a weekend that the tests control, and compares
 * what the pages show with what that weekend knows to be true. One weekend and one app serve all
 * the tests, and after each test every window but the main page and the health player is closed.
 * The health player is opened and cut off during setup, and only the last test looks at what came
 * of it, in the log file. Functions handed to a page run there, so they can use nothing from this
 * module.
 */
import { readFile } from 'node:fs/promises'
import type { Page } from 'playwright-core'
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest'
import { invariant } from '../../shared/invariant.ts'
import { gearAt } from '../../weekend/session/feed/telemetry.ts'
import { startWeekend, type Weekend } from '../../weekend/weekend.ts'
import type { App } from '../support/app.ts'
import { CAMERAS, openCamera, showSpeedometer } from '../support/onBoard.ts'
import { readPicture } from '../support/picture.ts'
import { startSignedInApp } from '../support/signedInApp.ts'
import { CHANNELS, openTiming, readTiming, SYNC_CONFIG } from '../support/syncedWindows.ts'

declare global {
  interface Window {
    /**
     * Exists only in pages that loaded after `noteAudioContexts` was registered as an init script.
     */
    audioContexts: AudioContext[]
  }
}

const camera = CAMERAS[2]
invariant(camera, 'The weekend has no third camera')
/**
 * Meant for polls that wait on playback or on car data; both come with a delay of seconds.
 */
const PATIENTLY = { timeout: 40_000 }
/** Car data come in batches, and are played out a second behind their average lateness. */
const MAX_PLAY_OUT_LAG_MS = 4000
/**
 * With the lag above, each reading of the dial is compared with 4000 / 100 = 40 samples of the
 * truth.
 */
const TRUTH_STEP_MS = 100

let weekend: Weekend
let app: App
let healthPlayer: Page

beforeAll(async () => {
  weekend = await startWeekend({ exactFrames: true })
  app = await startSignedInApp({
    weekend,
    config: { ...SYNC_CONFIG, playbackHealthLogging: true, playerVolumeBoostEnabled: true },
  })
  // An init script runs in pages that load after this call, before their own scripts. It therefore
  // has to be registered before the first player opens.
  await app.mainPage.context().addInitScript(noteAudioContexts)
  // A summary takes half a minute, so this player runs beside the other tests.
  const { running } = await weekend.control.getContent()
  healthPlayer = await openCamera(app, `/player-v2/${running.contentId}/${CHANNELS.ahead}`)
  // A wait during a seek is no stall. Seeking by hand takes the player away from the latency
  // tracker, which would otherwise seek ahead on a busy machine.
  await healthPlayer.keyboard.press('ArrowLeft')
  // The cut below has to hit a player that is really playing, or its wait would be part of
  // starting up. The timer replaces Playwright's default of checking on each animation frame.
  await healthPlayer.waitForFunction(hasPlayedSteadily, undefined, { ...PATIENTLY, polling: 100 })
  // The path names this channel's segments only, so the cut leaves the streams of the other tests
  // alone.
  const path = `/${CHANNELS.ahead}/.*m4s`
  await weekend.control.addFault({ service: 'video', path, type: 'cut' })
})

afterEach(async () => {
  // Runs after a failed test too, so a window left open by one test can't disturb the next.
  const others = app.windows().filter((page) => page !== app.mainPage && page !== healthPlayer)
  await Promise.all(others.map((page) => page.close()))
})

afterAll(async () => {
  // If setup failed half-way, either variable may still be unset. The app goes first, so that it
  // doesn't run on without its servers.
  await app?.stop()
  await weekend?.stop()
})

/**
 * Replaces the page's AudioContext by a subclass that adds every new instance to a list. The list
 * belongs to the document: it survives a change of the address's hash, but a reload starts an
 * empty one.
 */
function noteAudioContexts(): void {
  window.audioContexts = []
  // The `extends` clause is evaluated before the assignment, so this class extends the browser's
  // own and not itself.
  window.AudioContext = class extends AudioContext {
    constructor(options?: AudioContextOptions) {
      super(options)
      window.audioContexts.push(this)
    }
  }
}

/**
 * True once one unbroken played range reaches from more than 1.5 s before the position to within
 * 0.1 s of it. At position 100, a range from 98.2 to 99.95 is enough, but one that starts at 99 is
 * not.
 */
function hasPlayedSteadily(): boolean {
  const video = document.querySelector('video')
  if (!video || video.seeking) return false
  const { played, currentTime } = video
  // After a seek, the position lies in no range until playback has gone on.
  return Array.from({ length: played.length }, (_, index) => index).some(
    (index) => played.start(index) < currentTime - 1.5 && played.end(index) > currentTime - 0.1,
  )
}

/**
 * The title must match exactly, and the value is the `dd` right behind it. Reading waits for the
 * row to appear, so the debug panel has to be opened first, with the key "d".
 */
const readDebugRow = (page: Page, title: string) =>
  page.locator(`dt:text-is("${title}") + dd`).textContent()

/** The speed on the dial, if the car had it just before the timing's playhead and the gear fits. */
async function readTrueSpeed(page: Page, getSpeedAt: (ms: number) => Promise<unknown>) {
  // Dial and playhead are read at the same time, because both move on while the test looks.
  const [texts, { seconds }] = await Promise.all([
    page.locator('[data-reading]').allTextContents(),
    readTiming(app, weekend),
  ])
  // The second reading is skipped. With no readings at all the speed is 0, which counts below as
  // no true speed.
  const [speed = 0, , gear] = texts.map(Number)
  // Rounds up to a whole step, then goes back from there. At 12.34 s the last step is 124, so the
  // samples run from 12,400 ms down to 8,500 ms.
  const lastStep = Math.ceil((seconds * 1000) / TRUTH_STEP_MS)
  const speeds = await Promise.all(
    Array.from({ length: MAX_PLAY_OUT_LAG_MS / TRUTH_STEP_MS }, (_, back) =>
      getSpeedAt((lastStep - back) * TRUTH_STEP_MS),
    ),
  )
  return speed > 0 && speeds.includes(speed) && gear === gearAt(speed) ? speed : undefined
}

/** Three different readings in a row must be true, which a frozen or unrelated dial can't do. */
async function expectTrueDial(page: Page, kind?: 'race'): Promise<void> {
  // Successive polls look at overlapping stretches of time, so the answers are kept by their
  // millisecond. A car missing from the truth is stored as undefined, which is why `has` decides
  // and not the value.
  const truths = new Map<number, number | undefined>()
  async function getSpeedAt(ms: number): Promise<number | undefined> {
    if (!truths.has(ms)) {
      const { cars } = await weekend.control.getTruth(ms, kind)
      // The check at the top of the module doesn't narrow the type inside a function declaration,
      // hence the `?.`.
      truths.set(ms, cars.find(({ number }) => number === camera?.driver.number)?.speedKph)
    }
    return truths.get(ms)
  }

  // A set, so a dial that stands still counts once. Readings of 280, 280, 284 and then an untrue
  // one give sizes of 1, 1, 2 and 0.
  const trueSpeeds = new Set<number>()
  await expect
    .poll(async () => {
      const speed = await readTrueSpeed(page, getSpeedAt)
      if (speed) trueSpeeds.add(speed)
      else trueSpeeds.clear()
      return trueSpeeds.size
    }, PATIENTLY)
    .toBeGreaterThanOrEqual(3)
}

test('live, two cameras of one driver show the car on either engine, also once the first is closed', async () => {
  const { contentId } = (await weekend.control.getContent()).running
  const first = await openCamera(app, `/player/${contentId}/${camera.channelId}`)
  await first.mouse.move(100, 100)
  // No timing window is open yet, so the page has no car data: the button is there but disabled,
  // and the header is missing.
  await first.getByRole('button', { name: 'Speedometer', disabled: true }).waitFor()
  expect(await first.locator('[data-driver]').count()).toBe(0)

  await openTiming(app)
  const second = await openCamera(app, `/player-v2/${contentId}/${camera.channelId}`)
  for (const page of [second, first]) await showSpeedometer(page)
  await first.locator(`[data-driver="${camera.driver.number}"]`).waitFor()
  await expectTrueDial(first)
  // Both windows show the same car. Closing one must not end the data of the other, so the second
  // dial has to prove itself again afterwards.
  await first.close()
  await expectTrueDial(second)
})

test('in a replay the header follows the playhead, and gives way to the plain one on request', async () => {
  const { contentId } = (await weekend.control.getContent()).recordedRace
  const timing = await openTiming(app, (await weekend.control.getCalendar()).recordedRace.path)
  const page = await openCamera(app, `/player-v2/${contentId}/${camera.channelId}`)
  await showSpeedometer(page)
  await timing.evaluate(() => {
    window.f1rv.ltEngine.command({ type: 'replay-seek', series: 'f1', toTs: 1_117_000 })
    window.f1rv.ltEngine.command({ type: 'replay-play', series: 'f1' })
  })
  // The kind makes the truth come from the recorded race. Without it, the dial would be compared
  // with the default session.
  await expectTrueDial(page, 'race')

  await page.keyboard.press('t')
  await page.locator('[data-driver]').waitFor({ state: 'detached' })
  await page.getByText(camera.driver.tla, { exact: true }).waitFor()
})

test('the radio gate opens for the voice, closes after it, and leaves no audio context behind', async () => {
  const { contentId } = (await weekend.control.getContent()).recordedRace
  const page = await openCamera(app, `/player-v2/${contentId}/${camera.channelId}`)
  // This key also unmutes.
  await page.keyboard.press('Equal')
  // It is enough that the element exists; by default Playwright would wait for it to be visible.
  await page.getByTitle(/^Volume \d+% \(boosted\)$/).waitFor({ state: 'attached' })
  await page.keyboard.press('d')
  await page.keyboard.press('Shift+R')
  const gateSwitch = page.getByRole('switch', { name: 'Radio gate' })
  await gateSwitch.check()
  await page.keyboard.press('Escape')

  const readGate = () => readDebugRow(page, 'radioGate')
  // The gain stands at the end of the row, so this waits until it has come down to 0.10, and not
  // just until the state's name changes.
  await expect.poll(readGate, PATIENTLY).toMatch(/^closed .* gain 0\.10$/)
  // The driver speaks for the first two seconds of every ten.
  await page.locator('video').evaluate((video: HTMLVideoElement) => {
    // Half a second before the driver speaks from 20 s to 22 s. The gate can thus be seen opening
    // at the voice and closing after it.
    video.currentTime = 19.5
  })
  await expect.poll(readGate, PATIENTLY).toMatch(/^open .* gain 1\.00$/)
  await page.locator('[data-radio-active="true"]').waitFor()
  await expect.poll(readGate, PATIENTLY).toMatch(/^closed/)

  // Closing the dialog of a gate that is off removes the processor, and opening it makes a new one.
  await page.keyboard.press('Shift+R')
  await gateSwitch.uncheck()
  // The dialog is open here, and an even number of presses leaves it open: it closes 20 times and
  // opens 20 times.
  for (let press = 0; press < 40; press++) await page.keyboard.press('Shift+R')
  // With the gate off, the sound passes at full gain whether or not anyone speaks, so the state's
  // name is left out of the pattern.
  await expect.poll(readGate, PATIENTLY).toMatch(/gain 1\.00$/)
  await page.keyboard.press('Shift+R')
  await page.keyboard.press('Shift+R')
  // Changing the hash keeps the document and with it the list of audio contexts, while the player
  // gives way to an error.
  await page.evaluate(() => location.assign('#/play/nothing'))
  await page.getByText('Error loading video source').waitFor()
  // One entry means that all that opening and closing made do with a single context. Closing a
  // context is asynchronous, so the state is polled.
  await expect
    .poll(() => page.evaluate(() => window.audioContexts.map(({ state }) => state)))
    .toEqual(['closed'])
})

test('pasted addresses play, a live HLS playlist grows, and an unplayable source says so', async () => {
  const { url } = await weekend.control.getStream({
    isLive: true,
    channelId: CHANNELS.main,
    format: 'hls',
  })
  const page = await openCamera(app, `/play/${btoa(url)}?targetLatency=12`)
  await page.keyboard.press('d')
  expect(await readDebugRow(page, 'targetLatency')).toBe('12.00')
  const [start, end] = [
    await readDebugRow(page, 'seekRange.start'),
    await readDebugRow(page, 'seekRange.end'),
  ]
  // The end must move by more than 4 s while the start, compared as text below, stays put. A
  // sliding window would move both.
  await expect
    .poll(async () => Number(await readDebugRow(page, 'seekRange.end')), PATIENTLY)
    .toBeGreaterThan(Number(end) + 4)
  expect(await readDebugRow(page, 'seekRange.start')).toBe(start)

  // The route also takes an encoded object that names address and type. Here the type is wrong on
  // purpose: an HLS playlist announced as DASH can't be parsed.
  const unplayable = btoa(JSON.stringify({ src: url, mimeType: 'application/dash+xml' }))
  await page.evaluate((source) => location.assign(`#/play/${source}`), unplayable)
  await page.getByText('Something went wrong during playback').waitFor()
  // This address goes in unencoded. A picture afterwards shows that the same page recovers from
  // the error before it.
  await page.evaluate(
    (address) => location.assign(`#/play/${address}`),
    weekend.services.dashTestStream,
  )
  await readPicture(page)

  // Stays on the host of the stream, so the weekend's video service logs the request and it can be
  // counted below.
  const missing = new URL('/missing', url).href
  await page.evaluate((address) => location.assign(`#/play/${address}`), missing)
  await page.getByText('Something went wrong during playback').waitFor()
  const requests = await weekend.control.getRequests({ service: 'video', path: '^/missing' })
  // The engine asks for the type with HEAD and then with GET, but repeats neither.
  expect(requests.length).toBeLessThanOrEqual(2)
})

test('GP Radio plays, and says so when the station is unknown or its stream fails', async () => {
  // Set before the window opens, so that the first attempt to play already fails.
  await weekend.control.addFault({ service: 'radio', path: 'live', type: 'refuse', status: 503 })
  const page = await app.openWindow('/radio-player/grand-prix-radio')
  await page.getByText("This station can't be played").waitFor()
  await weekend.control.clearFaults('radio', 'live')
  await page.getByRole('button', { name: 'Try again' }).click()
  const audio = page.locator('audio')
  const readPosition = () => audio.evaluate(({ currentTime }: HTMLAudioElement) => currentTime)
  // An advancing position shows that sound is really played, which the absence of an error would
  // not.
  await expect.poll(readPosition, PATIENTLY).toBeGreaterThan(0.2)

  // The focused element toggles by itself, so with the page's own key it would go on playing.
  await audio.focus()
  await page.keyboard.press('Space')
  await expect.poll(() => audio.evaluate(({ paused }: HTMLAudioElement) => paused)).toBe(true)

  await page.evaluate(() => location.assign('#/radio-player/another'))
  await page.getByText("This station wasn't found").waitFor()
})

test('the cut that emptied a live buffer is in the log file as a network stall', async () => {
  const { mainLogPath } = await app.mainPage.evaluate(() => window.f1rv.logs.getInfo())
  const readLog = () => readFile(mainLogPath ?? '', 'utf8')
  // Waits longer than the other polls, as a summary takes half a minute to appear. "stalls 0
  // decode 1 network" matches and "stalls 1 decode 0 network" does not: the count before "network"
  // must not be zero.
  await expect
    .poll(readLog, { timeout: 70_000, interval: 500 })
    .toMatch(/\[playback-health\] 1033 F1 LIVE: latency .* stalls \d+ decode [1-9]\d* network/)
})
