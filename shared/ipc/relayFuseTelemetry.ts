export enum RelayFuseTelemetryChannel {
  CLEAR = 'relay-fuse-telemetry:clear',
  GET = 'relay-fuse-telemetry:get',
  RECORD = 'relay-fuse-telemetry:record',
}

export interface RelayFuseTelemetryRequests {
  [RelayFuseTelemetryChannel.CLEAR]: () => void
  [RelayFuseTelemetryChannel.GET]: () => unknown
  [RelayFuseTelemetryChannel.RECORD]: (event: unknown) => void
}
