/*
 * Types the requests that record relay fuse events, read them back as a list and clear them.
 */
import type { RelayFuseEvent } from '../liveTiming/relay.ts'

export enum RelayFuseTelemetryChannel {
  CLEAR = 'relay-fuse-telemetry:clear',
  GET = 'relay-fuse-telemetry:get',
  RECORD = 'relay-fuse-telemetry:record',
}

export interface RelayFuseTelemetryRequests {
  [RelayFuseTelemetryChannel.CLEAR]: () => void
  [RelayFuseTelemetryChannel.GET]: () => readonly RelayFuseEvent[]
  /**
   * `undefined` is accepted too, so a handler can't read the event's members unchecked.
   */
  [RelayFuseTelemetryChannel.RECORD]: (event: RelayFuseEvent | undefined) => void
}
