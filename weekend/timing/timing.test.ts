/*
 * Runs the timing services against a SignalR client, a bare WebSocket and plain HTTP requests.
 * Nearly all tests share one weekend that stands still at speed 0, so a test moves the session and
 * sets the speed that it needs, and `afterEach` puts the shared settings back. `subscribe`
 * collects a connection's messages and `downloadLines` reads an archive file. With `withChange`,
 * both can be added up to a state, which is how the hub's answers are compared with the archive.
 */
import { once } from 'node:events'
import { inflateRawSync } from 'node:zlib'
import { type HubConnection, HubConnectionBuilder, LogLevel } from '@microsoft/signalr'
import { afterAll, afterEach, describe, expect, onTestFinished, test, vi } from 'vitest'
import { WebSocket } from 'ws'
import { type Line, readLines, type Value, withChange } from '../../test/support/feedReader.ts'
import { BUILT_IN_RACE_PATHS, FEED_LEAD_MS, MINUTE_MS } from '../session/calendar.ts'
import { TOPICS, type Topic } from '../session/feed/messages.ts'
import { startWeekend } from '../weekend.ts'
import type { HubFault } from './hubFaults.ts'

// Longer than two polls of `PATIENCE` together, so that a poll that gives up can report what it
// last saw before the test itself runs out of time.
vi.setConfig({ testTimeout: 90_000 })
const PATIENCE = { timeout: 30_000 }

const weekend = await startWeekend({ speed: 0 })
const { control, services } = weekend
const { recordedRace, running } = await control.getCalendar()
const token = await control.issueToken()
const expiredToken = await control.issueToken({ ageMs: 30 * 24 * 60 * MINUTE_MS })
const connections: HubConnection[] = []

// Tests change the one shared weekend, so a fault, speed or switched-off authorisation left behind
// would reach the next test. `splice(0)` also empties the list, so no connection is stopped twice.
afterEach(async () => {
  await Promise.all(connections.splice(0).map((connection) => connection.stop()))
  await control.clearHubFaults()
  await control.setSpeed(0)
  await control.setTimingAuthorisation(true)
})
afterAll(() => weekend.stop())

/**
 * An empty `bearer` sends no authorization header at all; leaving the argument out sends the valid
 * token.
 */
function download(path: string, bearer = token, base = `${services.liveTiming}/static/`) {
  return fetch(base + path, { headers: bearer ? { authorization: `Bearer ${bearer}` } : {} })
}

async function downloadLines(topic: Topic): Promise<Line[]> {
  const response = await download(`${recordedRace.path}${topic}.jsonStream`)
  return readLines(Buffer.from(await response.arrayBuffer()).toString())
}

async function subscribe(topics: readonly string[], authToken = token) {
  const connection = new HubConnectionBuilder()
    .withUrl(`${services.liveTiming}/signalrcore?authToken=${authToken}`)
    .configureLogging(LogLevel.None)
    .build()
  // Listed before it starts, so that `afterEach` also deals with a connection whose start is
  // refused.
  connections.push(connection)
  const messages: { topic: string; data: Value; ts: number; receivedTs: number }[] = []
  // Registered before the subscription, because messages may follow the answer at once. `ts` is
  // the hub's stamp and `receivedTs` the time of arrival; tests of lateness compare the two.
  connection.on('feed', (topic, data, utc) => {
    messages.push({ topic, data, ts: Date.parse(utc), receivedTs: Date.now() })
  })
  await connection.start()
  const state: Record<string, Value> = await connection.invoke('Subscribe', topics)
  return { connection, messages, state }
}

/** Inflated, without keyframe marks, and with times of day counted from the session's start. */
function comparable(value: Value, startTs: number): Value {
  // A string is a compressed topic, an object a plain one, from which `JSON.stringify` leaves out
  // the undefined `_kf`. Dates then become offsets: with a start at 12:00:00.000, a stamp of
  // 12:00:01.500 turns into 1500, so sessions held at different times can be equal.
  const json =
    typeof value === 'string'
      ? String(inflateRawSync(Buffer.from(value, 'base64')))
      : JSON.stringify({ ...value, _kf: undefined })
  return JSON.parse(
    json
      .replace(/\d{4}-[\d-]+T[\d:]+\.\d+Z/g, (utc) => String(Date.parse(utc) - startTs))
      // Race control writes whole seconds, which fall differently for every start time.
      .replace(/("Utc":"[\d-]+T| )\d\d:\d\d:\d\d"/g, (_, before) =>
        before === ' ' ? '"' : '"Utc":""',
      ),
  )
}

describe('the hub', () => {
  test('answers "Subscribe" with what the archive adds up to, at ten times', async () => {
    // The running and the recorded session have different infos, so this topic is checked by
    // itself below.
    const topics = TOPICS.filter((topic) => topic !== 'SessionInfo')
    const files = await Promise.all(topics.map(downloadLines))
    // For each topic, the state added up so far and the first line not yet used.
    const folds = topics.map(() => ({ value: undefined as Value, next: 0 }))

    // The moments have to rise: `next` only moves forward, so an earlier moment would be compared
    // with a state that already holds later lines.
    for (const minutes of [-12, 0.1, 7.3, 11.5, 23, 33.3, 47, 61.7, 80, 99]) {
      await control.moveSession(minutes * MINUTE_MS)
      const { wallTs, sessionMs } = await control.getSessionClock()
      const { state } = await subscribe([...TOPICS, 'LapTimeSeries'])
      // Held still, the session is dated from the moment it was moved.
      const startTs = Date.parse(state.SessionData.StatusSeries[0].Utc) + FEED_LEAD_MS
      // The wall clock goes on while the session stands still. If the clock is read 2 seconds
      // after the move, the start reckoned from it lies 2000 ms after the one in the feed, but it
      // can't lie before it.
      expect(wallTs - sessionMs - startTs).toBeGreaterThanOrEqual(0)
      expect(state.SessionInfo).toMatchObject({ Path: running.path, _kf: true })

      for (const [index, topic] of topics.entries()) {
        const fold = folds[index] as (typeof folds)[number]
        const lines = files[index] as Line[]
        // Stops at the first line after the session's present, which stays unused for the next
        // moment.
        for (const { sessionMs: atMs, data } of lines.slice(fold.next)) {
          if (atMs > sessionMs) break
          fold.value = withChange(fold.value, data)
          fold.next++
        }
        // Before a topic's first line both sides are undefined and count as equal. Otherwise each
        // side's dates are counted from its own session's start.
        expect(state[topic] && comparable(state[topic], startTs), `${topic} at ${minutes}`).toEqual(
          fold.value && comparable(fold.value, recordedRace.startTs),
        )
      }
    }
  })

  test('goes on from its answer without a gap, and stamps messages with the present at any speed', async () => {
    await control.moveSession('pitStop')
    await control.setSpeed(40)
    const beforeTs = Date.now()
    const early = await subscribe(['TimingData'])
    await expect.poll(() => early.messages.length, PATIENCE).toBeGreaterThan(400)
    await control.setSpeed(0)

    const { state } = await subscribe(['TimingData'])
    // The second subscriber's answer is the state at the standstill, and the first one's answer
    // plus its messages must add up to the same. A lost or doubled message could show as a
    // difference. It polls because the last messages may still be under way, and clones so that
    // each try starts from the untouched answer.
    await expect
      .poll(
        () =>
          early.messages.reduce(
            (all, { data }) => withChange(all, data),
            structuredClone(early.state.TimingData),
          ),
        PATIENCE,
      )
      .toEqual(state.TimingData)
    // At 40 times the speed, stamps in session time would soon run ahead of the wall clock.
    // Filtering for the wrong ones makes a failure list them.
    expect(early.messages.filter(({ ts, receivedTs }) => ts < beforeTs || ts > receivedTs)).toEqual(
      [],
    )
    expect(Object.keys(state)).toEqual(['TimingData'])
  })

  test('cuts its subscribers when the session is moved', async () => {
    const { connection } = await subscribe(['TrackStatus'])
    await control.moveSession('redFlag', 1000)
    // The client was built without automatic reconnection, so a cut ends in this state and a new
    // subscription is needed.
    await expect.poll(() => connection.state, PATIENCE).toBe('Disconnected')
    expect((await subscribe(['TrackStatus'])).state.TrackStatus.Status).toBe('5')
  })

  test('keeps a heartbeat after the end, so that a client can start playing', async () => {
    await control.moveSession('end', MINUTE_MS)
    // The speed is still 0 here, so the heartbeat can't depend on the session's time moving on.
    const { messages } = await subscribe(['Heartbeat'])
    await expect.poll(() => messages.length, PATIENCE).toBeGreaterThan(0)
  })

  test('wants a valid token unless that is switched off, and a well-formed call', async () => {
    // The client negotiates first, so the refusal already comes from that request and makes
    // `start` reject.
    await expect(subscribe([], '')).rejects.toThrow('401')
    await expect(subscribe([], expiredToken)).rejects.toThrow('401')
    await control.setTimingAuthorisation(false)
    const { connection } = await subscribe([], '')
    // A bad call fails only its own `invoke`; the second one needs the connection to be still
    // open.
    await expect(connection.invoke('Subscribe', 'TimingData')).rejects.toThrow('a list')
    await expect(connection.invoke('Listen', [])).rejects.toThrow('does not exist')
  })

  /** The laps announced while the leader does laps 2 to 5, the first two with `fault`. */
  async function announceLaps(fault: HubFault) {
    // The session stands still until both the subscription and the fault are in place, so lap 2
    // can't be announced before the fault counts.
    await control.moveSession(MINUTE_MS)
    const subscriber = await subscribe(['LapCount'])
    // `topic` and `times` come after the spread and so win over the fault's own. Two messages use
    // it up: laps 2 and 3 are hit, 4 and 5 arrive as usual.
    await control.addHubFault({ ...fault, topic: 'LapCount', times: 2 })
    await control.setSpeed(400)
    return { ...subscriber, laps: () => subscriber.messages.map(({ data }) => data.CurrentLap) }
  }

  test.each<[HubFault['type'], number[]]>([
    ['drop', [4, 5]],
    ['repeat', [2, 2, 3, 3, 4, 5]],
  ])('can %s messages', async (type, expected) => {
    const { laps } = await announceLaps({ type } as HubFault)
    // The session runs on while this polls, so later laps may already follow the expected ones.
    await expect.poll(() => laps().slice(0, expected.length), PATIENCE).toEqual(expected)
  })

  test('can deliver late', async () => {
    const { laps, messages } = await announceLaps({ type: 'late', delayMs: 1500 })
    await expect.poll(laps, PATIENCE).toContain(2)
    const late = messages.find(({ data }) => data.CurrentLap === 2)
    // The message keeps its stamp, so the delay of 1500 ms shows between stamp and arrival; the
    // limit leaves 100 ms of play.
    expect(late && late.receivedTs - late.ts).toBeGreaterThan(1400)
  })

  test("can send what isn't JSON", async () => {
    const { connection, laps } = await announceLaps({ type: 'notJson' })
    await expect.poll(() => connection.state, PATIENCE).toBe('Disconnected')
    expect(laps()).not.toContain(2)
  })
})

test('the other services answer while the first subscriber waits for the session to be simulated', async () => {
  // With a seed of its own, for simulated sessions are kept.
  const fresh = await startWeekend({ seed: 5, timingAuthorisation: false })
  onTestFinished(fresh.stop)
  // A bare socket without negotiation or token, which the switched-off authorisation lets in, so
  // the upgrade is the only timing request.
  const socket = new WebSocket(`${fresh.services.liveTiming}/signalrcore`)
  // Listens before anything is awaited, or the event could pass unnoticed.
  const opened = once(socket, 'open')

  // Once the request is on record, the upgrade is waiting for the feed. The short interval leaves
  // as much of that wait as possible for the checks below.
  await expect
    .poll(() => fresh.control.getRequests({ service: 'timing' }), { ...PATIENCE, interval: 1 })
    .toHaveLength(1)
  await fetch(`${fresh.services.f1rvAPIEndpoint}/api/v1/time`)
  // Still connecting after another service has answered: the simulation must have let other work
  // in between its steps.
  expect(socket.readyState).toBe(WebSocket.CONNECTING)
  await opened
})

describe('the archive', () => {
  const FILE = 'SessionInfo.jsonStream'

  test('has the recorded race under its own and the built-in paths, and on the mirror', async () => {
    const answers = await Promise.all([
      ...[recordedRace.path, ...BUILT_IN_RACE_PATHS].map((path) => download(path + FILE)),
      download(recordedRace.path + FILE, '', services.f1LivetimingProxyBaseURL),
    ])
    for (const answer of answers) {
      const [first] = readLines(Buffer.from(await answer.arrayBuffer()).toString())
      expect(first?.data).toMatchObject({ Key: recordedRace.key, Type: 'Race' })
    }
  })

  // Each request is a function, so that it is sent inside its own test and not while the table is
  // built.
  test.each<[string, () => Promise<Response>, number, string]>([
    ['no token', () => download(recordedRace.path + FILE, ''), 401, 'Unauthorized'],
    [
      'an expired token',
      () => download(recordedRace.path + FILE, expiredToken),
      401,
      'Unauthorized',
    ],
    ['the running session', () => download(running.path + FILE), 403, 'AccessDenied'],
    ['an unknown session', () => download(`2020/a/b/${FILE}`), 404, 'NoSuchKey'],
    [
      'a compressed topic under its plain name',
      () => download(`${recordedRace.path}CarData.jsonStream`),
      404,
      'NoSuchKey',
    ],
    [
      'a token on the mirror',
      () => download(recordedRace.path + FILE, token, services.f1LivetimingProxyBaseURL),
      400,
      'token',
    ],
  ])('refuses %s', async (_name, request, status, text) => {
    const answer = await request()
    expect([answer.status, await answer.text()]).toEqual([status, expect.stringContaining(text)])
  })

  test('has the clip of a radio capture of the running session', async () => {
    await control.moveSession('teamRadio')
    const { state } = await subscribe(['TeamRadio'])
    const answer = await download(running.path + state.TeamRadio.Captures.at(-1).Path)
    const clip = Buffer.from(await answer.arrayBuffer())
    // A RIFF header gives the file's size without its own first 8 bytes. With 19,280 samples it
    // says 36 + 19,280 = 19,316, and the file has 19,324 bytes.
    expect([clip.toString('ascii', 0, 4), clip.readUInt32LE(4)]).toEqual(['RIFF', clip.length - 8])
  })
})
