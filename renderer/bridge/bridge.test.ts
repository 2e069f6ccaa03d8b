/*
 * Tests the bridge and the engine port client against a fake `ipcRenderer`: an event emitter
 * stands for messages from the main process, and a mocked `invoke` records what the page sends.
 * Each test emits on a channel and then compares the recorded calls or the messages posted to a
 * fake port.
 */
import type { EventEmitter } from 'node:events'
import { ipcRenderer } from 'electron'
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { RendererIpcMethod } from '../../shared/ipc/rendererIpc.ts'
import { f1rv } from './bridge.ts'
import { createEnginePortClient } from './enginePort.ts'

// Vitest hoists this call above the imports, so the factory has to import `EventEmitter` itself.
vi.mock('electron', async () => {
  const { EventEmitter } = await import('node:events')
  return { ipcRenderer: Object.assign(new EventEmitter(), { invoke: vi.fn() }) }
})

const invoke = vi.mocked(ipcRenderer.invoke)
const fromMain: EventEmitter = ipcRenderer

beforeEach(() => {
  // This also drops the port listener that `bridge.ts` registers when it is imported, and those of
  // clients from earlier tests. Only the client a test creates itself then receives the port.
  fromMain.removeAllListeners()
  invoke.mockReset().mockResolvedValue(undefined)
})

test("a failed request has the handler's own text", async () => {
  invoke.mockRejectedValue(
    new Error("Error invoking remote method 'f1tv:auth:sign-in': IPCError: Wrong password"),
  )
  await expect(f1rv.f1tvAuth.signIn()).rejects.toThrow(/^Wrong password$/)
})

test('a page function answers the main process, with its failure too, until it is removed', async () => {
  const getLatency = vi.fn().mockResolvedValueOnce(30).mockRejectedValueOnce(new Error('No player'))
  const request = (id: number) => fromMain.emit('f1rv:ipc:send:player:get-live-latency', {}, id)

  const remove = f1rv.ipc.handle(RendererIpcMethod.PLAYER_GET_LIVE_LATENCY, getLatency)
  request(1)
  request(2)
  remove()
  request(3)

  // The replies are sent after an await, so the calls aren't there yet when `emit` returns.
  await expect
    .poll(() => invoke.mock.calls)
    .toEqual([
      ['f1rv:ipc:resolve', 1, 30],
      ['f1rv:ipc:reject', 2, new Error('No player')],
    ])
  expect(getLatency).toHaveBeenCalledTimes(2)
})

describe('the engine port', () => {
  function handOverPort() {
    const posted: unknown[] = []
    const port = {
      postMessage: (message: unknown) => posted.push(message),
      start() {},
      onmessage(_event: { data: unknown }) {},
    }
    fromMain.emit('lt-engine:port', { ports: [port] })
    // `onmessage` is looked up at delivery, because the client replaces it when the port arrives.
    return { posted, deliver: (data: unknown) => port.onmessage({ data }) }
  }

  test('is asked for once, and every port first gets the live subscriptions as they are now', () => {
    const engine = createEnginePortClient()
    engine.connect()
    engine.connect()
    engine.subscribe('dropped', 'f1')
    engine.unsubscribe('dropped')
    engine.subscribe('table', 'f1', ['DriverList'])
    engine.subscribe('map', 'f1')
    engine.subscribe('table', 'f1', ['TimingData'])
    const table = { type: 'subscribe', id: 'table', series: 'f1', topics: ['TimingData'] }

    const first = handOverPort()
    engine.unsubscribe('map')
    const second = handOverPort()

    expect(invoke.mock.calls).toEqual([['lt-engine:connect']])
    // `table` was subscribed first and keeps its place in the map when its topics change.
    // `dropped` is gone from the map, so only its waiting unsubscribe follows. The last message
    // comes from the later `unsubscribe('map')`, posted directly to this port.
    expect(first.posted).toEqual([
      table,
      { type: 'subscribe', id: 'map', series: 'f1' },
      { type: 'unsubscribe', id: 'dropped' },
      { type: 'unsubscribe', id: 'map' },
    ])
    // `map` was forgotten and the queue was emptied by the first port, so one subscription
    // remains.
    expect(second.posted).toEqual([table])
  })

  test('gives an event to the listeners of its id, also when one of them fails', () => {
    const engine = createEnginePortClient()
    const [kept, removed, other] = [vi.fn(), vi.fn(), vi.fn()]
    engine.on('table', () => {
      throw new Error('a broken listener')
    })
    engine.on('table', kept)
    engine.on('table', removed)()
    engine.on('map', other)

    handOverPort().deliver({ id: 'table', type: 'status' })

    expect([kept, removed, other].map(({ mock }) => mock.calls)).toEqual([
      [[{ id: 'table', type: 'status' }]],
      [],
      [],
    ])
  })
})
