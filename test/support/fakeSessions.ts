// The part of the stand-in for `electron` that holds cookies and secrets. Its requests are real.

import { EventEmitter } from 'node:events'
import { vi } from 'vitest'
import { WebRequest } from '../../shell/session/WebRequest.ts'

/**
 * Keeps cookies in memory while requests go out over the real `fetch`: its own `fetch` adds and
 * collects cookies around `send`, which applies the header rule.
 */
class FakeSession {
  readonly #cookies = new Map<string, Electron.CookiesSetDetails>()

  /** One jar for all hosts and paths: on the weekend, every service is on the same host. */
  readonly cookies = {
    get: async () => [...this.#cookies.values()],
    set: async (cookie: Electron.CookiesSetDetails) =>
      void this.#cookies.set(cookie.name ?? '', cookie),
    remove: async (_url: string, name: string) => void this.#cookies.delete(name),
    flushStore: async () => {},
  }

  readonly webRequest = new WebRequest()
  setCertificateVerifyProc = vi.fn<Electron.Session['setCertificateVerifyProc']>()
  clearStorageData = async () => this.#cookies.clear()

  async fetch(url: string, init: RequestInit = {}): Promise<Response> {
    const headers = new Headers(init.headers)
    // Stored cookies go out only with credentials 'include', yet those of a response are kept
    // either way.
    if (init.credentials === 'include') {
      for (const { name, value } of this.#cookies.values())
        headers.append('cookie', `${name}=${value}`)
    }
    const response = await this.send(url, { ...init, headers })
    for (const line of response.headers.getSetCookie()) {
      // `sid=abc; Path=/` splits into `sid`, `abc`, ` Path` and `/`: the first two are kept, the
      // attributes dropped.
      const [name, value] = line.split(/[=;]/)
      await this.cookies.set({ url, name, value })
    }
    return response
  }

  /** Applies the session's request rule, and leaves cookies alone. */
  async send(url: string, init?: RequestInit): Promise<Response> {
    if (this.webRequest.wildcards().length === 0) return fetch(url, init)
    const { requestHeaders } = await this.webRequest.beforeSendHeaders(
      { url, method: init?.method ?? 'GET', resourceType: 'other' },
      Object.fromEntries(new Headers(init?.headers)),
    )
    // Where the rule returns no headers, the caller's own stand.
    const headers = (requestHeaders as Record<string, string> | undefined) ?? init?.headers
    return fetch(url, { ...init, headers })
  }
}

const partitions = new Map<string, FakeSession>()

export const session = {
  defaultSession: new FakeSession(),
  fromPartition(name: string): FakeSession {
    // The same name gives the same session again, so callers share its cookies and request rule.
    const partition = partitions.get(name) ?? new FakeSession()
    partitions.set(name, partition)
    return partition
  },
}

interface RequestOptions extends RequestInit {
  readonly url: string
  readonly session: FakeSession
}

export const net = {
  fetch: (url: string, init?: RequestInit) => session.defaultSession.send(url, init),

  // Nothing is sent before `end`, which leaves the caller time to attach listeners.
  request({ url, session: partition, ...init }: RequestOptions) {
    const request = new EventEmitter()
    function report({ status, headers }: Response): void {
      // `fetch` follows redirects by itself unless `init` says `redirect: 'manual'`, so a
      // redirect's location shows up here only then.
      if (headers.has('location')) request.emit('redirect', status, 'GET', headers.get('location'))
      else request.emit('response', { statusCode: status })
    }
    return Object.assign(request, {
      abort: () => {},
      end(body?: string): void {
        // The failure handler stands beside `report`, not after it, so an exception from a
        // listener isn't emitted as a request error.
        partition
          .fetch(url, { ...init, body })
          .then(report, (error) => request.emit('error', error))
      },
    })
  },
}

const SEAL = 'sealed:'

/** Offers no encryption until a test says so. */
export const safeStorage = {
  isEncryptionAvailable: vi.fn(() => false),
  getSelectedStorageBackend: vi.fn(() => 'gnome_libsecret'),
  // The seal ends up last and backwards: `ab` gives the bytes of `ba:delaes`.
  encryptString: (text: string) => Buffer.from(SEAL + text).reverse(),
  decryptString(bytes: Buffer): string {
    // `reverse` works in place, so it runs on a copy: the caller's bytes stay as they were and can
    // be decrypted again.
    const text = Buffer.from(bytes).reverse().toString()
    if (!safeStorage.isEncryptionAvailable() || !text.startsWith(SEAL))
      throw new Error("Can't decrypt")
    return text.slice(SEAL.length)
  },
}
