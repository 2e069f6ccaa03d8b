/*
 * Loads a session's offsets, passes them to the editor together with the measured players, and
 * sends back what the editor saves. The session is fetched first and the players are polled once
 * it is there. A successful save triggers a reload, and the editor is mounted anew if the rows
 * that come back differ from the loaded ones.
 */
import { useState } from 'react'
import { useHotkeys } from 'react-hotkeys-hook'
import { useParams } from 'react-router'
import useSWR from 'swr'
import { errorMessage } from '../../../shared/errors.ts'
import { getSessionPath, type SyncData } from '../../../shared/maker/sessionDocument.ts'
import { isUsableId } from '../../../shared/pathSegment.ts'
import { getOffsetRows } from '../../../shared/players/syncOffsets.ts'
import { EmptyState } from '../../main_window/kit/EmptyState.tsx'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { useDocumentTitle } from '../../main_window/kit/useDocumentTitle.ts'
import {
  fetchSessionDocument,
  type OffsetsUpdate,
  saveOffsets,
  useAPISecret,
  useSaveFailureNotice,
} from '../staffService.ts'
import { measurePlayers, rebaseDiffs } from './offsetRows.ts'
import { SessionOffsetsEditor } from './SessionOffsetsEditor.tsx'

const PLAYERS_REFRESH_MS = 2500

/** The staff's table of a session's offsets, beside those that the open players have right now. */
export function AdminSessionsPage() {
  const { meetingKey, sessionKey } = useParams()
  const { f1rvAPIEndpoint } = useConfig().config
  useDocumentTitle('Session offsets — Ravelton')
  // Checked before the URL is built, so that an unusable id never becomes part of a path.
  if (!isUsableId(meetingKey) || !isUsableId(sessionKey)) {
    return <EmptyState title="Invalid meetingKey or sessionKey" />
  }
  const url = new URL(getSessionPath(meetingKey, sessionKey), f1rvAPIEndpoint).href
  // The key gives another session a fresh component, so neither the counter nor the kept data
  // carries over.
  return <SessionOffsets key={url} url={url} />
}

function SessionOffsets({ url }: { url: string }) {
  const { f1rvAPISecret } = useAPISecret()
  const reportFailure = useSaveFailureNotice()
  // A new query gets past every cache between here and the service.
  const [counter, setCounter] = useState(0)
  // Each count is a new cache key without data. Keeping the previous session bridges the gap, as
  // the editor would otherwise unmount during a reload and lose its edits.
  const { data: session, error } = useSWR(`${url}?counter=${counter}`, fetchSession, {
    keepPreviousData: true,
  })
  // A null key holds the request back until the session is loaded, since the session decides
  // whether the players are asked for as live.
  const { data: players = [], mutate: reloadPlayers } = useSWR(
    session ? 'players' : null,
    () => window.f1rv.layouts.getPlayerState(isLiveNow(session)),
    { refreshInterval: PLAYERS_REFRESH_MS },
  )

  function reload(): void {
    setCounter((count) => count + 1)
    void reloadPlayers()
  }
  // By default the shortcut is ignored while a form field has the focus, so typing there doesn't
  // reload.
  useHotkeys('shift+r', reload)

  function save(update: OffsetsUpdate): void {
    // Only the rows are shifted: with the main feed at 2, a row at 5 is sent as 3. The live timing
    // offset and the session start go out as entered.
    const rebased = { ...update, rows: rebaseDiffs(update.rows) }
    // After a failure nothing is reloaded, so the edits stay in the editor for another try.
    saveOffsets(url, f1rvAPISecret, rebased).then(reload, reportFailure)
  }

  if (!session || error) {
    // The cache goes on trying after a failure.
    return <EmptyState title="Loading offsets..." description={error && errorMessage(error)} />
  }
  return (
    <SessionOffsetsEditor
      // Edits survive a reload that brings the same rows.
      key={JSON.stringify(getOffsetRows(session))}
      session={session}
      playerState={measurePlayers(players)}
      onSave={save}
    />
  )
}

function fetchSession(url: string): Promise<SyncData> {
  return fetchSessionDocument(url, ({ statusText }) => `Error retrieving ${url}: ${statusText}`)
}

/**
 * A missing or unreadable bound parses to NaN, which fails every comparison, so such a session
 * doesn't count as live.
 */
function isLiveNow(session: SyncData | undefined): boolean {
  const start = Date.parse(session?.live_timing_availability_start ?? '')
  const end = Date.parse(session?.live_timing_availability_end ?? '')
  return start <= Date.now() && Date.now() <= end
}
