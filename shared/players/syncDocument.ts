import { invariant } from '../invariant.ts'
import { encodePathSegment } from '../pathSegment.ts'
import { isRecord } from '../records.ts'
import type { SessionKeys, SyncData, SyncOffset } from './syncData.ts'

export const SYNC_DOCUMENT_TIMEOUT_MS = 10_000

export function getSyncDocumentUrl(
  f1rvAPIEndpoint: string,
  { meetingKey, sessionKey }: SessionKeys,
): string {
  const path = `/api/v1/meetings/${encodePathSegment(meetingKey)}/sessions/${encodePathSegment(sessionKey)}`
  return new URL(path, f1rvAPIEndpoint).href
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
