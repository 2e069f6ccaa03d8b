import useSWR, { type SWRConfiguration } from 'swr'
import { withDeadline } from '../../shared/deadline.ts'
import { encodePathSegment, isUsableId } from '../../shared/pathSegment.ts'
import { isRecord } from '../../shared/records.ts'
import { pollEvery } from '../main_window/kit/polling.ts'
import { useConfig } from '../main_window/kit/useConfig.tsx'

// What the maker's service knows of seasons, meetings and sessions.

type Key = number | string

export enum MeetingSeriesCode {
  FORMULA_1 = 'f1',
  FORMULA_2 = 'f2',
  FORMULA_3 = 'f3',
  F1_ACADEMY = 'fa',
  W_SERIES = 'w_series',
  PSC = 'psc',
  UNKNOWN = 'unknown',
}

export enum MeetingSessionType {
  FP1 = 'fp1',
  FP2 = 'fp2',
  FP3 = 'fp3',
  QUALI = 'quali',
  SS = 'ss',
  RACE = 'race',
  SPRINT = 'sprint',
  WEEKEND_WARMUP = 'weekend_warmup',
  BUILD_UP = 'build_up',
  F1_KIDS = 'f1_kids',
  PRE_QUALIFYING_SHOW = 'pre_qualifying_show',
  POST_QUALIFYING_SHOW = 'post_qualifying_show',
  PRE_RACE_SHOW = 'pre_race_show',
  POST_RACE_SHOW = 'post_race_show',
  PRE_SPRINT_SHOW = 'pre_sprint_show',
  POST_SPRINT_SHOW = 'post_sprint_show',
  TEST_SESSION = 'test_session',
  TESTING_REVIEW_SHOW = 'testing_review_show',
  UNKNOWN = 'unknown',
}

export interface SeasonMeeting {
  readonly meeting_key?: Key
  readonly meeting_data?: {
    readonly f1tv_page_id?: Key
    readonly name?: string
    readonly season?: Key
    readonly country_name?: string
  }
}

interface SeasonMeetingList {
  /** In the season's order. */
  readonly meetings?: readonly SeasonMeeting[]
}

interface SessionTiming {
  readonly live_timing_available?: boolean
  /** The sync point of the recorded timing; set once the maker has synced it. */
  readonly session_start?: Key
}

export interface MeetingSessionSummary extends SessionTiming {
  readonly session_key?: Key
  readonly session_type?: MeetingSessionType
  readonly series?: MeetingSeriesCode
  /** "Complete", "Generating" or another word. */
  readonly live_timing_archive_status?: string
  /** The maker has synced the session's feeds by hand. */
  readonly has_sync_offsets?: boolean
}

export interface MeetingDocument {
  readonly sessions?: readonly MeetingSessionSummary[]
}

export interface SessionDocument extends SessionTiming {
  readonly live_timing_availability_start?: string
  readonly live_timing_availability_end?: string
  /** `Path` is the session's folder in the timing archive. */
  readonly session_info?: { readonly Path?: string }
}

const REQUEST_TIMEOUT_MS = 20_000

export function useSeasonMeetings(season: Key | undefined): readonly SeasonMeeting[] {
  const { data } = useMakerDocument<SeasonMeetingList>(['season', season], pollEvery(300_000))
  return Array.isArray(data?.meetings) ? data.meetings : []
}

export function useMeetingDocument(meetingKey: Key | undefined): MeetingDocument | undefined {
  const { data } = useMakerDocument<MeetingDocument>([meetingKey], pollEvery(60_000))
  return Array.isArray(data?.sessions) ? data : undefined
}

export function useSessionDocument(meetingKey: Key | undefined, sessionKey: Key | undefined) {
  return useMakerDocument<SessionDocument>([meetingKey, 'sessions', sessionKey])
}

/**
 * Sends no request while a segment of the path is missing. An error response also has a JSON body, which
 * lacks every field, and the pages can do without each of them. Only 429 and 5xx count as failures, so
 * that the cache keeps the document that it has and retries.
 */
function useMakerDocument<Document>(
  segments: readonly (Key | undefined)[],
  schedule?: SWRConfiguration,
) {
  const { f1rvAPIEndpoint } = useConfig().config
  const key = segments.every(isUsableId)
    ? { path: `/api/v1/meetings/${segments.map(encodePathSegment).join('/')}`, f1rvAPIEndpoint }
    : null
  return useSWR(key, fetchMakerDocument<Document>, schedule)
}

function fetchMakerDocument<Document>({
  path,
  f1rvAPIEndpoint,
}: Record<'path' | 'f1rvAPIEndpoint', string>) {
  return withDeadline(REQUEST_TIMEOUT_MS, async (signal) => {
    const response = await fetch(new URL(path, f1rvAPIEndpoint), { signal })
    if (response.status === 429 || response.status >= 500) {
      throw new Error(`The service answered with status ${response.status}`)
    }
    const body: unknown = await response.json()
    return isRecord(body) ? (body as Document) : undefined
  })
}
