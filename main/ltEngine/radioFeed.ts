/*
 * Subscribes to one session's channel over a Phoenix socket and turns its messages into engine
 * events, along with a status for each change or failure of the connection. Construction connects
 * at once, and reconnecting is left to the client, whose callbacks keep the failure counts and the
 * open flag up to date. Repeated failures are all counted but seldom logged. Once disposed, the
 * feed emits nothing more, whatever the client still calls.
 */
import { type Channel, Socket } from 'phoenix'
import { WebSocket } from 'ws'
import type {
  RadioEvent,
  RadioFeedConfig,
  RadioFeedStatus,
} from '../../shared/liveTiming/engineProtocol.ts'
import { isRecord } from '../../shared/records.ts'

interface RadioFeedOptions {
  readonly sessionKey: string
  readonly config: RadioFeedConfig
  readonly emit: (event: RadioEvent) => void
}

const ENGINE_EVENT_TYPES = {
  transcription: 'radio-transcription',
  transcription_update: 'radio-transcription-update',
  transcription_delete: 'radio-transcription-delete',
} as const

/** The client tries again every 5 s, so this makes one log line a minute. */
const LOG_EVERY_FAILURES = 12

/** One session's transcriptions from the maker's service. The client reconnects and rejoins by itself. */
export class RadioFeed {
  readonly #options: RadioFeedOptions
  readonly #prefix: string
  #connection?: { readonly socket: Socket; readonly channel: Channel }
  #isDisposed = false
  /**
   * Tells the closure of a working connection from one that follows a failed attempt; only the
   * first is logged.
   */
  #isOpen = false
  /**
   * Failures in a row, set back to 0 when the socket opens.
   */
  #socketFailures = 0
  #joinFailures = 0
  /**
   * Counts new transcriptions only, not updates or deletions.
   */
  #receivedCount = 0

  constructor(options: RadioFeedOptions) {
    this.#options = options
    this.#prefix = `[lt-engine] radio feed session=${options.sessionKey}`
    try {
      this.#connect()
    } catch (error) {
      // The endpoint is a setting, and may be no address at all.
      this.#onSocketError(error)
    }
  }

  dispose(): void {
    if (this.#isDisposed) return
    // Set before leaving and disconnecting, so that callbacks set off by these calls are already
    // ignored.
    this.#isDisposed = true
    console.info(`${this.#prefix} stopped after ${this.#receivedCount} transcriptions`)
    try {
      // Leaves first, while the socket can still carry the message.
      this.#connection?.channel.leave()
      this.#connection?.socket.disconnect()
    } catch (error) {
      console.error('[lt-engine] radio feed dispose failed', error)
    }
    this.#connection = undefined
  }

  #connect(): void {
    const { sessionKey, config, emit } = this.#options
    const { appVersion } = config
    // The leading slash replaces any path that the endpoint has.
    const url = new URL('/socket', config.f1rvAPIEndpoint)
    // Plain `http:` becomes `ws:`; every other protocol becomes `wss:`.
    url.protocol = url.protocol === 'http:' ? 'ws:' : 'wss:'
    console.info(`${this.#prefix} connecting to ${url} (app ${appVersion})`)

    const socket = new Socket(url.href, { transport: WebSocket, params: { appVersion } })
    socket.onOpen(this.#unlessDisposed(() => this.#onSocketOpen()))
    socket.onError(this.#unlessDisposed((error) => this.#onSocketError(error)))
    socket.onClose(this.#unlessDisposed((event) => this.#onSocketClose(event)))
    socket.connect()

    const topic = `driver_radio_transcriptions:session:${sessionKey}`
    const channel = socket.channel(topic)
    this.#connection = { socket, channel }
    for (const [name, type] of Object.entries(ENGINE_EVENT_TYPES)) {
      channel.on(name, (transcription) => {
        if (this.#isDisposed) return
        // The count goes up only if the type matches, so an update that arrives first doesn't set
        // off the log line.
        if (type === 'radio-transcription' && ++this.#receivedCount === 1) {
          console.info(`${this.#prefix} first transcription received`)
        }
        emit({ type, sessionKey, transcription })
      })
    }

    const onJoined = () => {
      console.info(`${this.#prefix} joined ${topic}${afterFailures(this.#joinFailures)}`)
      this.#joinFailures = 0
    }
    // The join may be asked for before the socket is open, since the client holds it back until
    // then. These handlers also serve the later rejoins, which is why failures are counted across
    // calls.
    channel
      .join()
      .receive('ok', this.#unlessDisposed(onJoined))
      .receive('error', (reason) =>
        this.#onJoinFailed(`refused: ${JSON.stringify(reason ?? null)}`),
      )
      .receive('timeout', () => this.#onJoinFailed('timed out'))
  }

  /**
   * The value is optional because the open callback brings none.
   */
  #unlessDisposed<Value>(handler: (value: Value) => void): (value?: Value) => void {
    return (value) => {
      if (!this.#isDisposed) handler(value as Value)
    }
  }

  #onSocketOpen(): void {
    console.info(`${this.#prefix} socket connected${afterFailures(this.#socketFailures)}`)
    this.#socketFailures = 0
    this.#isOpen = true
    this.#status({ connected: true })
  }

  #onSocketError(failure: unknown): void {
    const error = describeSocketError(failure)
    // The count is raised inside the condition, so failures that aren't logged still count.
    if (isWorthLogging(++this.#socketFailures)) {
      console.warn(`${this.#prefix} socket error (attempt ${this.#socketFailures}): ${error}`)
    }
    this.#status({ connected: false, error })
  }

  #onSocketClose(event: unknown): void {
    if (this.#isOpen) {
      this.#isOpen = false
      const { code, reason } = isRecord(event) ? event : ({} as Record<string, unknown>)
      const cause = reason ? `${code}, ${reason}` : code
      // The client also reconnects after a normal closure, which proxies send too.
      console.warn(`${this.#prefix} socket closed (code ${cause}), reconnecting`)
    }
    // Also sent after a failed attempt, so a status without an error follows the one that named
    // it.
    this.#status({ connected: false })
  }

  #onJoinFailed(reason: string): void {
    // The disposal check stands here because the two callers aren't wrapped in #unlessDisposed. It
    // comes first, so a late answer doesn't raise the count.
    if (this.#isDisposed || !isWorthLogging(++this.#joinFailures)) return
    console.warn(`${this.#prefix} channel join ${reason} (attempt ${this.#joinFailures})`)
  }

  #status(status: RadioFeedStatus): void {
    const { sessionKey, emit } = this.#options
    emit({ type: 'radio-status', sessionKey, status })
  }
}

function afterFailures(count: number): string {
  return count > 0 ? ` after ${count} failed attempts` : ''
}

function isWorthLogging(failureCount: number): boolean {
  // True for failures 1, 12, 24, 36 and so on.
  return failureCount === 1 || failureCount % LOG_EVERY_FAILURES === 0
}

/**
 * Takes whatever the client or the constructor's catch hands over; a missing or empty message
 * gives the general text.
 */
function describeSocketError(error: unknown): string {
  if (typeof error === 'string' || typeof error === 'number') return String(error)
  const message = isRecord(error) && error.message
  return typeof message === 'string' && message ? message : 'socket error'
}
