/*
 * Carries channel messages, requests and message ports over a single `send` function, and takes
 * everything inbound through `receive`. `invoke` numbers its request and keeps a promise under
 * that number until an answer or a failure with the same id settles it. An event creates a
 * `PagePort` for each port id it brings, and later port messages are routed by that id.
 */
import type { FromPage, ToPage } from '../ipc/wire.ts'

type Send = (message: FromPage) => void
type Listener = (event: { ports: PagePort[] }, ...args: unknown[]) => void

/** The page's side of `ipcMain` and of message ports. */
export function createIpcRenderer(send: Send) {
  const listeners = new Map<string, readonly Listener[]>()
  const requests = new Map<number, PromiseWithResolvers<unknown>>()
  const ports = new Map<number, PagePort>()
  let lastRequestId = 0

  const ipcRenderer = {
    send: (channel: string, ...args: unknown[]) => send({ type: 'send', channel, args }),
    async invoke(channel: string, ...args: unknown[]): Promise<unknown> {
      const id = ++lastRequestId
      // If `send` throws, the promise of this async function rejects, and no entry stays behind in
      // `requests`, which is filled only afterwards.
      send({ type: 'invoke', id, channel, args })
      const request = Promise.withResolvers<unknown>()
      requests.set(id, request)
      return request.promise
    },
    on(channel: string, listener: Listener): void {
      // A new list replaces the old one here and in `removeListener`, so a listener that adds or
      // removes others doesn't disturb the loop in `receive`.
      listeners.set(channel, [...(listeners.get(channel) ?? []), listener])
    },
    removeListener(channel: string, listener: Listener): void {
      const others = listeners.get(channel)?.filter((candidate) => candidate !== listener)
      if (others?.length) listeners.set(channel, others)
      else listeners.delete(channel)
    },
  }

  function openPort(portId: number): PagePort {
    const port = new PagePort(portId, send)
    ports.set(portId, port)
    return port
  }

  function receive(message: ToPage): void {
    switch (message.type) {
      case 'event': {
        const event = { ports: message.portIds.map(openPort) }
        for (const listener of listeners.get(message.channel) ?? []) {
          // One listener's error is reported as uncaught, and the remaining listeners still run.
          try {
            listener(event, ...message.args)
          } catch (error) {
            reportError(error)
          }
        }
        break
      }
      case 'answer':
        requests.get(message.id)?.resolve(message.value)
        requests.delete(message.id)
        break
      case 'failure':
        requests.get(message.id)?.reject(new Error(message.message))
        requests.delete(message.id)
        break
      case 'port-message':
        ports.get(message.portId)?.receive(message.data)
        break
      case 'port-close':
        ports.get(message.portId)?.dispatchEvent(new Event('close'))
        ports.delete(message.portId)
        break
    }
  }

  return { ipcRenderer, receive }
}

/** Stands in for a `MessagePort`; a real one would copy every message a second time. */
class PagePort extends EventTarget {
  readonly #portId: number
  readonly #send: Send
  /**
   * An array while the port hasn't started, undefined from then on. `receive` decides by it
   * whether to queue or to dispatch.
   */
  #waiting: unknown[] | undefined = []
  #onmessage: ((event: Event) => void) | null = null

  constructor(portId: number, send: Send) {
    super()
    this.#portId = portId
    this.#send = send
    // Reads the field at each message, so a handler assigned later takes over without being
    // registered anew.
    this.addEventListener('message', (event) => this.#onmessage?.(event))
  }

  set onmessage(listener: ((event: Event) => void) | null) {
    this.#onmessage = listener
    this.start()
  }

  start(): void {
    // The delay lets the code that starts the port finish attaching its listeners before the
    // queued messages arrive.
    queueMicrotask(() => {
      const waiting = this.#waiting ?? []
      // Cleared before the loop, since `receive` would otherwise push each message back onto the
      // very array being walked, without end.
      this.#waiting = undefined
      for (const data of waiting) this.receive(data)
    })
  }

  postMessage(data: unknown): void {
    this.#send({ type: 'port-message', portId: this.#portId, data })
  }

  close(): void {
    this.#send({ type: 'port-close', portId: this.#portId })
  }

  receive(data: unknown): void {
    if (this.#waiting) this.#waiting.push(data)
    else this.dispatchEvent(new MessageEvent('message', { data }))
  }
}
