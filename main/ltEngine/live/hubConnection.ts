import {
  HttpTransportType,
  type HubConnection,
  HubConnectionBuilder,
  type ILogger,
  LogLevel,
} from '@microsoft/signalr'
import { WebSocket } from 'ws'
import { redactFeedText } from '../../../shared/liveTiming/feedErrors.ts'
import { browserRequestHeaders } from '../../../shared/liveTiming/requestHeaders.ts'
import { mayReceiveSubscriptionToken } from '../../../shared/liveTiming/sources.ts'
import { CookieJarHttpClient } from './cookieJarHttpClient.ts'

const RECONNECT_ATTEMPTS = 60

/** The client's own logger would print the address, and the token with it. */
const logger: ILogger = {
  log(level, message) {
    if (level >= LogLevel.Warning) console.warn('[lt-engine] hub:', redactFeedText(message))
  },
}

/** Anyone can be configured as the source, but only the sport's own hubs get the token. */
export function hubAddress(source: string, authToken: string | undefined): string {
  const address = source.replace(/\/signalr$/, '/signalrcore')
  if (!authToken || !mayReceiveSubscriptionToken(address)) return address
  const url = new URL(address)
  url.searchParams.set('authToken', authToken)
  return url.href
}

export function buildHubConnection(address: string, userAgent: string | undefined): HubConnection {
  const options = {
    transport: HttpTransportType.WebSockets,
    headers: browserRequestHeaders(userAgent),
    httpClient: new CookieJarHttpClient(),
    // Unlike the built-in class, this one sends headers.
    WebSocket,
  }
  // The random share keeps all viewers from coming back in the same moment.
  const reconnectWaitsMs = Array.from(
    { length: RECONNECT_ATTEMPTS },
    (_, attempt) => Math.min(30_000, 1000 * attempt) + 1000 * Math.random(),
  )
  return new HubConnectionBuilder()
    .withUrl(address, options)
    .withAutomaticReconnect(reconnectWaitsMs)
    .configureLogging(logger)
    .build()
}
