export type LogLevel = 'DEBUG' | 'INFO' | 'WARN' | 'ERROR'

export interface LogRecord {
  /** Local time with its offset from UTC. */
  readonly timestamp: string
  readonly level: LogLevel
  readonly source: string
  readonly message: string
}

export interface LogFileEntry {
  readonly name: string
  readonly bytes: number
  readonly modifiedAt: string
}

export interface LogFolderInfo {
  readonly directory: string
  /** Absent, like `rendererLogPath`, until that family's first record. */
  readonly mainLogPath?: string
  readonly rendererLogPath?: string
  readonly rendererConsoleEnabled: boolean
  readonly retentionDays: number
  readonly files: readonly LogFileEntry[]
}

export enum LoggingChannel {
  GET_INFO = 'logging:get-info',
  REVEAL = 'logging:reveal',
  GET_RECENT = 'logging:get-recent',
}

export interface LoggingRequests {
  [LoggingChannel.GET_INFO]: () => LogFolderInfo
  /** Answers the path shown. */
  [LoggingChannel.REVEAL]: () => string
  [LoggingChannel.GET_RECENT]: () => LogRecord[]
}
