import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { F1_SERIES as series } from '../../shared/liveTiming/engineProtocol.ts'
import { FEED_LEAD_MS } from '../../weekend/session/calendar.ts'
import { startWeekend, type Weekend } from '../../weekend/weekend.ts'
import { type App, startApp } from '../support/app.ts'
import { ONBOARDED } from '../support/onboarded.ts'
import { raceInState, raceInTruth } from '../support/timingTruth.ts'
import { type TimingWatcher, watchTiming } from '../support/timingWatcher.ts'
import { waitFor } from '../support/waitFor.ts'

const DELAY_MS = 2000
const PATIENCE = { timeout: 90_000 }

let weekend: Weekend
let app: App
let watcher: TimingWatcher

beforeAll(async () => {
  weekend = await startWeekend({ speed: 30, timingAuthorisation: false })
  app = await startApp({ weekend, config: ONBOARDED })
  watcher = await watchTiming(await app.openWindow('/live-timing/race-control'))
})
afterAll(async () => {
  await app?.stop()
  await weekend.stop()
})

const feedConfig = () => ({
  liveFeedSource: `${weekend.services.liveTiming}/signalr`,
  f1LivetimingProxyBaseURL: weekend.services.f1LivetimingProxyBaseURL,
})

/** Gives the first status that windows hear afterwards, and how long that took. */
async function killEngine() {
  const pid = app
    .output()
    .match(/(?<=engine started \(pid )\d+/g)
    ?.at(-1)
  await watcher.takeStatuses()
  const killedAt = Date.now()
  process.kill(Number(pid), 'SIGKILL')
  const { at, status } = await waitFor('a status', async () => (await watcher.takeStatuses())[0])
  return { status, afterMs: at - killedAt }
}

test('live timing says at once that it connects, then is right, with its laps and its delay', async () => {
  await watcher.command({ type: 'start-live', series, config: feedConfig() })
  await watcher.command({ type: 'set-user-delay', series, delayMs: DELAY_MS })
  const lapsSoFar = await waitFor('lap times', async () => {
    const { LapTimeSeries = {} } = (await watcher.readView()).state
    return Object.keys(LapTimeSeries).length > 15 && LapTimeSeries
  })

  const { status, afterMs } = await killEngine()
  expect(status).toMatchObject({ connected: false, bufferingPhase: 'connecting' })
  expect(afterMs).toBeLessThan(2000)

  const view = await vi.waitFor(async () => {
    const read = await watcher.readView()
    expect(read.status).toEqual({ mode: 'live', connected: true, buffering: false })
    const truth = await weekend.control.getTruthAtWallTime(read.clock?.offset ?? 0)
    expect(raceInState(read.state)).toEqual(raceInTruth(truth))
    return read
  }, PATIENCE)
  expect(view).toMatchObject({ state: { LapTimeSeries: lapsSoFar }, delay: DELAY_MS })
})

test('a replay goes on at its place, with its pause and its speed', async () => {
  await weekend.control.setSpeed(0)
  const { recordedRace } = await weekend.control.getCalendar()
  await watcher.command({
    type: 'start-replay',
    series,
    sessionPath: recordedRace.path.slice(0, -1),
    config: feedConfig(),
  })
  await expect.poll(watcher.readStatus, PATIENCE).toMatchObject({ mode: 'replay', connected: true })

  const sessionMs = await weekend.control.findMoment('virtualSafetyCar')
  const place = { paused: true, speed: 2, offset: FEED_LEAD_MS + sessionMs }
  const race = raceInTruth(await weekend.control.getTruth(sessionMs, 'race'))
  const isAtPlace = () =>
    vi.waitFor(async () => {
      const { status, clock, state } = await watcher.readView()
      expect({ status, clock }).toMatchObject({ status: { connected: true }, clock: place })
      expect(raceInState(state)).toEqual(race)
    }, PATIENCE)
  await watcher.command({ type: 'replay-pause', series })
  await watcher.command({ type: 'replay-set-rate', series, rate: place.speed })
  await watcher.command({ type: 'replay-seek', series, toTs: place.offset })
  await isAtPlace()

  expect((await killEngine()).status).toMatchObject({ connected: false, buffering: true })
  await isAtPlace()
})
