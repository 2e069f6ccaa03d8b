import { STATUS_CODES } from 'node:http'
import type { ServiceName } from './listen.ts'

/** Which requests are meant. */
export interface RequestPattern {
  readonly service: ServiceName
  /** A regular expression, searched for in path and query. Without it, every request. */
  readonly path?: string
}

/** Lasts until `clearFaults`, unless it says for how many requests or for how long. */
export type Fault = RequestPattern & { readonly times?: number; readonly forMs?: number } & (
    | {
        readonly type: 'refuse'
        readonly status: number
        /** A text is sent as it is, anything else as JSON. */
        readonly body?: unknown
        readonly headers?: Readonly<Record<string, string>>
      }
    /** Requests wait and open WebSockets fall silent; both go on when the fault is lifted. */
    | { readonly type: 'stall' }
    | { readonly type: 'slow'; readonly delayMs: number }
    /** Also cuts the connections that are open now; with `times: 0`, only those. */
    | { readonly type: 'cut' }
    /** Answers 200 with a web page, as a hotel's network does. */
    | { readonly type: 'notJson' }
  )

/** A request that is being answered, or an open WebSocket. */
export interface Exchange {
  readonly service: ServiceName
  readonly url: string
  answer(status: number, headers: Readonly<Record<string, string>>, body: string): void
  cut(): void
  /** Keeps back what the service writes, until the returned function is called. */
  hold(): () => void
}

interface ActiveFault {
  readonly fault: Fault
  readonly lifted: PromiseWithResolvers<void>
  timesLeft: number
  timer?: NodeJS.Timeout
}

export class Faults {
  readonly #active = new Set<ActiveFault>()
  readonly #open = new Set<Exchange>()

  add(fault: Fault): void {
    const active: ActiveFault = {
      fault,
      lifted: Promise.withResolvers(),
      timesLeft: fault.times ?? Number.POSITIVE_INFINITY,
    }
    for (const exchange of [...this.#open].filter(matching(fault))) {
      if (fault.type === 'cut') exchange.cut()
      if (fault.type === 'stall') void active.lifted.promise.then(exchange.hold())
    }
    if (fault.forMs !== undefined) active.timer = setTimeout(() => this.#lift(active), fault.forMs)
    this.#active.add(active)
  }

  clear(service?: ServiceName, path?: string): void {
    for (const active of this.#active) {
      if (path !== undefined && active.fault.path !== path) continue
      if (!service || active.fault.service === service) this.#lift(active)
    }
  }

  /** Plays the oldest fault that fits; true when the service should answer after all. */
  async admit(exchange: Exchange): Promise<boolean> {
    this.#open.add(exchange)
    const active = [...this.#active].find(
      ({ fault, timesLeft }) => timesLeft > 0 && matching(fault)(exchange),
    )
    if (!active) return true
    active.timesLeft--

    const { fault } = active
    switch (fault.type) {
      case 'stall':
        await active.lifted.promise
        return this.#open.has(exchange)
      case 'slow':
        await new Promise((resolve) => setTimeout(resolve, fault.delayMs).unref())
        return this.#open.has(exchange)
      case 'cut':
        exchange.cut()
        return false
      case 'notJson':
        exchange.answer(200, { 'content-type': 'text/html' }, '<html><h1>Welcome</h1></html>')
        return false
      case 'refuse': {
        const { status, body = STATUS_CODES[status] ?? 'Refused', headers } = fault
        const isText = typeof body === 'string'
        exchange.answer(
          status,
          { 'content-type': isText ? 'text/plain' : 'application/json', ...headers },
          isText ? body : JSON.stringify(body),
        )
        return false
      }
    }
  }

  forget(exchange: Exchange): void {
    this.#open.delete(exchange)
  }

  #lift(active: ActiveFault): void {
    clearTimeout(active.timer)
    this.#active.delete(active)
    active.lifted.resolve()
  }
}

export function matching({ service, path = '' }: RequestPattern) {
  const expression = new RegExp(path)
  return (request: { readonly service: ServiceName; readonly url: string }) =>
    request.service === service && expression.test(request.url)
}
