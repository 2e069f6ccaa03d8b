/*
 * Tests the live timing, replay and race control windows over an engine whose events the test
 * sends by hand. The tests check what is on the page, which commands go back to the engine and
 * what is asked of the main process. `open` draws an element and returns the handles for this, and
 * `openRace` goes on to a running race and drops the commands of the start. The handles that send
 * events are asynchronous and have to be awaited, or the page is read before it has settled.
 */
import { act, fireEvent, screen, waitFor, within } from '@testing-library/react'
import type { ReactNode } from 'react'
import { Route, Routes } from 'react-router'
import { describe, expect, onTestFinished, test, vi } from 'vitest'
import type { Config } from '../../shared/config/config.ts'
import { F1DriverSelectionChannel } from '../../shared/ipc/f1DriverSelection.ts'
import { F1TVAuthChannel } from '../../shared/ipc/f1tvAuth.ts'
import type { EnginePortEvent } from '../../shared/ipc/ltEngine.ts'
import { SetupManagerChannel } from '../../shared/ipc/setupManager.ts'
import { type FeedStatus, NO_FEED_STATUS } from '../../shared/liveTiming/engineProtocol.ts'
import type { F1LiveTimingState, RaceControlMessage } from '../../shared/liveTiming/state.ts'
import { pressKey, renderPage } from '../../test/support/pages.tsx'
import { f1rv } from '../bridge/bridge.ts'
import { TimingPanel } from './feed/TimingPanel.tsx'
import { LiveTiming } from './LiveTiming.tsx'
import { LiveTimingRaceControl } from './LiveTimingRaceControl.tsx'
import { LiveTimingLapTimeChart } from './panels/charts/LiveTimingLapTimeChart.tsx'
import { PanelSurface } from './panels/PanelWindow.tsx'
import { ReplayLiveTiming } from './ReplayLiveTiming.tsx'

const PLAYING: FeedStatus = { mode: 'live', connected: true, buffering: false }
/**
 * Connected but still buffering, so the window has data that it may not show yet.
 */
const CATCHING_UP: FeedStatus = {
  ...PLAYING,
  buffering: true,
  bufferingPhase: 'catching-up',
  bufferingFraction: 0.5,
}
const CONNECTING: FeedStatus = { mode: 'live', connected: false, buffering: true }

/**
 * Car 8 leads although its key sorts after 1, which tells an order by position from one by number.
 * The offset is negative and has a half hour, so a slip in the conversion to the track's time
 * shows up.
 */
const RACE: F1LiveTimingState = {
  SessionInfo: { Name: 'Race', Type: 'Race', GmtOffset: '-05:30:00' },
  DriverList: { 1: { Tla: 'MAA' }, 8: { Tla: 'VAR' } },
  TimingData: { Lines: { 1: { Position: '2' }, 8: { Position: '1' } } },
}

/**
 * The wildcard leaves the rest of the path to the replay, which takes the session from it.
 */
const REPLAY_ROUTES = (
  <Routes>
    <Route path="/replay/*" element={<ReplayLiveTiming />} />
  </Routes>
)

/** The window over an engine that the test plays. */
async function open(element: ReactNode, config?: Partial<Config>, route?: string) {
  // Each listener that the window registers lands here, and `send` reaches them all, whatever id
  // they were registered for.
  const listeners = new Set<(event: EnginePortEvent) => void>()
  const command = vi.fn()
  const ltEngine: typeof f1rv.ltEngine = {
    ...f1rv.ltEngine,
    command,
    // Connecting and subscribing do nothing, so state reaches the window only through `send`.
    connect() {},
    subscribe() {},
    unsubscribe() {},
    on(_id, listener) {
      listeners.add(listener)
      return () => listeners.delete(listener)
    },
  }
  // The pop-out dialog is off unless a test turns it on, which works because `config` is spread
  // last. Left on, it would get in the way of the tests that look for a dialog of their own.
  const { main } = await renderPage(element, {
    route,
    config: { telemetryShowPopoutWindowDialogOnStart: false, ...config },
    bridge: { ltEngine },
    answers: {
      [F1TVAuthChannel.GET_TOKENS]: () => ({ subscriptionToken: 'token' }),
      [F1DriverSelectionChannel.SET]: () => {},
      [SetupManagerChannel.UPDATE_STATE]: () => {},
    },
  })

  // Delivers the events in order, each to all listeners, inside one `act`, so that React has
  // applied them when the promise resolves. Without events it only lets pending updates settle,
  // which the tests use after a click or a change of the configuration.
  const send = (...events: object[]) =>
    act(async () => {
      for (const event of events)
        for (const listener of listeners) listener(event as EnginePortEvent)
    })
  return {
    main,
    send,
    report: (status: FeedStatus) => send({ type: 'status', status }),
    show: (state: F1LiveTimingState) => send({ type: 'snapshot', epoch: 0, state }),
    // `splice(0)` empties the record of calls, so the result holds only the commands sent since
    // the last time.
    takeCommands: () => command.mock.calls.splice(0).map(([sent]) => sent),
  }
}

/**
 * Opens a live window that already shows a race. The spread is shallow, so a topic in `state`
 * replaces that of `RACE` as a whole. The commands of the start are taken and dropped, so that a
 * test sees only those it causes itself.
 */
async function openRace(config?: Partial<Config>, state?: F1LiveTimingState) {
  const window = await open(<LiveTiming />, config)
  await window.show({ ...RACE, ...state })
  await window.report(PLAYING)
  window.takeCommands()
  return window
}

/**
 * Lists the drivers in the order of the document, so one comparison checks both who is shown and
 * in which order.
 */
function drivers() {
  return [...document.querySelectorAll<HTMLElement>('[data-driver]')].map(
    ({ dataset }) => dataset.driver,
  )
}

describe('the live feed', () => {
  // The delay is set at the start if none is known, or if a replay has left it at 0. A delay of
  // 20,000 ms outlives a replay, and a 0 on the running live feed is kept as well.
  test.each<[name: string, FeedStatus, delayMs: number | undefined, isSet: boolean]>([
    ['nothing has run', NO_FEED_STATUS, undefined, true],
    ['a replay has run without one', { ...PLAYING, mode: 'replay' }, 0, true],
    ['one was set before a replay', { ...PLAYING, mode: 'replay' }, 20_000, false],
    ['the running feed has one of 0', PLAYING, 0, false],
  ])('starts with the right delay when %s', async (_name, status, delayMs, isSet) => {
    const { send, takeCommands } = await open(<LiveTiming />)
    // The delay goes first, so that the window knows it when the status arrives.
    await send({ type: 'delay', delayMs }, { type: 'status', status })

    // Arrays have to agree in length and order here, so a command too many fails the test, and so
    // does a delay that is set after the start.
    expect(takeCommands()).toMatchObject([
      ...(isSet ? [{ type: 'set-user-delay', delayMs: 34_600 }] : []),
      {
        type: 'start-live',
        authToken: 'token',
        config: { relaySubscriptionTier: 'none', minEdgeDelayMs: 1800 },
      },
    ])
  })

  test('starts anew for a setting of the feed, but for no other', async () => {
    const { main, send, takeCommands } = await openRace()
    // Both settings change at once: the units cause no command, and the latency leads to a new
    // delay without a new start.
    main.changeConfig({ units: 'imperial', baseTargetLatency: 10 })
    await send()
    expect(takeCommands()).toMatchObject([{ type: 'set-user-delay', delayMs: 14_600 }])

    // A new source brings a single command, which carries it in its config.
    main.changeConfig({ f1DefaultLiveTimingSource: 'https://hub.example/signalr' })
    await send()
    expect(takeCommands()).toMatchObject([
      { config: { liveFeedSource: 'https://hub.example/signalr' } },
    ])
  })

  test('follows the source that is chosen in the window, without changing the setting', async () => {
    const { main, send, takeCommands } = await openRace({ environment: 'development' })
    // The select opens when the mouse is pressed, while its option is taken on the click.
    fireEvent.mouseDown(screen.getByText('Production'))
    fireEvent.click(screen.getByText('UAT'))
    await send()
    expect(takeCommands()).toMatchObject([
      { config: { liveFeedSource: expect.stringContaining('//uat-') } },
    ])
    // The choice belongs to the window alone, so the stored setting still names another source.
    expect(main.config.f1DefaultLiveTimingSource).not.toContain('//uat-')
  })

  test('waits until it may be shown, and then stays on screen under a notice', async () => {
    const { show, send, report } = await open(<LiveTiming />)
    await show(RACE)
    // Pairs the number of drivers on the page with the notice, for each status in turn. No driver
    // shows before the live feed first plays, not even while a replay is playing. After that the
    // rows stay, and a lost connection or another round of catching up only adds a notice.
    const seen = []
    for (const status of [
      { ...PLAYING, mode: 'replay' as const },
      { ...CATCHING_UP, bufferingPhase: 'fuse' as const },
      CATCHING_UP,
      PLAYING,
      CONNECTING,
      CATCHING_UP,
    ]) {
      await report(status)
      // Compared by identity, so the status of the replay, which is a copy of `PLAYING`, doesn't
      // bring the clock.
      if (status === PLAYING)
        await send({
          type: 'clock',
          clock: { mode: 'live', paused: true, speed: 1, startTime: 0, offset: 7 },
        })
      const notice = screen.queryByText(/^Connecting|^Fetching|^Catching up|^Connection lost/)
      seen.push([drivers().length, notice?.textContent.trim()])
    }
    expect(seen).toEqual([
      [0, 'Connecting to live timing'],
      [0, 'Fetching the last moments'],
      [0, 'Catching up with the video'],
      [2, undefined],
      [2, 'Connection lost. Reconnecting…'],
      [2, 'Catching up with the video. Timing resumes in 18 s.'],
    ])
  })

  test.each([
    [{ responseBody: 'Request blocked.' }, /most likely an IP block/],
    [{ httpStatus: 403 }, /doesn't seem to include live timing/],
  ])('explains a failure with %j, and tries again', async (errorDetail, explanation) => {
    // The error is the same in both cases, so the explanation has to come from its detail: the
    // text of the response in one, the HTTP status in the other.
    const { report, send, takeCommands } = await openRace()
    await report({ ...CONNECTING, error: 'connection', errorDetail })
    const dialog = within(screen.getByRole('dialog'))
    await dialog.findByText(explanation)

    fireEvent.click(dialog.getByText('Try again'))
    await send()
    // Trying again sends one start and nothing else, so the delay isn't set a second time.
    expect(takeCommands()).toMatchObject([{ type: 'start-live' }])
  })
})

// The path is decoded once, so `%C3%A3` becomes ã, and it loses its slash at the end. Nothing is
// loaded for an empty path, for one that decodes to `..` segments, for one that is still encoded
// after the first decoding, or for one with a question mark in it.
test.each([
  ['2023/2023-11-05_S%C3%A3o_Paulo/Race/', ['2023/2023-11-05_São_Paulo/Race']],
  ['', []],
  ['2023/%2E%2E/%2E%2E/signalr', []],
  ['2023/%252e%252e/Race', []],
  ['2023/Race%3F', []],
])('the replay at "%s" loads %j', async (path, sessionPaths) => {
  const { report, takeCommands } = await open(REPLAY_ROUTES, {}, `/replay/${path}`)
  await report(NO_FEED_STATUS)
  // Each command adds an entry, even one without a session path, so an empty list means that
  // nothing was sent at all.
  expect(takeCommands().map(({ sessionPath }) => sessionPath)).toEqual(sessionPaths)
})

test.each([
  ['live', <LiveTiming key="live" />, 'Connecting to live timing'],
  ['replay', REPLAY_ROUTES, 'Loading the replay'],
] as const)('a %s window tells only of its own failure', async (mode, element, waiting) => {
  const { report } = await open(element, {}, '/replay/2023/Race')
  const failure: FeedStatus = { ...CONNECTING, mode, error: 'connection' }
  // A failure in the very first status may be left from an earlier session, so the window goes on
  // waiting and opens no dialog.
  await report(failure)
  expect(screen.queryByRole('dialog')).toBeNull()
  screen.getByText(waiting)

  // The same failure in a new object is a new report, which the window takes as its own.
  await report({ ...failure })
  screen.getByRole('dialog')
})

test("a session that the archive lacks isn't blamed on the connection", async () => {
  const { report } = await open(REPLAY_ROUTES, {}, '/replay/2023/Race')
  // A first status without a failure, so that the one after it counts as this window's own.
  await report(NO_FEED_STATUS)
  const errorDetail = { httpStatus: 404 }
  await report({ ...CONNECTING, mode: 'replay', error: 'connection', errorDetail })
  within(screen.getByRole('dialog')).getByText(/no timing data for this session/)
})

test("a replay's controls come into view when it has loaded, however long that took", async () => {
  // Only these two timer functions are faked, so `Date` runs on as usual.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  onTestFinished(() => void vi.useRealTimers())
  const { report, send } = await open(REPLAY_ROUTES, {}, '/replay/2023/Race')
  const isToolbarAway = () => screen.getByRole('toolbar').dataset.idle === 'true'
  // Three seconds without a loaded replay are enough for the toolbar to hide.
  await act(() => vi.advanceTimersByTimeAsync(3000))
  expect(isToolbarAway()).toBe(true)

  const clock = { mode: 'replay', paused: true, speed: 1, systemTime: 0, offset: 0 }
  await send({ type: 'clock', clock }, { type: 'replay-bounds', minTs: 0, maxTs: 9_000_000 })
  await report({ ...PLAYING, mode: 'replay' })
  expect(isToolbarAway()).toBe(false)
})

test('the header counts down from the playhead, in the units and the time of the track', async () => {
  const Utc = '2026-07-05T14:00:00Z'
  const { send } = await openRace(
    { units: 'imperial' },
    {
      ExtrapolatedClock: { Utc, Remaining: '01:00:30', Extrapolating: true },
      TrackStatus: { Status: '9' },
      WeatherData: { AirTemp: '20', TrackTemp: '0', WindSpeed: '5', Pressure: '1003.6' },
    },
  )
  // With the clock paused and its start at 0, the playhead is the offset, 45.5 s after the `Utc`
  // of the countdown. The remaining 1:00:30 less 45.5 s is 59:44.5, shown as 59:45. At the track,
  // 14:00:45 UTC less 5:30 is 08:30:45.
  const clock = { mode: 'live', paused: true, speed: 1, systemTime: 0, startTime: 0 }
  await send({ type: 'clock', clock: { ...clock, offset: Date.parse(Utc) + 45_500 } })

  // A wind of 5 m/s is 11.2 mph and 20 °C are 68.0 °F, while the pressure stays in hPa and is
  // rounded. A missing humidity shows as a question mark and missing rain as No. The track
  // temperature of 0 doesn't appear.
  expect(document.querySelector('header')?.textContent).toBe(
    'RaceRemaining59:45UnknownTrack time08:30:45Wind11.2 mphAir68.0 °FHumidity?%Pressure1004 hPaRainNo',
  )
})

test('the delay field takes digits and arrow keys, and commits when it is left', async () => {
  const { takeCommands } = await openRace()
  const field = screen.getByLabelText('Delay (ms)')
  // Types a value, presses the keys and leaves the field, then returns the delays that were sent.
  // The cases expect one at most, so the keys themselves must not send any.
  function edit(value: string, ...keys: KeyboardEventInit[]) {
    fireEvent.change(field, { target: { value } })
    for (const key of keys) fireEvent.keyDown(field, key)
    fireEvent.blur(field)
    return takeCommands().map(({ delayMs }) => delayMs)
  }

  // Characters other than digits are dropped, and an empty field commits nothing.
  expect(edit('1a2')).toEqual([12])
  expect(edit('')).toEqual([])
  // The step down would go below 0, so the delay stops there.
  expect(edit('300', { key: 'ArrowDown' })).toEqual([0])
  // The figures fit a step of 1000 for a plain arrow and of 100 with Shift: 300 + 1000 - 100 =
  // 1200.
  expect(edit('300', { key: 'ArrowUp' }, { key: 'ArrowDown', shiftKey: true })).toEqual([1200])
})

test('layouts are chosen by tab, fall back when they go, and "t" hides the tabs', async () => {
  const { main, send } = await openRace()
  expect(screen.getAllByRole('tab').map((tab) => tab.textContent)).toEqual(['Overview', 'Race'])
  fireEvent.click(screen.getByRole('tab', { name: 'Race' }))
  expect(screen.getAllByRole('columnheader')).toHaveLength(8)

  // The number of columns tells which layout is drawn: 8 for Race, and 15 for the one that is used
  // when no layout is left.
  main.changeConfig({ liveTimingLayouts: [] })
  expect(screen.getAllByRole('columnheader')).toHaveLength(15)

  // The key changes the stored setting, which is why both the configuration and the page are
  // checked.
  pressKey('KeyT')
  await send()
  expect(main.config.liveTimingLayoutsShowTabList).toBe(false)
  expect(screen.queryByRole('tablist')).toBeNull()
})

test('clicked drivers are published, and the field can be cut down to them', async () => {
  const { main, show } = await openRace()
  fireEvent.click(screen.getByText('MAA'))
  // Selecting a driver leaves the field whole and in its order. Only the switch below cuts it
  // down.
  expect(drivers()).toEqual(['8', '1'])
  fireEvent.click(screen.getByLabelText('Show only the selected drivers'))
  expect(drivers()).toEqual(['1'])
  expect(main.requests(F1DriverSelectionChannel.SET).at(-1)).toEqual([
    { selectionMode: 'filter', selectedDrivers: ['1'] },
  ])
  // He misses the next session.
  await show({ ...RACE, TimingData: { Lines: { 8: { Position: '1' }, 34: { Position: '2' } } } })
  // With none of the selected drivers in the session, the filter would leave the table empty, so
  // the whole field is shown.
  expect(drivers()).toEqual(['8', '34'])
  await show(RACE)
  // The selection has outlived the session he missed, so the filter applies again without another
  // click.
  expect(drivers()).toEqual(['1'])

  fireEvent.click(screen.getByText('MAA'))
  // Once nobody is selected everyone is shown, although the filter is still switched on.
  expect(drivers()).toEqual(['8', '1'])
})

test('the lap-time chart keeps its drivers, and shows somebody else only while one misses a session', async () => {
  const { show, report } = await open(<LiveTimingLapTimeChart />)
  const seen: string[][] = []
  async function showDrivers(...inOrder: string[]): Promise<void> {
    const lap = { 1: { Value: '1:23.456', ts: 90_000 } }
    // Builds a record with the driver numbers as keys. An object lists such keys in ascending
    // order, however they were added, so `Position` alone carries the running order.
    const entries = <Value,>(toValue: (number: string, index: number) => Value) =>
      Object.fromEntries(inOrder.map((number, index) => [number, toValue(number, index)]))
    await show({
      DriverList: entries((number) => ({ FullName: `Driver ${number}` })),
      TimingData: { Lines: entries((_number, index) => ({ Position: String(index + 1) })) },
      LapTimeSeries: entries(() => lap),
    })
    await report(PLAYING)
    // Gives the chart's timers a second to run before its choice of drivers is read.
    await act(() => vi.advanceTimersByTimeAsync(1000))
    seen.push(screen.getAllByRole<HTMLInputElement>('combobox').map(({ value }) => value))
  }

  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  await showDrivers('8', '1', '34')
  await showDrivers('34', '1', '8')
  await showDrivers('34', '1', '5')
  await showDrivers('5', '1', '34')
  await showDrivers('34', '5', '8', '1')
  // The chart starts with the first two, 8 and 1, and keeps them when the order changes. While 8
  // is missing, 34 fills his place and holds it even when 5 takes the lead. As soon as 8 is back
  // he has his place again, though he is only third.
  expect(seen).toEqual([
    ['Driver 8', 'Driver 1'],
    ['Driver 8', 'Driver 1'],
    ['Driver 34', 'Driver 1'],
    ['Driver 34', 'Driver 1'],
    ['Driver 8', 'Driver 1'],
  ])
})

test('the pop-out dialog opens the ticked windows, and stays away once told to', async () => {
  const openWindow = vi.spyOn(window, 'open').mockReturnValue(null)
  const { main, send } = await openRace({ telemetryShowPopoutWindowDialogOnStart: true })
  fireEvent.click(screen.getByLabelText('Add Race control to the batch to open'))
  fireEvent.click(screen.getByLabelText("Don't show this again"))
  const openButton = screen.getByText('Open 1 window')
  // The second click has a `detail` of 2, as in a double click, and must not open the window
  // again.
  for (const detail of [1, 2]) fireEvent.click(openButton, { detail })
  await send()

  expect(openWindow.mock.calls).toEqual([['#/live-timing/race-control', '_blank']])
  expect(main.config.telemetryShowPopoutWindowDialogOnStart).toBe(false)
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  // The setting stops the dialog only at the start, so the button still opens it.
  fireEvent.click(screen.getByLabelText('Open additional live timing windows'))
  await screen.findByText('Continue to live timing')
})

test('the pop-out dialog does not cover the window of a restored setup', async () => {
  const config = { telemetryShowPopoutWindowDialogOnStart: true }
  // The setting asks for the dialog, but `setupWindowState` in the route tells that the window was
  // restored, and this takes precedence.
  await open(REPLAY_ROUTES, config, '/replay/2023/Race?setupWindowState={}')
  screen.getByLabelText('Open additional live timing windows')
  expect(screen.queryByRole('dialog')).toBeNull()
})

test("the pop-out dialog of the start makes way for a failure's own", async () => {
  const config = { telemetryShowPopoutWindowDialogOnStart: true }
  const { report } = await open(REPLAY_ROUTES, config, '/replay/2023/Race')
  screen.getByRole('dialog', { name: 'Open additional windows' })
  await report(NO_FEED_STATUS)
  await report({ ...CONNECTING, mode: 'replay', error: 'load-failed' })
  await waitFor(() => {
    // Hidden dialogs are included, so the first one has to be gone and not merely covered by that
    // of the failure.
    const dialogs = screen.getAllByRole('dialog', { hidden: true })
    expect(dialogs.map(({ textContent }) => textContent)).toEqual([
      expect.stringContaining("Couldn't load the replay"),
    ])
  })
})

test('a panel that fails on one state comes back with the next', async () => {
  const panel = (
    <TimingPanel topics={['LapCount']}>
      {({ state }) => `Lap ${state.LapCount?.CurrentLap?.toFixed(0)}`}
    </TimingPanel>
  )
  const { show } = await open(panel, { experimentalLiveTimingEngine: true })
  screen.getByText('No timing data yet')
  // A string has no `toFixed`, so the panel throws while it renders. The cast to `never` gets the
  // wrong type past the compiler.
  await show({ LapCount: { CurrentLap: 'soon' as never } })
  screen.getByText("This timing data can't be shown")
  // The panel is not mounted anew by the test, so the new state itself has to clear the error.
  await show({ LapCount: { CurrentLap: 7 } })
  screen.getByText('Lap 7')
})

test('a panel fills its window and leaves nothing under it for the keyboard to reach', async () => {
  await open(<PanelSurface title="Lap chart">Laps</PanelSurface>)
  screen.getByText('Laps')
  expect(screen.queryAllByRole('button')).toEqual([])
})

describe('race control', () => {
  const SAFETY_CAR = { Message: 'SAFETY CAR DEPLOYED', Utc: '2026-07-05T14:05:09', Lap: 7 }
  const PENALTY = { Message: 'FIA STEWARDS: 5 SECOND TIME PENALTY FOR CAR 1 (MAA) - SPEEDING' }
  // This flag concerns a single driver, which puts it among the events, and it stays hidden until
  // the setting for blue flags is turned off.
  const BLUE_FLAG = {
    Message: 'WAVED BLUE FLAG FOR CAR 8 (VAR)',
    Category: 'Flag',
    Flag: 'BLUE',
    Scope: 'Driver',
  }
  // Begins with the word BLUE but is no flag, so hiding the blue flags must not take it away.
  const PADDING = { Message: 'BLUE HEAD PADDING MATERIAL MUST BE USED' }
  // Has no category, so the filter for `Drs` has to recognise it by its text.
  const DRS = { Message: 'DRS DISABLED' }
  const withMessages = (...Messages: RaceControlMessage[]) => ({
    RaceControlMessages: { Messages },
  })
  const column = (name: string) =>
    within(screen.getByRole('region', { name }))
      .queryAllByRole('listitem')
      .map((item) => item.textContent)

  test("is split by kind, newest first, filtered, and can keep the track's time", async () => {
    const { main } = await openRace(
      { showRaceControlMessagesInTrackTimezone: true },
      withMessages(SAFETY_CAR, PENALTY, PADDING, BLUE_FLAG, DRS),
    )
    // The order is the reverse of the one given, and the hidden blue flag is missing from both
    // columns. The time of the message counts as UTC, so 14:05:09 less 5:30 is 08:35:09 at the
    // track.
    expect(column('Race control')).toEqual([
      DRS.Message,
      PADDING.Message,
      'SAFETY CAR DEPLOYED5 Jul 2026, 08:35:09, Lap 7',
    ])
    expect(column('Events')).toEqual([PENALTY.Message])

    main.changeConfig({
      telemetryRCMHideBlueFlags: false,
      telemetryRCMFilterTypes: ['Flag', 'Drs'],
    })
    // The types let through are flags and DRS, so the padding, the safety car and the penalty all
    // go, and the blue flag is now allowed to show.
    expect([column('Race control'), column('Events')]).toEqual([[DRS.Message], [BLUE_FLAG.Message]])
  })

  test.each<[FeedStatus, notice: string]>([
    [{ ...CONNECTING, error: 'connection' }, 'Live timing is not available'],
    [{ ...CONNECTING, mode: 'replay', error: 'no-data' }, 'Live timing is not available'],
    [{ ...CONNECTING, mode: 'replay' }, 'Loading the replay'],
  ])('in its own window, it shows no earlier session under %j', async (status, notice) => {
    const config = { experimentalLiveTimingEngine: true }
    const { show, report } = await open(<LiveTimingRaceControl />, config)
    await show(withMessages(DRS))
    await report({ ...PLAYING, mode: 'replay' })
    // The message has to be on screen first, so that its absence later is due to the new status.
    expect(column('Race control')).toEqual([DRS.Message])

    await report(status)
    expect(screen.queryByText(DRS.Message)).toBeNull()
    screen.getByText(notice)
  })

  test('sounds for a new message that is shown, once in a burst', async () => {
    const play = vi.spyOn(HTMLAudioElement.prototype, 'play').mockResolvedValue()
    // Only `Date` is faked, so the time between messages is exactly what the loop adds to it.
    vi.useFakeTimers({ toFake: ['Date'] })
    onTestFinished(() => void vi.useRealTimers())
    const messages: RaceControlMessage[] = [DRS]
    const { show } = await openRace(
      { telemetryRCMAudioNotificationEnabled: true },
      withMessages(DRS),
    )

    // The message that is there when the window opens makes no sound.
    const plays = [play.mock.calls.length]
    // The blue flag is hidden and so stays silent, and the penalty sounds. The DRS message comes
    // 500 ms later and falls into the same burst, while the safety car, 1500 ms after the last
    // sound, is heard again.
    for (const [afterMs, message] of [
      [2000, BLUE_FLAG],
      [0, PENALTY],
      [500, DRS],
      [1000, SAFETY_CAR],
    ] as const) {
      vi.setSystemTime(Date.now() + afterMs)
      messages.push(message)
      await show(withMessages(...messages))
      plays.push(play.mock.calls.length)
    }
    expect(plays).toEqual([0, 0, 1, 1, 2])
  })
})
