import { type HubConnection, HubConnectionState } from '@microsoft/signalr'
import type { StartLiveCommand } from '../../../shared/liveTiming/engineProtocol.ts'
import {
  describeFeedError,
  diagnoseFeedError,
  type FeedErrorDetail,
  redactFeedUrl,
  SILENCE_LIMIT_MS,
} from '../../../shared/liveTiming/feedErrors.ts'
import type { LiveTimingPatch } from '../../../shared/liveTiming/patches.ts'
import type { F1LiveTimingState } from '../../../shared/liveTiming/state.ts'
import type { Remover } from '../../../shared/remover.ts'
import { buildHubConnection, hubAddress } from './hubConnection.ts'
import { HUB_TOPICS, readInitialState, readPatch } from './hubMessages.ts'

/** After the first to the ninth failed attempt. */
const RETRY_WAITS_MS = [150, 500, 1000, 2000, 4000, 8000, 10_000, 10_000, 10_000]
const LONGEST_RETRY_WAIT_MS = 10_000
export const MAX_CONNECT_ATTEMPTS = RETRY_WAITS_MS.length + 1
/** A hub that lets us in and throws us out again is not asked in a tight loop. */
const FRESH_START_WAIT_MS = 1000

export interface HubListener {
  /**
   * No messages come for now. `attempt` counts from 1 to `MAX_CONNECT_ATTEMPTS`, and is absent while
   * the client mends a connection and when there is no last attempt.
   */
  onConnecting(attempt?: number): void
  /** After every connect and reconnect. The patches that follow continue this state. */
  onSubscribed(state: F1LiveTimingState): void
  onPatch(patch: LiveTimingPatch, receivedAt: number): void
  /** The last attempt has failed; nothing follows. */
  onFailed(detail: FeedErrorDetail): void
}

/**
 * Stays subscribed to the timing hub for as long as that is possible. Once the hub `hasWorked` for
 * this feed, only a refusal that the user can do something about ends the attempts.
 */
export function subscribeToHub(
  { config, authToken }: Pick<StartLiveCommand, 'config' | 'authToken'>,
  listener: HubListener,
  hasWorked: boolean,
): Remover {
  const address = hubAddress(config.liveFeedSource, authToken)
  /** Whatever another connection still has to say is ignored. */
  let current: HubConnection | undefined
  let retryTimer: NodeJS.Timeout | undefined
  let answerTimer: NodeJS.Timeout | undefined
  let isStopped = false
  /** Messages that arrive while "Subscribe" is unanswered, or in one packet with its answer. */
  let held: [patch: LiveTimingPatch, receivedAt: number][] | undefined

  async function tryToConnect(attempt: number): Promise<void> {
    listener.onConnecting(attempt <= MAX_CONNECT_ATTEMPTS ? attempt : undefined)
    try {
      await connect()
    } catch (error) {
      dropConnection()
      if (isStopped) return
      const detail = describeFeedError(error, redactFeedUrl(address))
      const count = attempt > MAX_CONNECT_ATTEMPTS ? attempt : `${attempt}/${MAX_CONNECT_ATTEMPTS}`
      console.error(`[lt-engine] live connect failed (attempt ${count})`, detail.message)

      const isLast = attempt >= MAX_CONNECT_ATTEMPTS && (!hasWorked || isRefusal(detail))
      const waitMs = RETRY_WAITS_MS[attempt - 1] ?? LONGEST_RETRY_WAIT_MS
      if (isLast) listener.onFailed(detail)
      else retryTimer = setTimeout(tryToConnect, waitMs, attempt + 1)
    }
  }

  async function connect(): Promise<void> {
    const connection = buildHubConnection(address, config.userAgent)
    current = connection
    held = []
    connection.on('feed', (topic, payload, time) => {
      if (connection === current) takeMessage(topic, payload, time)
    })
    await connection.start()
    await subscribe(connection)
    if (connection.state !== HubConnectionState.Connected) throw new Error('The hub hung up.')

    connection.onreconnecting(() => {
      if (connection !== current) return
      held = []
      listener.onConnecting()
    })
    connection.onreconnected(() => {
      subscribe(connection).catch((error) => startAfresh(connection, error))
    })
    connection.onclose((error) => startAfresh(connection, error))
  }

  async function subscribe(connection: HubConnection): Promise<void> {
    const silence = Promise.withResolvers<never>()
    const timer = setTimeout(silence.reject, SILENCE_LIMIT_MS, new Error("The hub didn't answer."))
    answerTimer = timer
    const answer = await Promise.race([
      connection.invoke('Subscribe', HUB_TOPICS),
      silence.promise,
    ]).finally(() => clearTimeout(timer))
    if (connection !== current) return
    listener.onSubscribed(readInitialState(answer))
    hasWorked = true
    for (const message of held ?? []) listener.onPatch(...message)
    held = undefined
  }

  function takeMessage(topic: string, payload: unknown, time: string): void {
    try {
      const receivedAt = Date.now()
      const patch = readPatch(topic, payload, Date.parse(time))
      if (held) held.push([patch, receivedAt])
      else listener.onPatch(patch, receivedAt)
    } catch (error) {
      console.error('[lt-engine] live feed message failed', error)
    }
  }

  function startAfresh(connection: HubConnection, error: unknown): void {
    if (connection !== current) return
    console.warn('[lt-engine] live connection lost:', describeFeedError(error).message)
    dropConnection()
    listener.onConnecting()
    retryTimer = setTimeout(tryToConnect, FRESH_START_WAIT_MS, 1)
  }

  function dropConnection(): void {
    const connection = current
    current = undefined
    // It may be broken already, and nobody needs it any more.
    connection?.stop().catch(() => {})
  }

  void tryToConnect(1)
  return () => {
    isStopped = true
    clearTimeout(retryTimer)
    clearTimeout(answerTimer)
    dropConnection()
  }
}

/** The hub doesn't let this user in: the address is blocked, or the sign-in has expired. */
function isRefusal(detail: FeedErrorDetail): boolean {
  const { httpStatus } = detail
  return httpStatus === 401 || httpStatus === 403 || diagnoseFeedError(detail) !== undefined
}
