export enum LoggingChannel {
  GET_INFO = 'logging:get-info',
  REVEAL = 'logging:reveal',
  GET_RECENT = 'logging:get-recent',
}

export interface LoggingRequests {
  [LoggingChannel.GET_INFO]: () => unknown
  [LoggingChannel.REVEAL]: () => unknown
  [LoggingChannel.GET_RECENT]: () => unknown
}
