import type { TelemetryQuery, TelemetryResult } from '../telemetry/queries.ts'
import type { FeedMode, LiveTimingClock, SeriesClock } from './clock.ts'
import type { FeedErrorDetail } from './feedErrors.ts'
import type { LiveTimingPatch } from './patches.ts'
import type { RelayFuseEvent } from './relay.ts'
import type { F1LiveTimingState, LiveTimingTopic } from './state.ts'

/** The series that the engine plays for the pages. */
export const F1_SERIES = 'f1'

/** Begins the engine's one argument; SHA-256 digests of distrusted keys follow, joined by commas. */
export const TLS_BLOCKLIST_ARG = '--rv-tls-blocked-spki='

/**
 * Options for the engine's V8. With its usual 32 MB for new objects, collecting them after a recording
 * has loaded would hold up a tick for 20 ms.
 */
export const ENGINE_EXEC_ARGV: readonly string[] = ['--max-semi-space-size=8']

/** The settings that a feed starts with. It never reads the configuration itself. */
export interface EngineFeedConfig {
  readonly liveFeedSource: string
  readonly f1LivetimingProxyBaseURL: string
  readonly userAgent?: string
  readonly f1rvAPIEndpoint?: string
  /** The least that the live playhead stays behind the newest message. */
  readonly minEdgeDelayMs?: number
  readonly liveTimingRelayBaseURL?: string
  readonly relayEnabled?: boolean
  readonly timelineEngineEnabled?: boolean
  readonly relayMinBufferedEvents?: number
  readonly relayMinBufferedMs?: number
  readonly relayMinOverlapMatches?: number
  readonly relaySubscriptionTier?: string
}

/** Complete in itself: nothing of an earlier status carries over. */
export interface FeedStatus {
  /** Absent while the series has no feed. */
  readonly mode?: FeedMode
  readonly connected: boolean
  /** Connecting, loading, or waiting for the delayed playhead to reach the first message. */
  readonly buffering: boolean
  readonly bufferingPhase?: 'connecting' | 'fuse' | 'catching-up'
  /** From 0 to 1. */
  readonly bufferingFraction?: number
  readonly connectAttempt?: number
  readonly connectMaxAttempts?: number
  /** The feed has given up; only a new start command tries again. */
  readonly error?: 'connection' | 'load-failed' | 'no-data' | 'partial-data'
  readonly errorDetail?: FeedErrorDetail
}

export const NO_FEED_STATUS: FeedStatus = { connected: false, buffering: false }

export interface ReplayBounds {
  readonly minTs: number
  /** The last change of the session's status. The playhead may run on past it. */
  readonly maxTs: number
  /** The wall-clock time of feed time 0. */
  readonly startWallClock: number
}

export interface LoadProgress {
  readonly phase: 'download' | 'process'
  readonly fraction: number
}

/** Asks for the patches of some topics before the playhead reaches them. */
export interface LookaheadRequest {
  readonly windowMs: number
  readonly topics: readonly LiveTimingTopic[]
}

export interface LookaheadSlice {
  readonly playheadTs: number
  /** Up to here, this slice and the earlier ones are complete. */
  readonly horizonTs: number
  readonly patches: readonly LiveTimingPatch[]
}

export interface RadioFeedConfig {
  readonly f1rvAPIEndpoint: string
  readonly appVersion: string
}

export interface RadioFeedStatus {
  readonly connected: boolean
  readonly error?: string
}

export interface DriverRadioTranscription {
  readonly id?: number | string | null
  readonly external_id?: string | null
  readonly driver_number: number
  readonly transcription: string
  /** When it was spoken, in the time of the session's video. */
  readonly player_ts: string
  readonly duration_ms: number
}

type Message<Type extends string, Fields = unknown> = Readonly<{ type: Type } & Fields>
type SeriesMessage<Type extends string, Fields = unknown> = Message<
  Type,
  { series: string } & Fields
>

interface FeedStart {
  /** The subscription token of the streaming service. */
  authToken?: string
  config: EngineFeedConfig
}

export type StartLiveCommand = SeriesMessage<'start-live', FeedStart>
export type StartReplayCommand = SeriesMessage<
  'start-replay',
  FeedStart & { sessionPath: string; domain?: string }
>

/** The commands that a page may send through its port. */
export type PageEngineCommand =
  | StartLiveCommand
  | StartReplayCommand
  | SeriesMessage<'stop'>
  | SeriesMessage<'set-user-delay', { delayMs: number }>
  | SeriesMessage<'replay-seek', { toTs: number }>
  | SeriesMessage<'replay-play'>
  | SeriesMessage<'replay-pause'>
  | SeriesMessage<'replay-set-rate', { rate: number }>

export type EngineCommand =
  | PageEngineCommand
  | Message<'ping', { nonce: unknown }>
  | SeriesMessage<'telemetry-query', { requestId: string; upToTs: number; query: TelemetryQuery }>
  | SeriesMessage<'set-lookahead', { request?: LookaheadRequest }>
  | Message<'radio-start', { sessionKey: string; config: RadioFeedConfig }>
  | Message<'radio-stop', { sessionKey: string }>
  | Message<'set-tls-blocklist', { spkiSha256: readonly string[] }>

/** A new epoch means that the state was built anew; deltas and slices continue their own epoch only. */
export type FeedEvent =
  | SeriesMessage<'snapshot', { epoch: number; state: F1LiveTimingState }>
  | SeriesMessage<'delta', { epoch: number; patches: readonly LiveTimingPatch[] }>
  | SeriesMessage<'slice', { epoch: number } & LookaheadSlice>
  | SeriesMessage<'clock', { clock: SeriesClock; legacyClock: LiveTimingClock }>
  | SeriesMessage<'delay', { delayMs: number }>
  | SeriesMessage<'status', { status: FeedStatus }>
  | SeriesMessage<'replay-bounds', ReplayBounds>
  | SeriesMessage<'load-progress', LoadProgress>

export type RadioEvent =
  | Message<
      'radio-transcription' | 'radio-transcription-update' | 'radio-transcription-delete',
      { sessionKey: string; transcription: DriverRadioTranscription }
    >
  | Message<'radio-status', { sessionKey: string; status: RadioFeedStatus }>

/** Not a `FeedEvent`: the host drops those of a stopped feed, which is just when "never-fired" comes. */
export type RelayFuseMessage = SeriesMessage<'relay-fuse', { event: RelayFuseEvent }>

export type EngineEvent =
  | FeedEvent
  | RelayFuseMessage
  | RadioEvent
  | Message<'ready'>
  | Message<'pong', { nonce: unknown }>
  | Message<'telemetry-result', { requestId: string; result?: TelemetryResult }>

const PAGE_COMMAND_TYPES: Readonly<Record<PageEngineCommand['type'], true>> = {
  'start-live': true,
  'start-replay': true,
  stop: true,
  'set-user-delay': true,
  'replay-seek': true,
  'replay-play': true,
  'replay-pause': true,
  'replay-set-rate': true,
}

export function isPageEngineCommand(command: EngineCommand): command is PageEngineCommand {
  return Object.hasOwn(PAGE_COMMAND_TYPES, command.type)
}
