/*
 * Builds the SignalR connection to the provider's live stream, with MessagePack messages over
 * WebSockets. It is returned unstarted, so that the caller can attach its handlers before any
 * message arrives.
 */
import {
  HttpTransportType,
  type HubConnection,
  HubConnectionBuilder,
  LogLevel,
} from '@microsoft/signalr'
import { MessagePackHubProtocol } from '@microsoft/signalr-protocol-msgpack'
import { requireService } from '../../shared/services.ts'
import { CookieJarHttpClient } from '../ltEngine/live/cookieJarHttpClient.ts'
import { MainWebSocket } from '../network/MainWebSocket.ts'

/**
 * The wait before each of seven attempts, 63 seconds in all. When the last one fails the
 * connection closes for good, and the ingest's discovery has to build another.
 */
const FIAWEC_RECONNECT_DELAYS_MS = [0, 1000, 2000, 5000, 10_000, 15_000, 30_000]

export function buildProviderHub(): HubConnection {
  // Once bundled, the client can't load its own HTTP client and WebSocket class.
  const options = {
    transport: HttpTransportType.WebSockets,
    httpClient: new CookieJarHttpClient(),
    WebSocket: MainWebSocket,
  }
  return new HubConnectionBuilder()
    .withUrl(`${requireService('fiawecTimingAPI')}/live-session-stream`, options)
    .withHubProtocol(new MessagePackHubProtocol())
    .withAutomaticReconnect(FIAWEC_RECONNECT_DELAYS_MS)
    .configureLogging({
      log(level, message) {
        if (level >= LogLevel.Warning) console.warn('[fiawec-lt] hub:', message)
      },
    })
    .build()
}
