import { EventEmitter } from 'node:events'
import type { Readable, Writable } from 'node:stream'
// The package has the protocol's declarations but doesn't export them.
import type { Protocol } from '../../node_modules/playwright-core/types/protocol.d.ts'

export type { Protocol }
export type Command = keyof Protocol.CommandParameters

type Events = { [Name in keyof Protocol.Events]: [Protocol.Events[Name]] } & {
  event: [method: string, params: unknown]
  detached: []
}

interface Incoming {
  readonly id?: number
  readonly sessionId?: string
  readonly result?: unknown
  readonly error?: { readonly message: string }
  readonly method?: string
  readonly params?: unknown
}

/** Chromium's debugging protocol, spoken with the browser or with one of its targets. */
export class ProtocolSession extends EventEmitter<Events> {
  readonly #write: (message: object) => void
  readonly #waiting = new Map<number, PromiseWithResolvers<unknown> & { method: string }>()
  #lastId = 0
  isDetached = false

  constructor(write: (message: object) => void) {
    super()
    this.#write = write
    this.setMaxListeners(0)
  }

  send<Method extends Command>(
    method: Method,
    params?: Protocol.CommandParameters[Method],
  ): Promise<Protocol.CommandReturnValues[Method]> {
    if (this.isDetached) return Promise.reject(new Error(`${method}: target closed`))
    const answer = Promise.withResolvers<unknown>()
    const id = ++this.#lastId
    this.#waiting.set(id, { ...answer, method })
    this.#write({ id, method, params })
    return answer.promise as Promise<Protocol.CommandReturnValues[Method]>
  }

  /** For commands that fail only when their page or request has gone meanwhile, which loses nothing. */
  post<Method extends Command>(method: Method, params?: Protocol.CommandParameters[Method]): void {
    if (!this.isDetached) this.#write({ id: ++this.#lastId, method, params })
  }

  /** The JSON value of an expression, awaited. */
  async evaluate<Value>(expression: string, uniqueContextId?: string): Promise<Value> {
    const { result, exceptionDetails } = await this.send('Runtime.evaluate', {
      expression,
      uniqueContextId,
      awaitPromise: true,
      returnByValue: true,
      userGesture: true,
    })
    if (exceptionDetails) throw new Error(describeException(exceptionDetails))
    return result.value
  }

  receive({ id, result, error, method, params }: Incoming): void {
    if (method) {
      this.emit('event', method, params)
      EventEmitter.prototype.emit.call(this, method, params)
    } else if (id !== undefined) {
      const waiting = this.#waiting.get(id)
      this.#waiting.delete(id)
      if (error) waiting?.reject(new Error(`${waiting.method}: ${error.message}`))
      else waiting?.resolve(result)
    }
  }

  /** A target that has gone answers nothing any more. */
  detach(): void {
    if (this.isDetached) return
    this.isDetached = true
    for (const { method, reject } of this.#waiting.values()) {
      reject(new Error(`${method}: target closed`))
    }
    this.#waiting.clear()
    this.emit('detached')
  }
}

/** All sessions over Chromium's pair of pipes, on which each message is JSON and a zero byte. */
export class Connection {
  readonly browser: ProtocolSession
  readonly #sessions = new Map<string | undefined, ProtocolSession>()
  readonly #output: Writable

  constructor(output: Writable, input: Readable) {
    this.#output = output
    this.browser = this.session(undefined)

    let unfinished = ''
    input.setEncoding('utf8').on('data', (chunk: string) => {
      const [first = '', ...rest] = chunk.split('\0')
      const texts = [unfinished + first, ...rest]
      unfinished = texts.pop() ?? ''
      for (const text of texts) this.#dispatch(JSON.parse(text))
    })
    // The process's end is reported where it was started.
    for (const pipe of [input, output]) pipe.on('error', () => {})
  }

  session(sessionId: string | undefined): ProtocolSession {
    const known = this.#sessions.get(sessionId)
    if (known) return known
    const session = new ProtocolSession((message) => {
      this.#output.write(`${JSON.stringify({ ...message, sessionId })}\0`)
    })
    this.#sessions.set(sessionId, session)
    session.once('detached', () => this.#sessions.delete(sessionId))
    session.on('Target.attachedToTarget', (attached) => {
      const child = this.session(attached.sessionId)
      const detachChild = () => child.detach()
      session.once('detached', detachChild)
      child.once('detached', () => session.off('detached', detachChild))
    })
    session.on('Target.detachedFromTarget', (gone) => this.#sessions.get(gone.sessionId)?.detach())
    return session
  }

  #dispatch(message: Incoming): void {
    try {
      this.#sessions.get(message.sessionId)?.receive(message)
    } catch (error) {
      // An application's listener that throws must not cost the messages behind this one.
      process.nextTick(() => {
        throw error
      })
    }
  }
}

export function describeException({ exception, text }: Protocol.Runtime.ExceptionDetails): string {
  return exception?.description ?? String(exception?.value ?? text)
}
