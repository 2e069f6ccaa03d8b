/*
 * Runs the radio feed against a real WebSocket server on the local machine and compares the
 * statuses it emits with the lines it logs. The server decides whether to accept a connection, and
 * one test also plays the channel's side of the protocol by hand. Console output is collected
 * without its common prefix, afresh for each test.
 */
import { once } from 'node:events'
import type { AddressInfo } from 'node:net'
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { WebSocketServer } from 'ws'
import type { RadioFeedStatus } from '../../shared/liveTiming/engineProtocol.ts'
import { RadioFeed } from './radioFeed.ts'

const PREFIX = '[lt-engine] radio feed session=9517 '

let lines: string[]

beforeEach(() => {
  lines = []
  for (const level of ['info', 'warn'] as const) {
    vi.spyOn(console, level).mockImplementation((line: string) => {
      lines.push(line.replace(PREFIX, ''))
    })
  }
})
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

test('every failure is reported, but only the first and every twelfth are logged', async () => {
  // Only timeouts are faked, so the client's reconnect delays can be skipped while the network and
  // `setImmediate` go on in real time.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  let refusals = 25
  // Refuses while the counter goes from 25 down to 1, and accepts the 26th connection.
  const service = await startService(() => refusals-- <= 0)
  const { statuses } = startFeed(service.endpoint)

  // A failed attempt emits two statuses, one with the error and one for the closure; counting the
  // second kind tells when an attempt is quite over.
  const closes = () => statuses.filter(({ connected, error }) => !connected && !error).length
  for (let attempt = 1; attempt <= 25; attempt++) {
    while (closes() < attempt) await new Promise(setImmediate)
    vi.advanceTimersByTime(5000)
  }
  await once(service.server, 'connection')
  await expect.poll(() => statuses.at(-1)).toEqual({ connected: true })

  const error = 'Unexpected server response: 401'
  expect(statuses.filter((status) => status.error === error)).toHaveLength(25)
  expect(lines.filter((line) => line.startsWith('socket'))).toEqual([
    ...[1, 12, 24].map((attempt) => `socket error (attempt ${attempt}): ${error}`),
    'socket connected after 25 failed attempts',
  ])
})

test('the feed logs a refused join, comes back after a normal closure, and stops once', async () => {
  const service = await startService(() => true)
  const { feed, statuses } = startFeed(service.endpoint)
  const [peer] = await once(service.server, 'connection')
  const [joinReference, reference, topic] = JSON.parse((await once(peer, 'message'))[0])
  const refusal = { status: 'error', response: { reason: 'too early' } }
  // The reply repeats the references and topic of the join message, by which the client finds the
  // request it belongs to.
  peer.send(JSON.stringify([joinReference, reference, topic, 'phx_reply', refusal]))
  peer.close(1000, 'restart')
  await expect.poll(() => statuses, { timeout: 10_000 }).toHaveLength(3)
  feed.dispose()
  // The second call must add no further "stopped" line.
  feed.dispose()

  expect(statuses).toEqual([{ connected: true }, { connected: false }, { connected: true }])
  // Leaves out the "connecting to" line, whose port differs from run to run.
  expect(lines.slice(1)).toEqual([
    'socket connected',
    'channel join refused: {"reason":"too early"} (attempt 1)',
    'socket closed (code 1000, restart), reconnecting',
    'socket connected',
    'stopped after 0 transcriptions',
  ])
})

test('an endpoint that is no address is reported as an error', () => {
  // The failure is emitted inside the constructor, so the statuses are complete as soon as it
  // returns.
  expect(startFeed('nowhere').statuses).toEqual([{ connected: false, error: 'Invalid URL' }])
})

async function startService(verifyClient: () => boolean) {
  // Port 0 lets the system choose a free one.
  const server = new WebSocketServer({ host: '127.0.0.1', port: 0, verifyClient })
  onTestFinished(() => server.close())
  await once(server, 'listening')
  return { server, endpoint: `http://127.0.0.1:${(server.address() as AddressInfo).port}` }
}

function startFeed(f1rvAPIEndpoint: string) {
  const statuses: RadioFeedStatus[] = []
  const feed = new RadioFeed({
    sessionKey: '9517',
    config: { f1rvAPIEndpoint, appVersion: '2.7.1' },
    emit: (event) => event.type === 'radio-status' && statuses.push(event.status),
  })
  onTestFinished(() => feed.dispose())
  return { feed, statuses }
}
