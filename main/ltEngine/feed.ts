import type {
  FeedEvent,
  LookaheadRequest,
  RelayFuseMessage,
} from '../../shared/liveTiming/engineProtocol.ts'
import type { TelemetryService } from './telemetry/telemetryService.ts'

/** How often a feed moves its playhead. */
export const TICK_MS = 100

/** What plays one series. Only a recording can be sought, paused or sped up. */
export interface EngineFeed {
  readonly telemetry: TelemetryService
  setUserDelay(delayMs: number): void
  setLookahead(request: LookaheadRequest | undefined): void
  seek?(ts: number): void
  play?(): void
  pause?(): void
  setRate?(rate: number): void
  /** No event follows. */
  dispose(): void
}

type WithoutSeries<Event> = Event extends unknown ? Omit<Event, 'series'> : never

/** The engine adds the series. */
export type EmitFeedEvent = (event: WithoutSeries<FeedEvent | RelayFuseMessage>) => void
