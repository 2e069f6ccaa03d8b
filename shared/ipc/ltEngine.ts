import type { LiveTimingClock, SeriesClock } from '../liveTiming/clock.ts'
import type { DriverCarDataFrame, DriverTimingCore } from '../liveTiming/driverTiming.ts'
import type {
  DriverRadioTranscription,
  FeedEvent,
  LookaheadRequest,
  PageEngineCommand,
  RadioEvent,
  RadioFeedConfig,
} from '../liveTiming/engineProtocol.ts'
import type { LiveTimingTopic } from '../liveTiming/state.ts'
import type { TelemetryQuery, TelemetryResult } from '../telemetry/queries.ts'

export enum LTEngineChannel {
  CONNECT = 'lt-engine:connect',
  PORT = 'lt-engine:port',
  TELEMETRY = 'lt-engine:telemetry',
}

export interface LTEngineRequests {
  [LTEngineChannel.CONNECT]: () => void
  [LTEngineChannel.TELEMETRY]: (
    series: string,
    upToTs: number,
    query: TelemetryQuery,
  ) => TelemetryResult | undefined
}

/** What a page puts on its engine port. */
export type EnginePortMessage =
  | {
      readonly type: 'subscribe'
      readonly id: string
      readonly series: string
      /** By default, all topics are sent. */
      readonly topics?: readonly LiveTimingTopic[]
      /** A racing number: asks for that driver's timing instead of the series' state. */
      readonly driver?: string
      readonly lookahead?: LookaheadRequest
    }
  | { readonly type: 'unsubscribe'; readonly id: string }
  | { readonly type: 'command'; readonly command: PageEngineCommand }
  | {
      readonly type: 'radio-subscribe'
      readonly id: string
      readonly sessionKey: string
      readonly config: RadioFeedConfig
    }
  | { readonly type: 'radio-unsubscribe'; readonly id: string }

/** What a subscription to a series' state hears. Its first clock and delay may have no value yet. */
export type SeriesEvent =
  | FeedEvent
  | {
      readonly type: 'clock'
      readonly series: string
      readonly clock?: SeriesClock
      readonly legacyClock?: LiveTimingClock
    }
  | { readonly type: 'delay'; readonly series: string; readonly delayMs?: number }

export interface DriverStateMessage {
  readonly type: 'driver-state'
  readonly series: string
  readonly driverNumber: string
  /** Absent while the timing doesn't know the driver. */
  readonly timing?: DriverTimingCore
  readonly carData: readonly DriverCarDataFrame[]
}

export interface RadioSnapshotMessage {
  readonly type: 'radio-snapshot'
  readonly sessionKey: string
  readonly transcriptions: readonly DriverRadioTranscription[]
}

export type SubscriptionEvent = SeriesEvent | DriverStateMessage | RadioSnapshotMessage | RadioEvent

/** What the host sends back: an event, with the id of the subscription that it belongs to. */
export type EnginePortEvent = SubscriptionEvent & { readonly id: string }
