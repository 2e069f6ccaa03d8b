import { useEffect } from 'react'
import useSWR from 'swr'
import { errorMessage } from '../../shared/errors.ts'
import {
  readSyncData,
  SYNC_DOCUMENT_TIMEOUT_MS,
  type SyncData,
  type SyncOffset,
} from '../../shared/maker/sessionDocument.ts'
import { request } from '../../shared/request.ts'
import { useNotifications } from '../main_window/kit/notifications.tsx'
import { useConfig } from '../main_window/kit/useConfig.tsx'

const FAILURE_NOTICE_MS = 8000

/** What the staff pages save of a session. Times are in seconds. */
export interface OffsetsUpdate {
  readonly rows: readonly SyncOffset[]
  readonly liveTimingOffset?: number
  readonly sessionStart?: number
}

/** The secret with which the staff may save offsets. It is kept in the secret store. */
export function useAPISecret() {
  const { config } = useConfig()
  const { data, isLoading, mutate } = useSWR('f1rvAPISecret', () =>
    window.f1rv.config.getAPISecret(),
  )
  // A new secret is entered as a setting.
  useEffect(() => void mutate(), [config, mutate])
  return { f1rvAPISecret: data, isLoading }
}

/** Returns the function that tells the operator of a save that failed. */
export function useSaveFailureNotice(): (error: unknown) => void {
  const notifications = useNotifications()
  return (error) => {
    const message = `The offsets weren't saved: ${errorMessage(error)}`
    console.error(`[staff] ${message}`)
    notifications.enqueue(message, { variant: 'error', autoHideDuration: FAILURE_NOTICE_MS })
  }
}

export function fetchSessionDocument(
  url: string,
  describeRefusal: (response: Response) => string,
  init?: RequestInit,
): Promise<SyncData> {
  return request(url, { ...init, timeoutMs: SYNC_DOCUMENT_TIMEOUT_MS }, async (response) => {
    if (!response.ok) throw new Error(describeRefusal(response))
    return readSyncData(await response.json())
  })
}

/** Rejects when the service refuses or can't be reached. A session start of 0 leaves the stored one. */
export function saveOffsets(
  url: string,
  secret: string | undefined,
  { rows, liveTimingOffset, sessionStart }: OffsetsUpdate,
): Promise<void> {
  const body = JSON.stringify({
    secret,
    live_timing_sync_delay: liveTimingOffset,
    session_start: sessionStart || undefined,
    sync_offsets: rows,
  })
  const options = {
    method: 'PUT',
    headers: { 'Content-Type': 'application/json' },
    body,
    timeoutMs: SYNC_DOCUMENT_TIMEOUT_MS,
  }
  return request(url, options, (response) => {
    if (!response.ok) throw new Error(`The service answered with status ${response.status}`)
  })
}
