/*
 * Tests the IndyCar feed from the socket up to the window, with a fake WebSocket and fake timers
 * in place of the network and the clock. Each socket that the code opens adds itself to a list,
 * and the tests drive the newest one by hand: they play the server's replies, send frames encoded
 * with the real schema, or close it. Time moves when a test advances it, so delays and retry waits
 * can be checked exactly.
 */
import { act, fireEvent, screen } from '@testing-library/react'
import protobuf from 'protobufjs'
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import type { IndycarTimingState } from '../../../shared/indycar/state.ts'
import { services } from '../../../shared/services.ts'
import { renderPage } from '../../../test/support/pages.tsx'
import { IndyCarLiveTiming } from '../IndyCarLiveTiming.tsx'
import schema from './erp.proto?raw'
import { IndycarRealtimeFeed } from './IndycarRealtimeFeed.ts'

/**
 * The port has to survive into the socket's address and `?old=1` has to go, as the first test
 * checks.
 */
const CONFIGURATION = {
  APPSYNC_URI: 'https://a1.appsync-api.example:8443/graphql?old=1',
  APPSYNC_APIKEY: 'key-4711',
}
const Frame = protobuf.parse(schema).root.lookupType('ErpMessage')

let sockets: FakeSocket[] = []

class FakeSocket extends EventTarget {
  readonly sentTypes: string[] = []
  readonly url: string

  constructor(url: string) {
    super()
    this.url = url
    sockets.push(this)
  }

  send = (text: string) => this.sentTypes.push(JSON.parse(text).type)
  /**
   * Fires synchronously, also when the code under test closes the socket, so a remover must drop
   * its listeners before it closes.
   */
  close = () => this.dispatchEvent(new Event('close'))
  receive = (message: object) =>
    this.dispatchEvent(new MessageEvent('message', { data: JSON.stringify(message) }))
  receiveFrame = (data: string) =>
    this.receive({ type: 'data', payload: { data: { subscribe: { data } } } })

  /**
   * Replies are delivered one by one and synchronously, so the code has sent its next message
   * before the next reply arrives.
   */
  shakeHands(...replies: string[]): void {
    this.dispatchEvent(new Event('open'))
    for (const type of replies) this.receive({ type })
  }
}

const latest = () => sockets.at(-1) as FakeSocket
const encode = (frame: object) =>
  btoa(String.fromCharCode(...Frame.encode(Frame.fromObject(frame)).finish()))
/**
 * 2 ** 40 doesn't fit in 32 bits, so it shows that large timestamps come back as plain numbers.
 */
const texts = (...list: string[]) => ({
  messages: list.map((msg) => ({ header: { command: 'M' }, timeStamp: 2 ** 40, msg })),
})

/**
 * Connects without playing. The only timer is then a planned retry, which the tests that count or
 * advance timers rely on.
 */
function startFeed() {
  const states: IndycarTimingState[] = []
  const onGiveUp = vi.fn()
  const feed = new IndycarRealtimeFeed({ onState: (state) => states.push(state), onGiveUp })
  const disconnect = feed.connect(CONFIGURATION)
  onTestFinished(disconnect)
  return { feed, states, onGiveUp, disconnect }
}

beforeEach(() => {
  sockets = []
  vi.useFakeTimers()
  vi.stubGlobal('WebSocket', FakeSocket)
  vi.spyOn(console, 'info').mockReturnValue()
  vi.spyOn(console, 'warn').mockReturnValue()
  vi.spyOn(console, 'error').mockReturnValue()
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test('the socket goes to the realtime host, and an error reply ends the handshake', () => {
  startFeed()
  // The error reply uses up the pending step, so `start` isn't sent, and the `ka` after it finds
  // no step to run.
  latest().shakeHands('connection_error', 'ka')
  const { host, pathname, searchParams } = new URL(latest().url)
  expect([host + pathname, ...[...searchParams.values()].map((value) => atob(value))]).toEqual([
    'a1.appsync-realtime-api.example:8443/graphql',
    '{"host":"a1.appsync-api.example:8443","x-api-key":"key-4711"}',
    '{}',
  ])
  expect(latest().sentTypes).toEqual(['connection_init'])
})

test('frames wait for the delay, replace only what they carry, and a bad one is dropped', () => {
  const { feed, states } = startFeed()
  const stopPlaying = feed.play(700)
  latest().shakeHands('connection_ack', 'start_ack')
  latest().receiveFrame(encode({ ...texts('a', 'b'), isDifferential: true }))
  // A message record that lacks its required fields.
  latest().receiveFrame(btoa('\xb2\x06\x00'))
  // The first frame came at 0 and is still short of its 700 ms.
  vi.advanceTimersByTime(690)
  latest().receiveFrame(encode(texts('c')))
  latest().receiveFrame(encode({ messages: [], isDifferential: false }))
  expect(states).toEqual([])

  // At 740 ms the first frame is due, while the two from 690 ms would wait until 1390. Playing on
  // without a delay then applies both in one tick, which makes two states in all.
  vi.advanceTimersByTime(50)
  stopPlaying()
  onTestFinished(feed.play(0))
  vi.advanceTimersByTime(1000)
  const header = { command: 'M', typeOfRecord: '', sequenceNumber: 0, preamble: '' }
  const decoded = (msg: string) => ({ header, timeStamp: 2 ** 40, priority: 0, msg })
  // An empty `messages` list doesn't count as carried, so `c` stays, while the explicit false does
  // replace the earlier true.
  expect(states).toEqual([
    { messages: ['a', 'b'].map(decoded), isDifferential: true },
    { messages: [decoded('c')], isDifferential: false },
  ])
})

test('attempts wait ever longer, and only eleven closes in a row end them', () => {
  const { onGiveUp } = startFeed()
  // The next timer is the planned retry, so the time that passes is the wait in seconds, and a new
  // socket is open on return.
  function closeAndWait(): number {
    const closedAt = Date.now()
    latest().close()
    vi.advanceTimersToNextTimer()
    return (Date.now() - closedAt) / 1000
  }
  expect([closeAndWait(), closeAndWait()]).toEqual([1, 2])
  // The connection was accepted but the subscription refused, so the count of closes isn't reset
  // and the wait grows to 4 s.
  latest().shakeHands('connection_ack', 'error')
  expect(closeAndWait()).toBe(4)
  latest().shakeHands('connection_ack', 'start_ack')
  expect(Array.from({ length: 10 }, closeAndWait)).toEqual([1, 2, 4, 8, 16, 30, 30, 30, 30, 30])
  expect(onGiveUp).not.toHaveBeenCalled()
  // The eleventh close since the last successful subscription.
  latest().close()
  expect([onGiveUp.mock.calls.length, vi.getTimerCount()]).toEqual([1, 0])
})

test('disconnecting drops the attempt that was planned', () => {
  const { disconnect } = startFeed()
  latest().close()
  disconnect()
  expect(vi.getTimerCount()).toBe(0)
})

test('a window that has given up says so, and tries again on request', async () => {
  Object.assign(services, { indycarMobileCDN: 'https://cdn.example' })
  vi.stubGlobal('fetch', async () => ({ json: async () => ({ data: CONFIGURATION }) }))
  await renderPage(<IndyCarLiveTiming />)
  // 30 s covers the longest wait, so each of the eleven rounds finds a new socket to close.
  for (let close = 0; close <= 10; close++) {
    await act(() => vi.advanceTimersByTimeAsync(30_000))
    act(() => void latest().close())
  }
  expect(sockets).toHaveLength(11)
  fireEvent.click(screen.getByRole('button', { name: 'Try again' }))
  expect([sockets.length, screen.queryByRole('alert')]).toEqual([12, null])
})
