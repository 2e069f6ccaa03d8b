export enum LTEngineChannel {
  CONNECT = 'lt-engine:connect',
  PORT = 'lt-engine:port',
  TELEMETRY = 'lt-engine:telemetry',
}

export interface LTEngineRequests {
  [LTEngineChannel.CONNECT]: () => void
  [LTEngineChannel.TELEMETRY]: (series: string, upToTs: number, query: unknown) => unknown
}

/** What a page puts on its engine port. */
export type EnginePortMessage =
  | {
      readonly type: 'subscribe'
      readonly id: string
      readonly series: string
      readonly topics?: unknown
      readonly driver?: unknown
      readonly lookahead?: unknown
    }
  | { readonly type: 'unsubscribe'; readonly id: string }
  | { readonly type: 'command'; readonly command: unknown }
  | {
      readonly type: 'radio-subscribe'
      readonly id: string
      readonly sessionKey: unknown
      readonly config: unknown
    }
  | { readonly type: 'radio-unsubscribe'; readonly id: string }

/** What the host sends back: an event, with the id of the subscription that it belongs to. */
export type EnginePortEvent = { readonly id: string; readonly type: string }
