/*
 * Plays a TLS service on a real port, orders faults through the control connection and checks what
 * fetch and WebSocket clients then experience. The tests share one frame, one service and one
 * temporary directory, so faults and logged requests are cleared after each of them. Paths under
 * "/hit" are the usual target, while "/other" shows that the rest goes untouched.
 */
import { once } from 'node:events'
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, afterEach, expect, test } from 'vitest'
import { WebSocket, WebSocketServer } from 'ws'
import { connectControl, serveControl } from './control.ts'
import type { Fault } from './faults.ts'
import { createFrame } from './frame.ts'
import { loadSecrets } from './secrets.ts'

const directory = await mkdtemp(join(tmpdir(), 'weekend-'))
const { frame, calls, stop } = await createFrame(directory)

/**
 * Has no port of its own: it gets only those sockets that passed the faults, and sends each
 * message back.
 */
const echo = new WebSocketServer({ noServer: true })
const { origin, routes } = await frame.listen('timing', {
  tls: true,
  onUpgrade: (request, socket, head) =>
    echo.handleUpgrade(request, socket, head, (peer) =>
      peer.on('message', (message) => peer.send(message)),
    ),
})
// Fits any path of one segment. The answer is JSON, so its text keeps the quotes: "fine".
routes.get('/:name', (_request, response) => response.json('fine'))

const controlListener = await frame.listen('control')
serveControl(controlListener, calls)
const control = connectControl<typeof calls>(controlListener.origin)

// A fault without `times` or `forMs`, such as the slow one below, would otherwise reach into the
// next test.
afterEach(async () => {
  await control.clearFaults()
  await control.clearRequests()
})

afterAll(async () => {
  await stop()
  await rm(directory, { recursive: true })
})

/**
 * A rejected fetch becomes the text "cut", so that a lost connection can be compared like an
 * answer.
 */
function ask(path: string): Promise<string> {
  return fetch(origin + path).then(
    async (response) => `${response.status} ${await response.text()}`,
    () => 'cut',
  )
}

/**
 * `once` rejects when an error comes before "open", which is how a refused handshake reaches the
 * caller.
 */
async function openSocket(): Promise<WebSocket> {
  const socket = new WebSocket(`${origin}/hub`)
  await once(socket, 'open')
  return socket
}

test('weekends that start at once share their secrets, and find them again', async () => {
  const fresh = join(directory, 'fresh')
  // Six loads race to create the same files; the seventh finds them finished.
  const all = await Promise.all(Array.from({ length: 6 }, () => loadSecrets(fresh)))
  all.push(await loadSecrets(fresh))
  const kinds = all.map((one) => one.certificate.cert + one.derive('key').toString('hex'))
  expect(new Set(kinds).size).toBe(1)
})

/**
 * Also serves as the pattern for the log. The expression is open at its end, so "/hit?a=1" fits
 * too.
 */
const ONCE = { service: 'timing', path: '^/hit', times: 1 } as const

test.each<[Fault, unknown]>([
  [{ ...ONCE, type: 'refuse', status: 451, body: { why: 'law' } }, '451 {"why":"law"}'],
  [{ ...ONCE, type: 'notJson' }, expect.stringContaining('200 <html>')],
  [{ ...ONCE, type: 'cut' }, 'cut'],
])('a fault hits only its path, and only as often as ordered: %j', async (fault, expected) => {
  await control.addFault(fault)
  // "/other" goes first to show that it doesn't use up the single time; the second "/hit" shows
  // that the fault is spent.
  const answers = [await ask('/other'), await ask('/hit'), await ask('/hit')]
  expect(answers).toEqual(['200 "fine"', expected, '200 "fine"'])
})

test('a stalled request is logged, and answered when the fault is lifted', async () => {
  await control.addFault({ ...ONCE, type: 'stall' })
  const answer = ask('/hit?a=1')
  // The request isn't awaited, so its arrival has to be polled for. It is logged before the fault
  // holds it.
  await expect.poll(() => control.getRequests(ONCE)).toHaveLength(1)
  await ask('/other')
  expect((await control.getRequests(ONCE))[0]).not.toHaveProperty('status')

  await control.clearFaults('timing')
  expect(await answer).toBe('200 "fine"')
  expect(await control.getRequests(ONCE)).toMatchObject([{ url: '/hit?a=1', status: 200 }])
})

test.each<Fault>([
  { service: 'timing', type: 'slow', delayMs: 200 },
  { service: 'timing', type: 'stall', forMs: 200 },
])('an answer comes late under %j', async (fault) => {
  // Taken before the fault is added, because `forMs` counts from then and not from the request.
  const startedAt = performance.now()
  await control.addFault(fault)
  expect(await ask('/hit')).toBe('200 "fine"')
  expect(performance.now() - startedAt).toBeGreaterThan(190)
})

test('WebSockets fall silent, are cut and are refused', async () => {
  const socket = await openSocket()
  const stalledAt = performance.now()
  // The socket is already open, so the echo is written but kept back until the fault ends.
  await control.addFault({ service: 'timing', type: 'stall', forMs: 200 })
  socket.send('hello')
  await once(socket, 'message')
  expect(performance.now() - stalledAt).toBeGreaterThan(190)

  // Listens before the cut is ordered, since the close may come before that call returns. 1006
  // means that no closing handshake took place.
  const closed = once(socket, 'close')
  await control.addFault({ service: 'timing', type: 'cut', times: 0 })
  expect((await closed)[0]).toBe(1006)

  await control.addFault({ service: 'timing', type: 'refuse', status: 429, times: 1 })
  await expect(openSocket()).rejects.toThrow('429')
  await openSocket()
})
