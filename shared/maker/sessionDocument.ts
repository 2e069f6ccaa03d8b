import { invariant } from '../invariant.ts'
import { encodePathSegment } from '../pathSegment.ts'
import type { DriverData, SyncStream } from '../players/records.ts'
import { isRecord } from '../records.ts'

/**
 * How far a stream is from the main feed, in seconds. With an offset of 3, a moment comes 3 s
 * earlier in the stream's recording than in the main feed's, and is dated 3 s earlier when live.
 */
export interface SyncOffset {
  readonly streamData: Partial<SyncStream>
  readonly driverData?: DriverData
  /** The offset when the stream is played from a version-1 manifest. */
  readonly diff?: number
  /** The offset when it is played from a version-2 manifest. */
  readonly diffV2?: number
  /** The time between the channel's two manifests. */
  readonly diffToManifestV2?: number
}

/** A session's document, as the maker's service stores it. Seconds come as decimal text. */
export interface SyncData {
  readonly meeting_info?: object
  /** `Path` is the session's folder in the timing archive. */
  readonly session_info?: {
    readonly Name?: string
    readonly Type?: string
    readonly Path?: string
  }
  /** Where the session starts in the main feed's recording. */
  readonly session_start?: string
  readonly sync_offsets?: { readonly sync_offsets?: readonly SyncOffset[] }
  readonly live_timing_sync_offset?: string
  readonly live_timing_available?: boolean
  readonly live_timing_availability_start?: string
  readonly live_timing_availability_end?: string
}

export const SYNC_DOCUMENT_TIMEOUT_MS = 10_000

export function getSessionPath(meetingKey: number | string, sessionKey: number | string): string {
  return `/api/v1/meetings/${encodePathSegment(meetingKey)}/sessions/${encodePathSegment(sessionKey)}`
}

/** Reads the service's response. Fields that we don't know stay, since the staff pages save rows whole. */
export function readSyncData(body: unknown): SyncData {
  invariant(isRecord(body), 'The sync document is not an object')
  const document = withoutNulls(body)
  if (!isRecord(document.sync_offsets)) return { ...document, sync_offsets: undefined }
  const rows = document.sync_offsets.sync_offsets
  const sync_offsets = Array.isArray(rows) ? rows.filter(isRecord).map(readRow) : []
  return { ...document, sync_offsets: { ...document.sync_offsets, sync_offsets } }
}

function readRow(row: Record<string, unknown>): SyncOffset {
  return { streamData: {}, ...withoutNulls(row) }
}

/** The service writes null for what has not been measured. */
function withoutNulls(record: Record<string, unknown>): Record<string, unknown> {
  return Object.fromEntries(Object.entries(record).filter(([, value]) => value !== null))
}
