import { encodePathSegment } from '../pathSegment.ts'
import { isRecord } from '../records.ts'

/** What the host of a watch party last told the maker's service. */
export interface WatchPartyState {
  readonly contentId?: string
  /** Absent when the host's route names no channel. */
  readonly channelId?: string
  readonly isPaused: boolean
  /** The host's position in seconds, and the real time at which it was there. */
  readonly position?: { readonly seconds: number; readonly ts: number }
  /** Guests add this to the host's position. */
  readonly suggestedDelaySeconds: number
}

export interface WatchPartyMeta {
  readonly title?: string
  /** How often guests should ask again. */
  readonly pollIntervalMs?: number
  readonly state?: WatchPartyState
}

export function getWatchPartyUrl(
  apiEndpoint: string,
  publicKey: string,
  resource: 'meta' | 'state',
): string {
  const path = `/api/v1/watch-parties/${encodePathSegment(publicKey)}/${resource}`
  return new URL(path, apiEndpoint).href
}

/** Reads the service's document of a party. A field that makes no sense counts as absent. */
export function readWatchPartyMeta(document: unknown): WatchPartyMeta {
  if (!isRecord(document)) return {}
  const intervalSeconds = readNumber(document.revalidate_interval) ?? 0
  return {
    title: readText(document.title),
    pollIntervalMs: intervalSeconds > 0 ? Math.round(intervalSeconds * 1000) : undefined,
    state: isRecord(document.state) ? readState(document.state) : undefined,
  }
}

function readState(state: Record<string, unknown>): WatchPartyState {
  const seconds = readNumber(state.current_time)
  const ts = Date.parse(readText(state.current_time_updated_at) ?? '')
  return {
    contentId: readText(state.content_id),
    channelId: readText(state.channel_id),
    isPaused: state.paused === true,
    position: seconds === undefined || Number.isNaN(ts) ? undefined : { seconds, ts },
    suggestedDelaySeconds: readNumber(state.suggested_presentation_delay) ?? 0,
  }
}

function readText(value: unknown): string | undefined {
  return typeof value === 'number' || (typeof value === 'string' && value) ? `${value}` : undefined
}

/** The service writes numbers as decimal text, and sometimes as numbers. */
function readNumber(value: unknown): number | undefined {
  const number = Number.parseFloat(readText(value) ?? '')
  return Number.isFinite(number) ? number : undefined
}
