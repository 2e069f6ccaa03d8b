/*
 * Holds the offsets of one session while the operator works on them. The reference stream's
 * metadata gives the session's keys, the keys give the address, and the stored document is fetched
 * from there. Working values are derived in each render by laying the local edits over that
 * document. Confirming changes only the edits; a push sends the working values and then fetches
 * the document again.
 */
import { useState } from 'react'
import useSWR from 'swr'
import type { F1TVPlaybackResult } from '../../../shared/f1tv/playbackModel.ts'
import { invariant } from '../../../shared/invariant.ts'
import { getSessionPath, type SyncData } from '../../../shared/maker/sessionDocument.ts'
import { parseSeconds } from '../../../shared/players/syncOffsets.ts'
import { useNotifications } from '../../main_window/kit/notifications.tsx'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import {
  fetchSessionDocument,
  type OffsetsUpdate,
  saveOffsets,
  useSaveFailureNotice,
} from '../staffService.ts'
import type { ComputedOffset } from './calculateOffset.ts'
import { confirmOffset, createWorkingRows, getRowsToPush } from './workingOffsets.ts'

export type Calibration = ReturnType<typeof useCalibration>

/** A session's offsets as the operator works on them: the service's, under what has been changed here. */
export function useCalibration(
  contentId: string,
  reference: F1TVPlaybackResult | undefined,
  secret: string,
) {
  const { f1rvAPIEndpoint } = useConfig().config
  const notifications = useNotifications()
  const reportFailure = useSaveFailureNotice()
  const event = reference?.contentDetails?.metadata?.emfAttributes
  const meetingKey = event?.MeetingKey?.toString()
  const sessionKey = event?.MeetingSessionKey?.toString()
  const url =
    meetingKey &&
    sessionKey &&
    new URL(getSessionPath(meetingKey, sessionKey), f1rvAPIEndpoint).href
  // There is no request until both session keys are known, since a null key keeps SWR idle.
  const { data: syncData, mutate: reload } = useSWR(url ? ['staff-sync', url] : null, (key) =>
    fetchSyncs(key[1], secret),
  )

  const [edits, setEdits] = useState<Partial<OffsetsUpdate>>({})
  // An edited field replaces the fetched one as a whole, so after the first confirmation the rows
  // no longer follow the service. Nothing clears the edits, so they stay on top after a push and
  // its reload too.
  const working: OffsetsUpdate = {
    rows: reference && syncData ? createWorkingRows(contentId, reference, syncData) : [],
    liveTimingOffset: parseSeconds(syncData?.live_timing_sync_offset),
    sessionStart: parseSeconds(syncData?.session_start),
    ...edits,
  }
  const edit = (change: Partial<OffsetsUpdate>) => setEdits((held) => ({ ...held, ...change }))

  function confirm(channelId: string, computed: ComputedOffset): void {
    // Gives nothing when the offset can't be applied; the edits then stay as they were.
    const rows = confirmOffset(working.rows, channelId, computed)
    if (rows) {
      edit({ rows })
      notifications.enqueue('Offsets confirmed', { variant: 'success' })
    } else {
      notifications.enqueue("Can't confirm offset, no offset found", { variant: 'error' })
    }
  }

  // Being async, it turns a failed check into a rejection, so push reports it in the same notice
  // as a refused save.
  async function save(): Promise<void> {
    invariant(meetingKey, 'meetingKey is required')
    invariant(sessionKey && url, 'sessionKey is required')
    // Without the stored rows, a push would replace them with an empty list.
    invariant(syncData, 'Failed to fetch syncs')
    await saveOffsets(url, secret, { ...working, rows: getRowsToPush(working.rows, syncData) })
    // Comes after the save so that it reads the document just written. When the save fails it is
    // skipped, and the edits are still there for another push.
    await reload()
  }

  const push = () => void save().catch(reportFailure)
  return { ...working, meetingKey, sessionKey, syncData, edit, confirm, push }
}

function fetchSyncs(url: string, secret: string): Promise<SyncData> {
  invariant(secret, 'API secret is required')
  // The HTTP cache is bypassed, because a cached answer after a push would show the offsets from
  // before it.
  return fetchSessionDocument(url, () => 'Failed to fetch syncs', {
    cache: 'no-store',
    headers: { 'cache-control': 'no-cache', 'x-rv-api-key': secret },
  })
}
