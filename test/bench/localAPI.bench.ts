/*
 * Compares the processor time that the app's process spends on a local API request with what a
 * bare node:http server spends on sending the same value. The app is paused late in a recorded
 * race, the answers are fetched once and handed to a forked child, and then both processes get the
 * same requests in turns. The pause has to come before the copy, or the state would move on and
 * the two sides would serialise different values.
 */
import { fork } from 'node:child_process'
import { once } from 'node:events'
import pidusage from 'pidusage'
import { overlayLiveTimingTopics } from '../../shared/liveTiming/overlayTopics.ts'
import { startWeekend } from '../../weekend/weekend.ts'
import type { App } from '../support/app.ts'
import { type Benchmark, type Comparison, measureInTurns } from '../support/benchmark.ts'
import { connectAPI } from '../support/localAPI.ts'
import { startSignedInApp } from '../support/signedInApp.ts'
import { openTiming } from '../support/syncedWindows.ts'
import { TIMING_WINDOW_CONFIG } from '../support/timingWindow.ts'
import { waitFor } from '../support/waitFor.ts'

const ROUNDS = 5
/** The system counts processor time in steps of 10 ms, so a round has to take many of them. */
const REQUESTS = [
  {
    name: "the overlay's topics by REST",
    path: `/api/v2/live-timing/state/${overlayLiveTimingTopics}`,
    count: 1000,
    aimBelow: 1.3,
  },
  { name: 'the whole state', path: '/api/v2/live-timing/state', count: 30, aimBelow: 1.15 },
  {
    name: "the overlay's topics by GraphQL",
    path: '/api/graphql',
    body: { query: `{ f1LiveTimingState { ${overlayLiveTimingTopics} } }` },
    count: 1000,
    aimBelow: 2.2,
  },
]

export const measure: Benchmark = async () => {
  const weekend = await startWeekend()
  const app = await startSignedInApp({ weekend, config: TIMING_WINDOW_CONFIG })
  const bare = fork(`${import.meta.dirname}/localAPI/bareServer.ts`, { serialization: 'advanced' })
  try {
    const api = connectAPI(app)
    await pauseLateInRace(app, (await weekend.control.getCalendar()).recordedRace.path)

    const values: Record<string, unknown> = {}
    // The child looks values up by request.url, so the key has to be the very path that is fetched
    // later.
    for (const { path, body } of REQUESTS) values[path] = (await api.request(path, body)).body
    bare.send(values)
    // The child listens on a free port and reports its address once the server is up, so no
    // request can come too early.
    const [{ port }] = await once(bare, 'message')

    const comparisons: Comparison[] = []
    for (const request of REQUESTS) {
      const kilobytes = Math.round(JSON.stringify(values[request.path]).length / 1000)
      comparisons.push({
        subject: `the main process's CPU time for ${request.name} (${kilobytes} kB)`,
        against: 'bare node:http with the same values',
        unit: 'ms',
        aimBelow: request.aimBelow,
        ...(await measureInTurns(
          ROUNDS,
          () => measureCpuMs(app.pid, api.origin, request),
          () => measureCpuMs(bare.pid ?? Number.NaN, `http://localhost:${port}`, request),
        )),
      })
    }
    return comparisons
  } finally {
    pidusage.clear()
    bare.kill()
    await app.stop()
    await weekend.stop()
  }
}

async function pauseLateInRace(app: App, archivePath: string): Promise<void> {
  const api = connectAPI(app)
  const timing = await openTiming(app, archivePath)
  await timing.getByRole('button', { name: 'Pause', exact: true }).press('Enter')
  await timing.getByRole('slider', { name: 'Position' }).press('End')
  await waitFor('the last laps', async () => {
    const { CurrentLap, TotalLaps } = await api.read('/api/v1/live-timing/LapCount')
    // With 50 laps this holds from lap 46 on, since 45 is not above 45.
    return CurrentLap > 0.9 * TotalLaps
  })
}

async function measureCpuMs(
  pid: number,
  origin: string,
  { path, body, count }: (typeof REQUESTS)[number],
): Promise<number> {
  // Without a body this is undefined, and fetch sends a plain GET.
  const init = body && {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify(body),
  }
  const before = await pidusage(pid)
  // One request at a time, with the answer read to its end, so that sending the whole body counts
  // too.
  for (let sent = 0; sent < count; sent++) await (await fetch(origin + path, init)).arrayBuffer()
  // The counter runs over the life of the process, so the difference belongs to this round: 400 ms
  // for 1000 requests is 0.4 ms each.
  return ((await pidusage(pid)).ctime - before.ctime) / count
}
