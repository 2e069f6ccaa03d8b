// The records of the playback-health monitor. Times are seconds unless their name says otherwise.

export interface PlaybackSample {
  /** The page's monotonic clock. */
  readonly wallMs: number
  readonly currentTime: number
  readonly playbackRate: number
  readonly paused: boolean
  readonly seeking: boolean
  readonly buffering: boolean
  /** As the latency tracker measures it. */
  readonly latency?: number
  readonly latencySource: 'pdt' | 'edge'
  /** How far the playhead's programme date-time (PDT) is behind real time. */
  readonly pdtLatency?: number
  /** How far the playhead is behind the end of the seek range. */
  readonly edgeLatency?: number
  readonly seekRangeStart: number
  readonly seekRangeEnd: number
  /** The programme date-time of media time 0, in seconds since the epoch. */
  readonly pdtMapping?: number
  readonly targetLatency?: number
  readonly trackerEnabled: boolean
  readonly bufferAhead: number
  readonly droppedFrames?: number
  readonly totalFrames?: number
  readonly height?: number
  readonly codec?: string
  readonly frameRate?: number
  readonly clockOffsetMs: number
}

/** What happened between two consecutive samples. */
export interface PlaybackInterval {
  /** 0 while paused. */
  readonly wallSeconds: number
  readonly playbackRate: number
  /** Media seconds played per second requested. Absent after a pause, seek or stall. */
  readonly speed?: number
  readonly mediaSeconds: number
  readonly requestedSeconds: number
  readonly droppedFrames: number
  readonly totalFrames: number
}

export interface RefusedSeek {
  readonly latencyDiff: number
  readonly latency: number
  readonly targetLatency: number
  readonly playbackRate: number
  readonly seekRangeStart: number
  readonly seekRangeEnd: number
}

export type PlaybackHealthEvent =
  | {
      readonly kind: 'decoder-stall'
      readonly reason: 'waiting' | 'slow'
      readonly playbackRate: number
      readonly speed?: number
      readonly bufferAhead: number
      readonly droppedFrames?: number
      readonly latency?: number
    }
  | {
      readonly kind: 'tracker-seek'
      readonly latencyDiff: number
      readonly latency?: number
      readonly targetLatency?: number
    }
  | ({ readonly kind: 'tracker-seek-refused' } & RefusedSeek)
  | {
      readonly kind: 'clock-offset'
      readonly fromMs: number
      readonly toMs: number
      readonly latencyBefore?: number
      readonly latencyAfter?: number
    }
  | {
      readonly kind: 'latency-split'
      readonly pdtDelta: number
      readonly edgeDelta: number
      readonly mappingBefore?: number
      readonly mappingAfter?: number
      readonly currentTime: number
      readonly seekRangeStart: number
      readonly seekRangeEnd: number
    }
  | {
      readonly kind: 'pdt-mapping'
      readonly from: number
      readonly to: number
      readonly shift: number
      readonly currentTime: number
    }

/** What is counted during one window. */
export interface HealthCounters {
  /** Only stalls found through a "waiting" event; slow runs don't count. */
  decodeStalls: number
  networkStalls: number
  trackerSeeks: number
  /** The latency differences of the last three seeks. */
  trackerSeekDiffs: readonly number[]
  refusedSeeks: number
  clockOffsetChanges: number
  latencySplits: number
  pdtMappingChanges: number
}

export interface LatencyStats {
  readonly last: number
  readonly min: number
  readonly max: number
}

type TakenFromLastSample =
  | 'latencySource'
  | 'targetLatency'
  | 'trackerEnabled'
  | 'height'
  | 'codec'
  | 'frameRate'
  | 'bufferAhead'
  | 'clockOffsetMs'

export interface PlaybackHealthSummary
  extends Readonly<HealthCounters>,
    Pick<PlaybackSample, TakenFromLastSample> {
  readonly seconds: number
  readonly pdtLatency?: LatencyStats
  readonly edgeLatency?: LatencyStats
  /** The seconds played below, at and above rate 1. */
  readonly rateBelow: number
  readonly rateAt: number
  readonly rateAbove: number
  readonly speed?: number
  readonly speedMin?: number
  readonly speedLast?: number
  readonly slowSeconds: number
  readonly droppedFrames: number
  readonly totalFrames: number
}
