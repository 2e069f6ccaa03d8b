export enum StreamerModeChannel {
  GET_STREAMER_PROCESSES = 'streamer-mode:get-streamer-processes',
  MONITOR_DETECTION = 'streamer-mode-monitor:detection',
}

export interface StreamerModeRequests {
  [StreamerModeChannel.GET_STREAMER_PROCESSES]: () => unknown
}
