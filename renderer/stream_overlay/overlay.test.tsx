/*
 * Renders the overlay's routes against a fake server and fake timers, and checks the texts, marks
 * and request counts that come out. `open` sets the server's answer and mounts a route, `serve`
 * changes the answer and lets one polling interval pass, and `field` builds a state for the given
 * cars. Time moves only when a test advances it, which makes the counts and durations exact.
 */
import { ThemeProvider } from '@mui/material/styles'
import { act, cleanup, render } from '@testing-library/react'
import { MemoryRouter } from 'react-router'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { F1LiveTimingState, TimingLine } from '../../shared/liveTiming/state.ts'
import { getTheme } from '../main_window/kit/theme.ts'
import { StreamOverlayRoutes } from './StreamOverlayRoutes.tsx'

// Returns an array without a ref, so no row is animated while the tests move the time.
vi.mock('@formkit/auto-animate/react', () => ({ useAutoAnimate: () => [undefined] }))

/**
 * In the header test this is 10.5 seconds after the clock's `Utc`. Of 12:34 that leaves 12:23.5,
 * which is shown as 12:24.
 */
const TRACK_TIME = Date.parse('2025-08-02T14:10:10.500Z')

/** What the server answers; without a state it refuses. */
let served: F1LiveTimingState | undefined
/**
 * Counts the requests for the state alone, since some pages poll the clock as well.
 */
let stateRequests: number

beforeEach(() => {
  vi.useFakeTimers()
  stateRequests = 0
  vi.stubGlobal('fetch', async (path: string) => {
    const isClock = path.endsWith('/clock')
    if (!isClock) stateRequests++
    // The copy makes each answer a new object, as parsed JSON would be.
    const body = structuredClone(isClock ? { paused: true, trackTime: TRACK_TIME } : served)
    return { ok: served !== undefined, json: async () => body }
  })
})
// Unmounting comes first, so that the polling loops are told to stop before the real timers and
// `fetch` return.
afterEach(() => {
  cleanup()
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

/**
 * Runs inside `act`, so that state set on the way is rendered before the next check.
 */
const pass = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms))
const texts = (selector: string) =>
  [...document.querySelectorAll(selector)].map((one) => one.textContent)

async function open(route: string, state: F1LiveTimingState | undefined, columns = 'driver_tag') {
  served = state
  // The columns are read from the page's own address, which `MemoryRouter` does not touch, so they
  // must be there before rendering.
  history.replaceState(null, '', `?columns=${columns}`)
  render(
    <ThemeProvider theme={getTheme('dark')}>
      <MemoryRouter initialEntries={[route]}>
        <StreamOverlayRoutes />
      </MemoryRouter>
    </ThemeProvider>,
  )
  // Lets the first answers arrive without reaching the next poll.
  await pass(0)
}

async function serve(state: F1LiveTimingState | undefined) {
  served = state
  await pass(300)
}

/**
 * Gives every car an entry in all four topics that the full table requires; `session` adds fields
 * beside the lines.
 */
function field(Lines: Record<string, TimingLine>, session = {}): F1LiveTimingState {
  const each = <Entry,>(entry: Entry) =>
    Object.fromEntries(Object.keys(Lines).map((key) => [key, entry]))
  return {
    TimingData: { Lines, ...session },
    DriverList: each({ Tla: 'VAR' }),
    TimingAppData: { Lines: each({}) },
    TimingStats: { Lines: each({}) },
  }
}

test('failures neither slow the polling down nor clear the screen, and leaving ends it', async () => {
  await open('/p1/timing-tower', undefined)
  await pass(60_000)
  // One request on mounting and one every 300 ms: 1 + 60,000 / 300 = 201.
  expect([document.body.textContent, stateRequests]).toEqual(['Loading...', 201])

  await serve(field({ 7: { Line: 3 } }))
  await serve(undefined)
  expect(document.body.textContent).toBe('3VAR')

  cleanup()
  await pass(3000)
  // The two calls of `serve` added one request each. Had the loop gone on, the last 3000 ms would
  // have added ten more.
  expect(stateRequests).toBe(203)
})

test('missing values are dashes, and a warning sign goes once the cell can be drawn again', async () => {
  await open(
    '/',
    field({ 7: {} }),
    'last_lap_time,best_lap_time,sector_2_time,stops,tire_age,position_diff',
  )
  expect(texts('td')).toEqual(['—', '—', '—', '?', '?', 'N/A'])

  const withSector = (Value: unknown) =>
    field({ 7: { Sectors: { 1: { Value: Value as string } } } })
  // A number in place of text makes this cell fail to draw, and only this cell shows the sign.
  await serve(withSector(27))
  expect(texts('td')[2]).toBe('⚠️')
  await serve(withSector('27.066'))
  expect(texts('td')[2]).toBe('27.066')
})

test('a change of position is marked for four seconds from the last change', async () => {
  const marker = () => document.querySelector('[data-marker]')?.getAttribute('data-marker')
  await open('/', field({ 7: { Position: '10' } }))
  expect(marker()).toBeUndefined()

  await serve(field({ 7: { Position: '9' } }))
  await pass(3000)
  await serve(field({ 7: { Position: '2' } }))
  // The first change is now 3000 + 300 + 3600 = 6900 ms old and the second 3600 ms, so the mark is
  // still there only if the second restarted the timer. Another 600 ms makes 4200, past the limit
  // of 4000.
  await pass(3600)
  expect(marker()).toBe('up')
  await pass(600)
  expect(marker()).toBeUndefined()
  await serve(field({ 7: { Position: '3' } }))
  expect(marker()).toBe('down')
})

test.each([
  [undefined, []],
  [1, ['16VAR']],
  [2, ['11VAR', '16VAR']],
  [3, ['11VAR', '16VAR']],
])('the elimination zone of part %s', async (SessionPart, marked) => {
  // With 15 places in part 2, position 16 is in danger in part 1. With 10 in part 3, position 11
  // joins it in part 2, and the same two stay marked in part 3.
  const lines = { 1: { Position: '16' }, 2: { Position: '10' }, 3: { Position: '11' } }
  await open('/', field(lines, { SessionPart, NoEntries: [20, 15, 10] }))
  expect(texts('.danger')).toEqual(marked)
})

test('the fastest lap is the fastest of the cars that are still in', async () => {
  // The quickest time belongs to a car that is knocked out, and the empty one must not win either.
  // Compared as text, 1:00.100 would come before 59.900.
  const lines = {
    1: { KnockedOut: true, BestLapTime: { Value: '58.000' } },
    2: { BestLapTime: { Value: '1:00.100' } },
    3: { BestLapTime: { Value: '59.900' } },
    4: { BestLapTime: { Value: '' } },
  }
  await open('/', field(lines), 'best_lap_time')
  expect(texts('td span[style*=background]')).toEqual(['59.900'])
})

test('the compact tower lists unknown cars too, and says PIT only of cars that are still racing', async () => {
  // All three are in the pit, but car 5 is out and the status of car 7 rules the word out, so both
  // show their line. Without a driver list the rows have no code.
  const Lines = {
    5: { Position: '10', Line: 10, InPit: true, Retired: true },
    6: { Position: '9', Line: 9, InPit: true },
    7: { Position: '1', Line: 1, InPit: true, Status: 1024 },
  }
  await open('/p1/timing-tower', { TimingData: { Lines } })
  expect(texts('tr')).toEqual(['1', 'PIT', '10'])
})

// Lap 57 of 57 leaves one lap, the final one, until the status says otherwise. Lap 58 leaves 0,
// which counts as no lap count. In "212:24" the 2 is the qualifying part, followed directly by the
// countdown.
test.each([
  ['Race', 50, 'Started', 'Race 12:24 50/57 (8 left)', 'LAP 50/57'],
  ['Race', 57, 'Started', 'Race 12:24 57/57 (Final lap)', 'LAP 57/57'],
  ['Race', 57, 'Finalised', 'Race 12:24 57/57 🏁', 'LAP 57/57 🏁'],
  ['Race', 58, 'Started', 'Race 12:24 ', ''],
  ['Qualifying', 58, 'Started', 'Qualifying 212:24 ', '12:24'],
])('header and clock in a %s on lap %i, %s', async (Type, CurrentLap, Status, header, clock) => {
  const state = {
    SessionInfo: { Type, Name: Type, Meeting: { Name: 'Hungarian GRAND PRIX' } },
    SessionData: { Series: [{ QualifyingPart: 1 }, { QualifyingPart: 2 }] },
    SessionStatus: { Status },
    LapCount: { CurrentLap, TotalLaps: 57 },
    ExtrapolatedClock: { Utc: '2025-08-02T14:10:00Z', Remaining: '00:12:34', Extrapolating: true },
  } as F1LiveTimingState
  await open('/', state)
  expect(texts('header')).toEqual([`Hungarian GP: ${header}`])
  cleanup()
  await open('/p1/clock-lap-counter', state)
  expect(document.body.textContent).toBe(clock)
})
