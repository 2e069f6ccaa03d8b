/*
 * Runs one HTTP request for a session and reports its course as events. Written chunks wait in
 * memory until `end`, when `#send` hands them to `fetchInSession` with the headers; the answer
 * comes out in 'response' as a readable stream that carries its status and headers. For a
 * redirect, `fetchInSession` calls back into `#mayFollow`, which emits 'redirect' and decides at
 * once. One abort controller covers both the fetch and the body, and its state also decides
 * whether a failure is emitted as 'error'.
 */
import { EventEmitter } from 'node:events'
import { Readable } from 'node:stream'
import { fetchInSession, type Redirect } from './fetch.ts'
import { type Session, session } from './Session.ts'

export interface RequestOptions extends Omit<Electron.ClientRequestConstructorOptions, 'session'> {
  readonly session?: Session
}

type Offered = Pick<
  Electron.ClientRequest,
  'abort' | 'followRedirect' | 'removeHeader' | 'setHeader'
>

/** What `net.request` gives. The body is collected and sent by `end`. */
export class ClientRequest extends EventEmitter implements Offered {
  readonly #options: RequestOptions
  readonly #headers = new Headers()
  readonly #chunks: Buffer[] = []
  readonly #aborter = new AbortController()
  #wantsRedirect = false

  constructor(options: RequestOptions) {
    super()
    this.#options = options
    for (const [name, value] of Object.entries(options.headers ?? {})) {
      this.setHeader(name, String(value))
    }
  }

  setHeader = (name: string, value: string) => this.#headers.set(name, value)
  removeHeader = (name: string) => this.#headers.delete(name)
  write = (chunk: string | Buffer) => void this.#chunks.push(Buffer.from(chunk))

  end(chunk?: string | Buffer): this {
    if (chunk) this.write(chunk)
    this.#send().then(
      (response) => this.emit('response', response),
      (error) => this.#aborter.signal.aborted || this.emit('error', error),
    )
    return this
  }

  followRedirect(): void {
    this.#wantsRedirect = true
  }

  abort(): void {
    if (this.#aborter.signal.aborted) return
    this.#aborter.abort()
    // Waits a tick, so that a listener added right after `abort()` still hears it.
    process.nextTick(() => this.emit('abort'))
  }

  async #send(): Promise<Readable> {
    const { url = '', method, partition = '', credentials, useSessionCookies } = this.#options
    const init: RequestInit = {
      method,
      headers: this.#headers,
      body: this.#chunks.length > 0 ? Buffer.concat(this.#chunks) : undefined,
      credentials: credentials ?? (useSessionCookies ? 'include' : 'omit'),
      signal: this.#aborter.signal,
    }
    // With neither a session nor a partition, the empty name gives the default session.
    const owner = this.#options.session ?? session.fromPartition(partition)
    const response = await fetchInSession(owner, url, init, (next) => this.#mayFollow(next))

    const body = Readable.from(response.body ?? [], { objectMode: false })
    // Aborting ends the body with an error that the caller has asked for.
    this.#aborter.signal.addEventListener('abort', () => body.on('error', () => {}))
    return Object.assign(body, {
      statusCode: response.status,
      statusMessage: response.statusText,
      headers: Object.fromEntries(response.headers),
    })
  }

  #mayFollow({ response, method, url }: Redirect): boolean {
    const { redirect = 'follow' } = this.#options
    if (redirect === 'error') return false
    // The flag is set afresh for each redirect, so one consent doesn't carry over to the next.
    // Under 'manual' it starts false, and a listener must call `followRedirect` before it returns,
    // as the flag is read straight after the event.
    this.#wantsRedirect = redirect === 'follow'
    const headers = Object.fromEntries(
      [...response.headers].map(([name, value]) => [name, [value]]),
    )
    this.emit('redirect', response.status, method, url, headers)
    return this.#wantsRedirect
  }
}
