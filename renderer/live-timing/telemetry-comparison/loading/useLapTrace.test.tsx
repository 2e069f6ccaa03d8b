/*
 * Runs useLapTelemetry and two useLapTrace hooks as one mounted unit against a fake engine behind
 * the bridge, with fake timers standing in for real time. The tests change the engine's answers or
 * the hook's props, let time pass, and then read the status, the trace and the number of trace
 * queries. Counting queries shows what is shared or cached, and comparing trace objects by
 * identity shows whether the state was replaced. Time has to be advanced after a change that needs
 * a new answer, since answers arrive asynchronously.
 */
import { act, renderHook } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { LTEngineChannel } from '../../../../shared/ipc/ltEngine.ts'
import type { SeriesClock } from '../../../../shared/liveTiming/clock.ts'
import { LAPS_POLL_MS } from '../../../../shared/liveTiming/traceRefresh.ts'
import { installBridge } from '../../../../test/support/pages.tsx'
import type { LapSketch } from '../../../../test/support/sketchedLaps.ts'
import { sketchLapAnswer } from '../../../../test/support/sketchedLaps.ts'
import { useLapTelemetry } from './useLapTelemetry.ts'
import { useLapTrace } from './useLapTrace.ts'

const FINISHED_LAP = 7
const OPEN_LAP = 8
const STEP_MS = 50
const RECORD = { startTs: 0, endTs: 80_000 }

// Date is faked along with the timers, so the systemTime that watch() puts into the clock is the
// same in each run.
beforeEach(() => void vi.useFakeTimers({ now: 1_750_000_000_000 }))
afterEach(() => void vi.useRealTimers())

/** In short steps, since React runs the effects of a step only when that has ended. */
async function advance(ms: number): Promise<void> {
  // A remainder still costs a whole step: 120 ms would advance by 150.
  for (let left = ms; left > 0; left -= STEP_MS)
    await act(() => vi.advanceTimersByTimeAsync(STEP_MS))
}

/** Two sides on one lap of a replay, with an engine whose answers the test can change. */
async function watch(lap: number, clockChange: Partial<SeriesClock> = {}) {
  const engine = {
    ingestedTs: 900_000,
    isDown: false,
    sketch: {} as LapSketch,
    provisional: false,
    traceQueries: 0,
  }
  installBridge({
    answers: {
      [LTEngineChannel.TELEMETRY]: (_series, _ts, query) => {
        // An undefined answer plays the engine that can't be reached, for the lap list as well as
        // for traces.
        if (engine.isDown) return undefined
        if (query.kind === 'trace') {
          engine.traceQueries++
          return {
            ...sketchLapAnswer({ lap: query.lap, ...engine.sketch }),
            provisional: engine.provisional,
          }
        }
        // Only laps 7 and 8 are listed, 8 as the open one. Laps 6 and 9 therefore don't exist for
        // the hook, and wasDriven decides their status.
        const laps = [{ ...RECORD, lap: FINISHED_LAP }]
        const drivers = [{ driverNumber: '44', laps, open: { ...RECORD, lap: OPEN_LAP } }]
        return { ingestedTs: engine.ingestedTs, catchingUp: false, drivers }
      },
    },
  })
  const clock: SeriesClock = {
    mode: 'replay',
    speed: 1,
    paused: true,
    systemTime: Date.now(),
    offset: 900_000,
    startTime: 0,
    ...clockChange,
  }
  // The hook callback reads this variable instead of taking props, so change() has to assign it
  // before it rerenders.
  let props = { clock, sessionKey: 'qualifying', lap, wasDriven: false }
  const view = renderHook(() => {
    const telemetry = useLapTelemetry(props.clock, props.sessionKey)
    // The other side stays on the finished lap throughout; its state isn't returned. It shows up
    // only in the query count.
    useLapTrace(telemetry, '44', FINISHED_LAP, true)
    return { ...useLapTrace(telemetry, '44', props.lap, props.wasDriven), telemetry }
  })
  function change(next: Partial<typeof props>): void {
    props = { ...props, ...next }
    view.rerender()
  }
  await advance(1000)
  // Counts from the initial clock, so two seeks don't add up, and a clock set through change() is
  // replaced.
  const seekBy = (ms: number) => change({ clock: { ...clock, offset: clock.offset + ms } })
  return { ...view, engine, change, seekBy }
}

type Watched = Awaited<ReturnType<typeof watch>>

test.each<[name: string, event: (watched: Watched) => unknown, isFetchedAgain: boolean]>([
  ['a seek forwards', ({ seekBy }) => seekBy(60_000), false],
  ['a seek back', ({ seekBy }) => seekBy(-1000), true],
  ['a rebuilt store', ({ engine }) => engine.ingestedTs--, true],
  ['another session', ({ change }) => change({ sessionKey: 'race' }), true],
])(
  'a finished lap is fetched once for both sides; after %s, again: %s',
  async (_name, event, isFetchedAgain) => {
    const watched = await watch(FINISHED_LAP)
    const { engine, result } = watched
    expect(engine.traceQueries).toBe(1)
    const before = result.current.trace

    // The new answer has to differ, because isSameState keeps the old trace object when a refetch
    // brings the same lap with the same samples.
    engine.sketch = { apexKph: 70 }
    event(watched)
    // A lowered ingestedTs reaches the hooks only with the next lap list, so the wait covers a
    // whole poll.
    await advance(LAPS_POLL_MS)
    expect(result.current.status).toBe('ready')
    expect(result.current.trace !== before).toBe(isFetchedAgain)
  },
)

test.each<[name: string, clock: Partial<SeriesClock>, fetches: number]>([
  ['not at all while paused', {}, 0],
  ['four times a second', { paused: false }, 8],
  ['at most ten times a second', { paused: false, speed: 8 }, 20],
])(
  'a running lap is fetched %s, and an unchanged answer changes nothing',
  async (_name, clock, fetches) => {
    const { engine, result, unmount } = await watch(OPEN_LAP, clock)
    const before = result.current.trace
    // Leaves out the queries of the first load. In the 2000 ms that follow, 8 fetches mean one
    // every 250 ms and 20 mean one every 100 ms.
    engine.traceQueries = 0
    await advance(2000)
    expect(engine.traceQueries).toBe(fetches)
    expect(result.current.trace).toBe(before)

    unmount()
    // A refresh timer or poll that outlives the component would be counted here.
    expect(vi.getTimerCount()).toBe(0)
  },
)

test('a provisional lap is fetched until it is final', async () => {
  const { engine, result, change } = await watch(FINISHED_LAP, { paused: false })
  engine.provisional = true
  // The finished lap is already cached as final. Another session forces a new fetch, which then
  // gets the provisional answer.
  change({ sessionKey: 'race' })
  await advance(1000)
  expect(result.current.trace?.provisional).toBe(true)

  engine.provisional = false
  await advance(500)
  engine.traceQueries = 0
  await advance(2000)
  expect([result.current.trace?.provisional, engine.traceQueries]).toEqual([undefined, 0])
})

test('without answers the laps stay and the trace is missing; a lap not yet driven is unavailable', async () => {
  const { engine, result, change } = await watch(OPEN_LAP, { paused: false })
  engine.isDown = true
  await advance(LAPS_POLL_MS)
  // The lap list is kept, so the lap still exists, and "missing" comes from the fetch that brought
  // no trace.
  expect(result.current).toMatchObject({
    status: 'missing',
    telemetry: { available: false, laps: { catchingUp: false } },
  })

  engine.isDown = false
  await advance(500)
  expect(result.current.status).toBe('ready')
  change({ lap: OPEN_LAP + 1 })
  expect(result.current.status).toBe('unavailable')
})

test("a lap that was driven is missing when the engine doesn't list it, as after a lost connection", async () => {
  const { result, change } = await watch(FINISHED_LAP - 1)
  expect(result.current.status).toBe('unavailable')
  change({ wasDriven: true })
  expect(result.current.status).toBe('missing')
})
