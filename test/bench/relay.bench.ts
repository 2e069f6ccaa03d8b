/*
 * Times a live start under the default delay, from the command to the first status that is
 * connected and no longer buffering, with the relay and without it. Every start goes through the
 * same watcher and begins by stopping the feed, so the runs can follow each other in one app.
 */
import { F1_SERIES } from '../../shared/liveTiming/engineProtocol.ts'
import { startWeekend, type Weekend } from '../../weekend/weekend.ts'
import { startApp } from '../support/app.ts'
import { type Benchmark, median } from '../support/benchmark.ts'
import { type TimingWatcher, watchTiming } from '../support/timingWatcher.ts'
import { waitFor } from '../support/waitFor.ts'

const DEFAULT_DELAY_MS = 34_600
const STARTS_WITH_RELAY = 5

export const measure: Benchmark = async () => {
  const weekend = await startWeekend({ at: 'pitStop', timingAuthorisation: false })
  const app = await startApp({ weekend })
  try {
    const watcher = await watchTiming(app.mainPage)
    // The weekend writes its feed for the first subscriber, which isn't the application's time.
    await measureStart(weekend, watcher, true)
    const withRelayMs = []
    while (withRelayMs.length < STARTS_WITH_RELAY) {
      withRelayMs.push(await measureStart(weekend, watcher, true))
    }
    // The start without the relay is timed once, after the others. If it took 35,000 ms, the aim
    // of 0.08 would ask for less than 2800 ms with the relay.
    return [
      {
        subject: `from "start-live" to playing with the default delay, with the relay (median of ${STARTS_WITH_RELAY})`,
        measured: median(withRelayMs),
        against: 'the same without the relay',
        baseline: await measureStart(weekend, watcher, false),
        unit: 'ms',
        aimBelow: 0.08,
      },
    ]
  } finally {
    await app.stop()
    await weekend.stop()
  }
}

async function measureStart({ services }: Weekend, watcher: TimingWatcher, relayEnabled: boolean) {
  const series = F1_SERIES
  await watcher.command({ type: 'stop', series })
  await watcher.command({ type: 'set-user-delay', series, delayMs: DEFAULT_DELAY_MS })
  // The command's return isn't taken as the end of the feed; the status has to lose its mode
  // first.
  await waitFor('the feed to stop', async () => !(await watcher.readView()).status?.mode)
  // Throws away the statuses gathered so far. One of them could still say connected from the
  // previous run, and would end the new measurement before it began.
  await watcher.takeStatuses()

  const config = {
    liveFeedSource: `${services.liveTiming}/signalr`,
    f1LivetimingProxyBaseURL: services.f1LivetimingProxyBaseURL,
    liveTimingRelayBaseURL: services.liveTimingRelayBaseURL,
    timelineEngineEnabled: true,
    relayEnabled,
  }
  const startedAt = Date.now()
  await watcher.command({ type: 'start-live', series, config })
  const findPlaying = async () =>
    (await watcher.takeStatuses()).find(({ status }) => status.connected && !status.buffering)
  // The end is the time noted with the status, not the moment when polling found it, so the pause
  // between two polls adds nothing.
  const { at } = await waitFor('the feed to play', findPlaying)
  return at - startedAt
}
