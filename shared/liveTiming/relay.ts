// The maker's relay keeps the recent history of a session, so that a feed needn't wait out its delay.

import { type F1TVEntitlement, paidEntitlements } from '../f1tv/entitlements.ts'

const RELAY_BACKFILL_DELAY_GRID_SECONDS = 20
export const RELAY_FUSE_SUCCESS = 'fused'

export type RelayFuseOutcome =
  | typeof RELAY_FUSE_SUCCESS
  | 'no-base-url'
  | 'http-error'
  | 'insufficient-overlap'
  | 'empty-backfill'
  | 'unreachable'
  | 'never-fired'
  | 'no-timeline'

/** One attempt to start a live feed from the relay's history. */
export interface RelayFuseEvent {
  readonly outcome: RelayFuseOutcome
  readonly ok: boolean
  /** The wall-clock time of the record. */
  readonly at: number
  readonly sessionPath: string
  readonly requestedDelayMs: number
  readonly armToFireMs: number
  readonly bufferedOwnEvents: number
  /** The subscription tier that was sent. */
  readonly sub?: string
  readonly fetchMs?: number
  readonly httpStatus?: number
  /** Whatever the relay says about itself; passed on unread. */
  readonly telemetry?: unknown
  readonly backfillDelayMs?: number
  readonly headTs?: number
  readonly relayPatches?: number
  readonly ownPatches?: number
  readonly matched?: number
  readonly minOverlapMatches?: number
  readonly ownKept?: number
  readonly ownDropped?: number
  readonly error?: string
}

export interface RelayFuseSummary {
  readonly total: number
  /** Fuses that never fired aren't counted. */
  readonly attempts: number
  readonly fused: number
  readonly neverFired: number
  readonly fuseRate: number | null
  readonly byOutcome: Readonly<Partial<Record<RelayFuseOutcome, number>>>
}

interface BackfillRequest {
  readonly baseURL: string
  readonly sessionPath: string
  readonly delayMs: number
  readonly tier: string
}

export function relaySubscriptionTierFor(entitlement: F1TVEntitlement | undefined): string {
  return entitlement && paidEntitlements.includes(entitlement) ? entitlement.toLowerCase() : 'none'
}

export function relayBackfillURL({ baseURL, sessionPath, delayMs, tier }: BackfillRequest): string {
  const path = encodeURIComponent(sessionPath)
  const delay = relayBackfillDelaySeconds(delayMs)
  return `${baseURL}/api/v1/backfill?path=${path}&delay=${delay}&sub=${encodeURIComponent(tier)}`
}

export function summarizeRelayFuseEvents(events: readonly RelayFuseEvent[]): RelayFuseSummary {
  const byOutcome: Partial<Record<RelayFuseOutcome, number>> = {}
  for (const { outcome } of events) byOutcome[outcome] = (byOutcome[outcome] ?? 0) + 1
  const fused = events.filter(({ ok }) => ok).length
  const neverFired = byOutcome['never-fired'] ?? 0
  const attempts = events.length - neverFired
  const fuseRate = attempts > 0 ? fused / attempts : null
  return { total: events.length, attempts, fused, neverFired, fuseRate, byOutcome }
}

/** Leaves out the session's path, the error text and the times of day. */
export function relayFuseEventToGtagParams(event: RelayFuseEvent): Record<string, unknown> {
  const params = {
    outcome: event.outcome,
    ok: event.ok,
    requested_delay_ms: event.requestedDelayMs,
    arm_to_fire_ms: event.armToFireMs,
    buffered_own_events: event.bufferedOwnEvents,
    sub: event.sub,
    telemetry: event.telemetry,
    fetch_ms: event.fetchMs,
    http_status: event.httpStatus,
    backfill_delay_ms: event.backfillDelayMs,
    relay_patches: event.relayPatches,
    own_patches: event.ownPatches,
    matched: event.matched,
    min_overlap_matches: event.minOverlapMatches,
    own_kept: event.ownKept,
    own_dropped: event.ownDropped,
  }
  return Object.fromEntries(Object.entries(params).filter(([, value]) => value != null))
}

/** Rounded up to a coarse grid, so that many viewers ask for the same answer. */
function relayBackfillDelaySeconds(delayMs: number): number {
  const steps = Math.ceil(delayMs / 1000 / RELAY_BACKFILL_DELAY_GRID_SECONDS)
  return steps * RELAY_BACKFILL_DELAY_GRID_SECONDS
}
