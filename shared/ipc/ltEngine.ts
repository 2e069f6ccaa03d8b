import type {
  LookaheadRequest,
  PageEngineCommand,
  RadioFeedConfig,
  TelemetryQuery,
} from '../liveTiming/engineProtocol.ts'
import type { LiveTimingTopic } from '../liveTiming/state.ts'

export enum LTEngineChannel {
  CONNECT = 'lt-engine:connect',
  PORT = 'lt-engine:port',
  TELEMETRY = 'lt-engine:telemetry',
}

export interface LTEngineRequests {
  [LTEngineChannel.CONNECT]: () => void
  [LTEngineChannel.TELEMETRY]: (series: string, upToTs: number, query: TelemetryQuery) => unknown
}

/** What a page puts on its engine port. */
export type EnginePortMessage =
  | {
      readonly type: 'subscribe'
      readonly id: string
      readonly series: string
      /** Absent means all. */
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

/** What the host sends back: an event, with the id of the subscription that it belongs to. */
export type EnginePortEvent = { readonly id: string; readonly type: string }
