export enum StreamerModeChannel {
  GET_STREAMER_PROCESSES = 'streamer-mode:get-streamer-processes',
  MONITOR_DETECTION = 'streamer-mode-monitor:detection',
}

export enum ProcessType {
  STREAMER = 'streamer',
  SCREEN_CAPTURE = 'screen_capture',
}

/** A program that can make protected video show as black while it runs. */
export interface StreamerSoftware {
  /** `name` is a text that identifies the program's process on that platform. */
  readonly executables: readonly {
    readonly os: 'win32' | 'darwin' | 'linux'
    readonly name: string
  }[]
  readonly name: string
  readonly type: ProcessType
  /** In percent. A process that uses less is idle and doesn't count. */
  readonly minCPUUsage?: number
}

export interface RunningProcess {
  readonly pid: number
  readonly ppid: number
  readonly name: string
  /** The path of the executable. */
  readonly bin?: string
  /** The command line. It can hold secrets, so it belongs in no report. */
  readonly cmd?: string
}

export interface StreamerProcess {
  readonly streamerSoftware: StreamerSoftware
  readonly process: RunningProcess
}

export interface StreamerDetection {
  readonly detected: boolean
  readonly streamerProcesses: readonly StreamerProcess[]
}

export interface StreamerModeRequests {
  [StreamerModeChannel.GET_STREAMER_PROCESSES]: () => StreamerDetection
}
