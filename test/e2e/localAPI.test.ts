/*
 * Asks the application the same questions through its REST routes, its GraphQL endpoint and the
 * stream overlays, and compares the answers with each other and with the weekend's truth. The
 * groups build on one another: the first needs timing and players closed, the second opens a
 * timing window and three overlays that its tests share, and the third creates players by mutation
 * and counts windows. So each group has to close what it opened before the next one starts.
 */
import { buildClientSchema, getIntrospectionQuery } from 'graphql'
import { type Browser, chromium, type Page } from 'playwright-core'
import { afterAll, beforeAll, describe, expect, test } from 'vitest'
import { ensureChromium } from '../../scripts/chromium.ts'
import { PlayerType } from '../../shared/config/enumerations.ts'
import { liveTimingTopics } from '../../shared/liveTiming/topics.ts'
import { lapTimeText } from '../../weekend/session/texts.ts'
import { startWeekend, type Weekend } from '../../weekend/weekend.ts'
import type { App } from '../support/app.ts'
import { connectAPI, type LocalAPI } from '../support/localAPI.ts'
import { readPicture } from '../support/picture.ts'
import { startSignedInApp } from '../support/signedInApp.ts'
import { CHANNELS } from '../support/syncedWindows.ts'
import { getSettledTruth, raceInState, raceInTruth } from '../support/timingTruth.ts'
import { gapText, TIMING_WINDOW_CONFIG } from '../support/timingWindow.ts'

// The tests follow one another in the same application. The race stands still unless a test moves it.

const NO_DATA = 'No data found, do you have live timing running?'
const TOPICS = `possible topics are: ${liveTimingTopics.join(', ')}`
const COLORS = [{ type: 'team', teamName: 'Haas', colorHex: '#123456' }]
/**
 * Seven columns are asked for, but speed yields none: the header and rows expected below have six.
 */
const COLUMNS = 'driver_tag,laps_completed,speed,stops,best_lap_time,gap_to_leader,interval'

let weekend: Weekend
let app: App
let api: LocalAPI
let browser: Browser

beforeAll(async () => {
  weekend = await startWeekend({ speed: 0, exactFrames: true })
  // The colours given here are read back through the API further down.
  const config = {
    ...TIMING_WINDOW_CONFIG,
    colorCustomizations: COLORS,
    forwardBufferDurationSeconds: 10,
  }
  app = await startSignedInApp({ weekend, config })
  api = connectAPI(app)
  // A browser apart from the application, used for the pages that the local interface serves.
  browser = await chromium.launch({ executablePath: ensureChromium() })
})
afterAll(async () => {
  await browser?.close()
  await app?.stop()
  await weekend.stop()
})

describe('with nothing running', () => {
  // A window id sent as the string '3' counts as not provided and gives 400, while the number 1
  // passes that check and fails with 404 because no such player exists. The trailing comma in
  // 'LapCount,' splits into two names, and the empty second one makes the topic list invalid.
  // Without a topic, version 1 complains, whereas version 2 takes it as the whole state and finds
  // no data.
  test.each<[path: string, body: unknown, status: number, error: string]>([
    ['v1/players', undefined, 404, 'No player data, do you have any player windows open?'],
    ['v1/player/paused', { browserWindowId: '3' }, 400, 'No browserWindowId provided'],
    ['v1/player/fullscreen', { browserWindowId: 1 }, 404, 'No player found for browserWindowId'],
    [
      'v1/live-timing/lap-time-series.csv',
      undefined,
      404,
      NO_DATA.replace('?', ' and have laps been set?'),
    ],
    ['v1/live-timing/', undefined, 400, 'Missing topic'],
    ['v1/live-timing/Foo', undefined, 404, `Invalid topic, got "Foo", ${TOPICS}`],
    ['v1/live-timing/LapCount', undefined, 404, NO_DATA],
    [
      'v2/live-timing/state/LapCount,',
      undefined,
      404,
      `Invalid topic, got ["LapCount",""], ${TOPICS}`,
    ],
    ['v2/live-timing/state/LapCount', undefined, 404, NO_DATA],
    ['v2/live-timing/state', undefined, 404, NO_DATA],
    ['v2/live-timing/clock', undefined, 404, NO_DATA],
  ])('/api/%s is refused', async (path, body, status, error) => {
    expect(await api.request(`/api/${path}`, body)).toEqual({
      status,
      body: { success: false, error },
    })
  })

  // The last query holds a0 to a200, so 201 aliases, one above the limit. Putting the array into
  // the template joins it with commas, which GraphQL ignores like blanks.
  test.each([
    ['{ player(id: "x1") { id } }', 'PLAYER_NOT_FOUND', 'Player not found'],
    ['mutation { playerDelete(id: 1) }', 'PLAYER_NOT_FOUND', 'Player not found'],
    [
      `{ ${Array.from({ length: 201 }, (_, index) => `a${index}: version`)} }`,
      'BAD_REQUEST',
      'A request may hold at most 200 aliases',
    ],
  ])('GraphQL error %#', async (query, code, message) => {
    const { errors } = (await api.request('/api/graphql', { query })).body
    // The extensions must equal the code alone, so no further detail may travel with an error.
    expect([errors[0].message, errors[0].extensions]).toEqual([message, { code }])
  })

  test('the rest answers with empty values, also in a batch', async () => {
    // What remains beside the version is the system information, which GraphQL has to repeat
    // below.
    const { version, ...systemInfo } = await api.read('/api/v1/app/version')
    // Upper case in the path and a slash at its end must make no difference.
    expect(await api.read('/API/v1/config/color-customizations/')).toEqual(COLORS)
    // Two topics without data give an empty object, although a single one is refused with 404
    // above.
    expect(await api.read('/api/v2/live-timing/state/TimingData,DriverList')).toEqual({})
    expect(await api.read('/api/v2/live-timing/relay/fuse-events')).toMatchObject({
      summary: { total: 0, fuseRate: null },
      events: [],
    })

    const { body } = await api.request('/api/graphql', [
      { query: 'mutation { version }' },
      {
        query:
          '{ version systemInfo { arch platform } players { id } activeSubscriptions { signature } }',
      },
      { query: '{ f1LiveTimingState { LapCount } f1LiveTimingClock { paused } }' },
    ])
    // The answers come in the order of the queries. Where REST refuses for lack of data, GraphQL
    // answers null.
    expect(body).toEqual([
      { data: { version } },
      { data: { version, systemInfo, players: [], activeSubscriptions: [] } },
      { data: { f1LiveTimingState: null, f1LiveTimingClock: null } },
    ])
  })

  test("a web form can't send a mutation", async () => {
    // A form can send this content type to another origin without the browser asking first. The
    // mutation is the one that succeeds in the batch above, so only the type can be the reason for
    // the refusal.
    const form = { 'content-type': 'text/plain' }
    const { status, body } = await api.request(
      '/api/graphql',
      { query: 'mutation { version }' },
      form,
    )
    expect([status, body.errors[0].message]).toEqual([400, expect.stringContaining('CSRF')])
  })

  test('the schema can be rebuilt by a client, and explored without the network', async () => {
    // buildClientSchema throws on an incomplete introspection result, so getting past it is part
    // of the test.
    const schema = buildClientSchema(await api.query(getIntrospectionQuery()))
    expect(schema.getQueryType()?.getFields().liveTimingClock?.deprecationReason).toBe(
      'Use the f1LiveTimingClock field instead',
    )

    const page = await browser.newPage()
    const addresses: string[] = []
    // The listener has to be in place before goto, or the first requests would be missed.
    page.on('request', (request) => addresses.push(request.url()))
    await page.goto(`${api.origin}/api/graphql`)
    await page.getByRole('button', { name: /Execute query/ }).click()
    await page.locator('.result-window').getByText('"players"').waitFor()
    // Only addresses that start with http count, which leaves out data: and blob: ones.
    expect(
      addresses.filter((one) => one.startsWith('http') && !one.startsWith(api.origin)),
    ).toEqual([])
    await page.close()
  })
})

describe('live timing', () => {
  // Filled by the first test of this group, used by those after it, and closed in the test on
  // categories.
  let table: Page
  let tower: Page
  let counter: Page
  let timing: Page

  // Gives one string per row, its cells joined by a blank. evaluateAll takes the rows as they are
  // without waiting, so callers poll.
  const readRows = (page: Page) =>
    page
      .locator('tbody tr')
      .evaluateAll((rows: HTMLTableRowElement[]) =>
        rows.map((row) => [...row.cells].map((cell) => cell.textContent).join(' ')),
      )

  async function readCountdownSeconds(page: Page): Promise<number> {
    const text = String(await page.getByRole('timer').textContent())
    // Each part multiplies the sum so far by 60: '1:02:03' goes from 1 to 62 to 3723 seconds. Text
    // without hours works as well.
    return text.split(':').reduce((sum, part) => 60 * sum + Number(part), 0)
  }

  // The callers pass '/?…', '/#/…' and '#/…', so the overlay page has to load with and without the
  // slash.
  async function openOverlay(address: string): Promise<Page> {
    const page = await browser.newPage()
    await page.goto(`${api.origin}/stream_overlay${address}`)
    return page
  }

  test('overlays that were opened before timing ran come alive', async () => {
    table = await openOverlay(`/?columns=${COLUMNS}`)
    tower = await openOverlay('/#/p1/timing-tower')
    counter = await openOverlay('#/p1/clock-lap-counter')
    // Wait for the empty table first: it proves that the overlay was up before there was any
    // timing.
    await expect
      .poll(() => table.locator('#root').textContent())
      .toBe(':   DriverLapsStopsBest lapLeaderGap')

    timing = await app.openWindow('/live-timing')
    // One reading of the truth serves all checks below, because the race is standing still.
    const { cars, lap = 0, totalLaps = 0 } = await weekend.control.getTruth()
    // The first cell holds position and tag without a blank, so position 1 and tag ABC read
    // '1ABC'. The cars in the truth must come in the order of the rows.
    await expect
      .poll(() => readRows(table))
      .toEqual(
        cars.map(({ position, tla, laps, pitStops, bestLapMs = 0, gap, interval }) =>
          [
            position + tla,
            laps,
            pitStops,
            lapTimeText(bestLapMs),
            gapText(gap),
            gapText(interval),
          ].join(' '),
        ),
      )
    await expect
      .poll(() => readRows(tower))
      .toEqual(cars.map((car) => `${car.inPit ? 'PIT' : car.position}  ${car.tla}`))
    await counter.getByText(`LAP ${lap}/${totalLaps}`).waitFor()
    // The current lap still counts as left: on lap 50 of 57, the header says 8 left.
    expect(await table.locator('header').textContent()).toMatch(
      new RegExp(`^.+ GP: Race [\\d:]{5,} ${lap}/${totalLaps} \\(${totalLaps - lap + 1} left\\)$`),
    )
    await expect
      .poll(async () => {
        // The two pages are read together but not at the same instant, so the countdowns may
        // differ by a second.
        const [ours = 0, theirs = 0] = await Promise.all([table, timing].map(readCountdownSeconds))
        return Math.abs(ours - theirs)
      })
      .toBeLessThanOrEqual(1)
  })

  test('every route and field tells the same race', async () => {
    const truth = await getSettledTruth(weekend.control)
    const state = await api.read('/api/v2/live-timing/state')
    // Both helpers bring their source into one comparable form, as the feed's state and the truth
    // are shaped differently.
    expect(raceInState(state)).toEqual(raceInTruth(truth))
    expect(await api.read('/api/v1/live-timing/LapCount')).toEqual(state.LapCount)
    expect(await api.read('/api/v2/live-timing/state/LapCount')).toEqual(state.LapCount)
    // Comparing arrays also checks the order: the keys come back as requested.
    expect(Object.keys(await api.read('/api/v2/live-timing/state/TopThree,LapCount'))).toEqual([
      'TopThree',
      'LapCount',
    ])

    // The field names come from the schema itself, so a new topic is queried below without any
    // change here.
    const { __type } = await api.query('{ __type(name: "F1LiveTimingState") { fields { name } } }')
    const topics: string[] = __type.fields.map(({ name }: { name: string }) => name)
    const clock = '{ paused systemTime trackTime liveTimingStartTime }'
    const answer = await api.query(`{
      f1LiveTimingState { ${topics} } liveTimingState { ${topics} }
      f1LiveTimingClock ${clock} liveTimingClock ${clock}
    }`)
    // Counts the topics known to both the schema and our list. Adding one to both, or dropping one
    // from either, changes this number.
    expect(
      topics.filter((topic) => liveTimingTopics.some((known) => known === topic)),
    ).toHaveLength(24)
    expect(raceInState(answer.f1LiveTimingState)).toEqual(raceInTruth(truth))
    // The deprecated fields are asked for beside the new ones and must still carry the same data.
    expect(answer.liveTimingState.TimingData).toEqual(state.TimingData)
    for (const { number, inPit } of truth.cars) {
      expect(answer.f1LiveTimingState.TimingData.Lines[number].RVStatus.InPit).toBe(inPit)
    }

    const restClock = await api.read('/api/v2/live-timing/clock')
    expect(answer.liveTimingClock).toEqual(answer.f1LiveTimingClock)
    // GraphQL gives this time as a string, so the REST value is converted before comparing.
    expect(answer.f1LiveTimingClock.liveTimingStartTime).toBe(String(restClock.liveTimingStartTime))
    // With 0 digits, toBeCloseTo accepts a difference below 0.5, so the track clock may lag by 1.5
    // to 2.5 seconds: 2100 ms gives 2.1 and passes.
    expect((restClock.systemTime - restClock.trackTime) / 1000).toBeCloseTo(2, 0)
  })

  test('the lap times of laps that were seen come as CSV', async () => {
    const { control } = weekend
    const { sessionMs } = await control.getTruth()
    await control.setSpeed(60)
    // Two more minutes of the session have to pass, so that laps are completed while the timing
    // window is open.
    await expect
      .poll(async () => (await control.getTruth()).sessionMs)
      .toBeGreaterThan(sessionMs + 120_000)
    // The race must stand still again before the truth is read, or the lap could be outdated by
    // the time the CSV arrives.
    await control.setSpeed(0)

    const [{ number, tla, lastLapMs = 0 } = {}] = (await control.getTruth()).cars
    const readCSV = async () =>
      (await fetch(`${api.origin}/api/v1/live-timing/lap-time-series.csv`)).text()
    // The same lap is expected twice, as text and in seconds: 83456 ms ends in 83.456. The commas
    // at both ends make sure that whole fields match.
    await expect
      .poll(readCSV)
      .toContain(`,${number},${tla},${lapTimeText(lastLapMs)},${lastLapMs / 1000},`)
  })

  test('nobody learns of a safety car or a new order before the timing window shows it', async () => {
    const setDelay = async (delayMs: number) => {
      await timing.getByLabel('Delay (ms)').fill(String(delayMs))
      await timing.getByLabel('Delay (ms)').press('Enter')
    }
    // Reads the flag once through REST and once through GraphQL, since both have to keep to the
    // delay.
    const readFlags = async () => [
      (await api.read('/api/v1/live-timing/TrackStatus')).Message,
      (await api.query('{ f1LiveTimingState { TrackStatus } }')).f1LiveTimingState.TrackStatus
        .Message,
    ]
    const readOrder = () => tower.locator('.code').allTextContents()
    const orderInTruth = async () => (await weekend.control.getTruth()).cars.map(({ tla }) => tla)
    const orderBefore = await orderInTruth()
    // The tower must show the old order before anything moves, or the later comparison would prove
    // nothing.
    await expect.poll(readOrder).toEqual(orderBefore)

    // The move cuts the connection, and the hub then sends the newest state at once.
    await weekend.control.addFault({ service: 'timing', type: 'refuse', status: 503 })
    // The refusals are already in place, so the timing window can't reconnect and see the safety
    // car before the delay is set.
    await weekend.control.moveSession('safetyCar', 5000)
    await timing.getByText('Connection lost').waitFor()
    // Ten minutes, far more than the test lasts. It has to be set before the faults are cleared,
    // because the newest state arrives on reconnecting.
    await setDelay(600_000)
    await weekend.control.clearFaults()
    await timing.getByText('Catching up with the video').waitFor()
    // The second request begins after the first answer has arrived.
    for (const _ of [1, 2]) await tower.waitForResponse(/live-timing\/state/)
    // By now the new state has reached the application, yet REST, GraphQL and the overlay must all
    // still tell the old one.
    expect([await readFlags(), await readOrder()]).toEqual([['AllClear', 'AllClear'], orderBefore])

    // Without a delay, the held-back state becomes visible, and the same three readers must
    // follow.
    await setDelay(0)
    await expect.poll(readFlags).toEqual(['SCDeployed', 'SCDeployed'])
    // Guards the test itself: if the move had left the order as it was, the check before it would
    // pass for nothing.
    expect(await orderInTruth()).not.toEqual(orderBefore)
    await expect.poll(readOrder).toEqual(await orderInTruth())
  })

  test('only version 1 puts our category in place of the feed’s', async () => {
    const { f1LiveTimingState } = await api.query('{ f1LiveTimingState { RaceControlMessages } }')
    // Picks the same message, the first that mentions DRS, from each of the three sources.
    const [v1, v2, graphql] = [
      await api.read('/api/v1/live-timing/RaceControlMessages'),
      await api.read('/api/v2/live-timing/state/RaceControlMessages'),
      f1LiveTimingState.RaceControlMessages,
    ].map(({ Messages }) =>
      Messages.find(({ Message }: { Message: string }) => /DRS/.test(Message)),
    )
    expect(v2.SubCategory).toBeUndefined()
    expect(graphql).toMatchObject({ ...v2, SubCategory: expect.any(String) })
    // With A as the feed's category and B as ours, version 2 has Category A alone, GraphQL adds
    // SubCategory B, and version 1 has Category B, SubCategory B and OriginalCategory A.
    expect(v1).toEqual({ ...graphql, Category: graphql.SubCategory, OriginalCategory: v2.Category })
    // The players below count windows, so the timing window must be gone by then.
    await Promise.all([timing, table, tower, counter].map((page) => page.close()))
  })

  test('FIA WEC timing is there while its window is open', async () => {
    const page = await app.openWindow('/fiawec/live-timing')
    await expect
      .poll(() => api.query('{ fiawecLiveTimingState { positions session raceControl } }'))
      .toMatchObject({
        fiawecLiveTimingState: { positions: expect.any(Object), session: expect.any(Object) },
      })
    await page.close()
  })
})

describe('players', () => {
  const PLAYER = `{
    id type fullscreen alwaysOnTop maintainAspectRatio bounds { x y width height }
    state { ts paused muted volume live currentTime interpolatedCurrentTime }
    driverData { driverNumber tla firstName lastName teamName }
    streamData { contentId meetingKey sessionKey channelId title }
  }`
  // The alias gives each mutation's answer the same key, so one helper reads them all.
  const mutate = async (call: string) => (await api.query(`mutation { result: ${call} }`)).result
  const readPlayer = async (id: string) =>
    (await api.query(`{ player(id: ${id}) ${PLAYER} }`)).player

  // Finds the new window by comparing with the list from before, so nothing else may open a window
  // meanwhile. It returns only after the player has reported a numeric time, because steering
  // needs a player that is running. A refused mutation rejects here, before any waiting.
  async function create(input: string) {
    const before = app.windows()
    const id: string = await mutate(`playerCreate(input: { ${input} })`)
    await expect.poll(() => app.windows().length).toBe(before.length + 1)
    const [page = app.mainPage] = app.windows().filter((one) => !before.includes(one))
    await readPicture(page)
    await expect
      .poll(() => readPlayer(id))
      .toMatchObject({ state: { currentTime: expect.any(Number) } })
    return { id, page }
  }

  test.each([
    ['Classic', PlayerType.COMMERCIAL, '#/player/'],
    ['open', PlayerType.OPEN, '#/player-v2/'],
  ])('a script steers the %s engine', async (_name, playerType, route) => {
    // The engine is chosen by configuration, so this must come before the players are created.
    await app.updateConfig({
      playerType,
    })
    const { contentId } = (await weekend.control.getContent()).recordedRace
    const [{ tla, number } = {}] = (await weekend.control.getTruth()).cars
    const follower = await create(`contentId: ${contentId}, channelId: ${CHANNELS.main}`)
    // A null bound counts as not given: the height becomes 405, as the last answer below shows.
    // With the aspect ratio off, it needn't follow the width.
    const { id, page } = await create(
      `contentId: ${contentId}, driverTla: "${tla}", maintainAspectRatio: false, bounds: { x: 130, y: 70, width: 640, height: null }`,
    )
    // The part after the hash tells which engine was opened.
    expect(page.url()).toContain(`?maintainAspectRatio=false${route}${contentId}/`)
    // Asks the video element itself, so that the API's answers aren't checked only against the
    // API.
    const readVideo = () =>
      page.locator('video').evaluate(({ paused, muted }: HTMLVideoElement) => ({ paused, muted }))

    // The calls run one after another, and their order matters. Pausing first keeps the time
    // still, so seeking to 1500 and then by -63 gives exactly 1437. The volume is answered as
    // sent, even 250. The bounds change only the width: x is null and keeps 130, while y and
    // height are left out and keep 70 and 405.
    expect([
      await mutate(`playerSetPaused(id: ${id}, paused: true)`),
      await mutate(`playerSeekTo(id: ${id}, absolute: 1500, relative: null)`),
      await mutate(`playerSeekTo(id: ${id}, relative: -63)`),
      await mutate(`playerSetVolume(id: ${id}, volume: 250)`),
      await mutate(`playerSetVolume(id: ${id}, volume: 37)`),
      await mutate(`playerSetMuted(id: ${id}, muted: true)`),
      await mutate(`playerSetSpeedometerVisibility(id: ${id})`),
      await mutate(`playerSetDriverHeaderMode(id: ${id}, mode: DRIVER_HEADER)`),
      await mutate(`playerSetAlwaysOnTop(id: ${id}, level: SCREEN_SAVER)`),
      await mutate(
        `playerSetBounds(id: ${id}, bounds: { x: null, width: 610 }) { x y width height }`,
      ),
    ]).toEqual([
      true,
      1500,
      1437,
      250,
      37,
      true,
      true,
      'DRIVER_HEADER',
      true,
      { x: 130, y: 70, width: 610, height: 405 },
    ])
    expect(await readVideo()).toEqual({ paused: true, muted: true })
    // The player's number and content id have other types here than in the truth, hence the
    // conversions.
    await expect
      .poll(() => readPlayer(id))
      .toMatchObject({
        type: 'OBC',
        alwaysOnTop: true,
        maintainAspectRatio: false,
        state: {
          paused: true,
          muted: true,
          volume: 37,
          live: false,
          currentTime: 1437,
          interpolatedCurrentTime: 1437,
        },
        driverData: { driverNumber: Number(number), tla },
        streamData: { contentId: String(contentId), title: tla },
      })

    expect(await mutate(`playerSync(id: ${id})`)).toBe(true)
    // The follower was never sought by the script, so only the sync can have brought it between
    // 1407 and 1467.
    await expect
      .poll(async () => Math.abs((await readPlayer(follower.id)).state.currentTime - 1437))
      .toBeLessThan(30)

    // GraphQL gives the id as a string, but the REST routes accept only a number.
    const browserWindowId = Number(id)
    // Without a value the call toggles: paused goes from true to false here, and the REST call
    // after it turns it back to true.
    expect(await mutate(`playerSetPaused(id: ${id})`)).toBe(false)
    expect((await api.request('/api/v1/player/paused', { browserWindowId })).body).toEqual({
      success: true,
      result: true,
    })
    expect((await readVideo()).paused).toBe(true)
    await api.request('/api/v1/player/fullscreen', { browserWindowId })
    // The list keeps the order of creation, follower first, and only the steered player has
    // changed.
    await expect
      .poll(() => api.read('/api/v1/players'))
      .toMatchObject([
        { browserWindowId: Number(follower.id), isFullScreen: false, maintainAspectRatio: true },
        { browserWindowId, isFullScreen: true, playerData: { volume: 37 }, driverData: { tla } },
      ])
    // The REST call above switched full screen on, so this toggle answers false.
    expect(await mutate(`playerSetFullscreen(id: ${id})`)).toBe(false)

    for (const one of [id, follower.id]) await mutate(`playerDelete(id: ${one})`)
    await expect.poll(() => api.query('{ players { id } }')).toEqual({ players: [] })
    // Only the main window may remain, as the next case counts windows again.
    await expect.poll(() => app.windows().length).toBe(1)
  })

  test('a stream must be named, and a live one can’t be sought', async () => {
    const { contentId } = (await weekend.control.getContent()).running
    // A null driver number names no stream, and the mutation fails instead of choosing one.
    await expect(create(`contentId: ${contentId}, driverNumber: null`)).rejects.toThrow(
      'ADDITIONAL_STREAM_NOT_FOUND',
    )
    // The race has stood still since the CSV test and has to run again for a live player.
    await weekend.control.setSpeed(1)
    const { id } = await create(`contentId: ${contentId}, streamTitle: "INTERNATIONAL"`)
    // This stream belongs to no driver, so driverData is null where the onboard player above had a
    // name and number.
    await expect
      .poll(() => readPlayer(id))
      .toMatchObject({ type: 'ADDITIONAL', driverData: null, state: { live: true } })
    await expect(mutate(`playerSeekTo(id: ${id}, relative: 5)`)).rejects.toThrow(
      'Cannot seek in live mode',
    )
  })
})
