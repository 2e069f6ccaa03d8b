/*
 * Checks which WebSocket client the module picks and how the constructor's arguments reach it. The
 * choice is made while the module loads, so each test imports it anew against its own `net`: an
 * empty one leads to a real server on this machine, one with a `WebSocket` to a mock that records
 * its calls.
 */
import { once } from 'node:events'
import type { AddressInfo } from 'node:net'
import { expect, onTestFinished, test, vi } from 'vitest'
import { WebSocketServer } from 'ws'

function loadWith(net: object) {
  // Without the reset, the second import would return the cached module, with the first test's
  // client.
  vi.resetModules()
  vi.doMock('electron', () => ({ net }))
  return import('./MainWebSocket.ts')
}

test("without a client in the shell, the runtime's connects with the protocol and the headers", async () => {
  // Port 0 lets the system choose a free one, so the number can be read only after `listening`.
  const server = new WebSocketServer({ host: '127.0.0.1', port: 0 })
  onTestFinished(() => server.close())
  // One message proves both arguments: protocol `hub` and header `10` come back as `hub 10`.
  server.on('connection', (peer, { headers }) => peer.send(`${peer.protocol} ${headers.series}`))
  await once(server, 'listening')
  const { MainWebSocket } = await loadWith({})

  const { port } = server.address() as AddressInfo
  const socket = new MainWebSocket(`ws://127.0.0.1:${port}`, 'hub', { headers: { series: '10' } })
  onTestFinished(() => socket.close())

  const greeting = new Promise((resolve) =>
    socket.addEventListener('message', ({ data }) => resolve(data)),
  )
  expect(await greeting).toBe('hub 10')
})

test("the shell's client gets the protocols among its options", async () => {
  const WebSocket = vi.fn()
  const { MainWebSocket } = await loadWith({ WebSocket })

  new MainWebSocket('wss://a.test')
  new MainWebSocket('wss://a.test', undefined, { origin: 'b' })
  new MainWebSocket('wss://a.test', ['hub'], { origin: 'b' })

  expect(WebSocket.mock.calls).toEqual([
    ['wss://a.test'],
    ['wss://a.test', { origin: 'b' }],
    ['wss://a.test', { origin: 'b', protocols: ['hub'] }],
  ])
})
