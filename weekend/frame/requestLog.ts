import type { IncomingHttpHeaders, IncomingMessage } from 'node:http'
import { matching, type RequestPattern } from './faults.ts'
import type { ServiceName } from './listen.ts'

export interface ReceivedRequest {
  readonly service: ServiceName
  readonly method: string
  /** Path and query. */
  readonly url: string
  readonly headers: IncomingHttpHeaders
  readonly receivedAtMs: number
  /** Absent while unanswered, and for WebSockets. */
  status?: number
}

const KEPT_PER_SERVICE = 1000

/** The latest requests, by service, so that a stream's segments don't push a sign-in out. */
export class RequestLog {
  readonly #requests = new Map<ServiceName, ReceivedRequest[]>()

  add(service: ServiceName, { method = 'GET', url = '/', headers }: IncomingMessage) {
    const entry: ReceivedRequest = { service, method, url, headers, receivedAtMs: Date.now() }
    const entries = this.#requests.get(service) ?? []
    if (entries.push(entry) > KEPT_PER_SERVICE) entries.shift()
    this.#requests.set(service, entries)
    return entry
  }

  find(pattern: RequestPattern): ReceivedRequest[] {
    return this.#requests.get(pattern.service)?.filter(matching(pattern)) ?? []
  }

  clear(): void {
    this.#requests.clear()
  }
}
