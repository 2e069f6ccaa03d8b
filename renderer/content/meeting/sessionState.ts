/*
 * Turns a session's metadata and the maker's record of it into what the pages show: state flags, a
 * title, a time range and coloured status lines. State and times rest on the event's own start and
 * end, compared with a `now` that the caller supplies. The timing status takes a second path: the
 * event's key finds a record in the meeting document, and that record is then judged. Nothing is
 * stored between calls.
 */
import type {
  F1TVContentContainer,
  F1TVContentMetadata,
} from '../../../shared/f1tv/contentModel.ts'
import { TSubtype } from '../../../shared/f1tv/enumerations.ts'
import {
  type MeetingDocument,
  MeetingSeriesCode,
  type MeetingSessionSummary,
  MeetingSessionType,
} from '../../../shared/maker/meetings.ts'
import { isSameKey, readTime } from '../items.ts'

/**
 * The flags are worked out separately, so don't count on exactly one being true. Before its end,
 * an unlisted session with an end but no start has none, and a replay that is listed as live has
 * two.
 */
export interface SessionState {
  readonly isLive: boolean
  readonly isFinished: boolean
  readonly isUpcoming: boolean
}

export interface SessionStatus {
  readonly color: 'info' | 'success' | 'warning' | 'error'
  readonly text: string
}

// A broadcast begins before its session and runs on after it.
const LIVE_BEFORE_START_MS = 300_000
/**
 * Both limits are exclusive: a session from 15:00 to 17:00 is on air after 14:55 and before 17:10.
 */
const LIVE_AFTER_END_MS = 600_000

/**
 * `undefined` is in the element type only so that `has` accepts a record without a type. It isn't
 * a member, so such a record counts as untimed.
 */
const TIMED_SESSION_TYPES = new Set<MeetingSessionType | undefined>([
  MeetingSessionType.FP1,
  MeetingSessionType.FP2,
  MeetingSessionType.FP3,
  MeetingSessionType.QUALI,
  MeetingSessionType.RACE,
  MeetingSessionType.SPRINT,
  MeetingSessionType.SS,
])

/** `isListedLive` says that the home page lists the session as live. That counts more than its times. */
export function getSessionState(
  { contentSubtype, emfAttributes }: F1TVContentMetadata,
  now: number,
  isListedLive: boolean,
): SessionState {
  const start = readTime(emfAttributes?.sessionStartDate)
  const end = readTime(emfAttributes?.sessionEndDate)
  const isReplay = contentSubtype?.toUpperCase() === TSubtype.Replay
  // Both times must be known. With either one missing, only the home page's listing can make the
  // session live.
  const isOnAir = Boolean(
    start && end && now > start - LIVE_BEFORE_START_MS && now < end + LIVE_AFTER_END_MS,
  )
  const isLive = isListedLive || isOnAir
  // Being live wins over the end time: nine minutes after the end the session is still live and
  // not finished, and at eleven minutes it is finished. A replay is finished whatever its dates
  // say, and so is a session without an end.
  return {
    isLive,
    isFinished: isReplay || !end || (!isLive && now > end),
    isUpcoming: !isReplay && !isLive && start !== undefined && now < start,
  }
}

/**
 * An empty `titleBrief` falls through to `title`. Only a closing " Replay" is cut, so "Race
 * Replay" becomes "Race", while a title that is just "Replay" stays.
 */
export function getSessionTitle({ titleBrief, title }: F1TVContentMetadata): string {
  const name = titleBrief || title || ''
  return name === 'WEEKEND WARM-UP' ? 'Weekend Warm-Up' : name.replace(/ Replay$/, '')
}

/** In the user's time zone; empty unless both ends are known. */
export function formatSessionTimes(
  { emfAttributes }: F1TVContentMetadata,
  now: number,
  locale: string,
): string {
  const start = readTime(emfAttributes?.sessionStartDate)
  const end = readTime(emfAttributes?.sessionEndDate)
  if (!start || !end) return ''
  const isThisYear = new Date(start).getFullYear() === new Date(now).getFullYear()
  // `formatRange` writes the parts that both ends share once, so a session within one day shows
  // its date once, followed by two times. An undefined `year` leaves the year out.
  return new Intl.DateTimeFormat(locale, {
    weekday: 'short',
    day: 'numeric',
    month: 'short',
    year: isThisYear ? undefined : 'numeric',
    hour: '2-digit',
    minute: '2-digit',
  }).formatRange(start, end)
}

/**
 * `||` rather than `??` makes an empty or zero `MeetingSessionKey` give way to `SessionKey` too.
 */
export function getSessionKey({ metadata }: F1TVContentContainer): number | string | undefined {
  return metadata?.emfAttributes?.MeetingSessionKey || metadata?.emfAttributes?.SessionKey
}

/** The maker's record of the session, when it is of a kind that has timing and syncs. */
export function findTimedSession(
  event: F1TVContentContainer,
  meeting: MeetingDocument | undefined,
): MeetingSessionSummary | undefined {
  const session = meeting?.sessions?.find(({ session_key }) =>
    isSameKey(session_key, getSessionKey(event)),
  )
  // A missing session fails the series check, so "not found" and "not a timed kind" both come out
  // as undefined.
  const isTimed =
    session?.series === MeetingSeriesCode.FORMULA_1 && TIMED_SESSION_TYPES.has(session.session_type)
  return isTimed ? session : undefined
}

/**
 * The order decides. A complete archive comes before live timing, so a record with both reports
 * the replay, and `session_start` tells whether that is synced. Live timing in turn comes before
 * an archive that is still being generated.
 */
export function getTimingStatus(session: MeetingSessionSummary): SessionStatus {
  if (session.live_timing_archive_status === 'Complete') {
    return session.session_start
      ? { color: 'info', text: 'Synced replay live timing is available' }
      : { color: 'error', text: 'Replay live timing is available but needs to be manually synced' }
  }
  if (session.live_timing_available) return { color: 'success', text: 'Live timing is available' }
  return session.live_timing_archive_status === 'Generating'
    ? { color: 'warning', text: 'Replay live timing is being generated' }
    : { color: 'error', text: 'Live timing is not available' }
}

export function getSyncStatus(session: MeetingSessionSummary): SessionStatus {
  return session.has_sync_offsets
    ? { color: 'info', text: 'Session has been manually synced by Ravelton' }
    : { color: 'error', text: "Session isn't manually synced yet by Ravelton" }
}
