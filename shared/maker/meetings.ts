import { encodePathSegment } from '../pathSegment.ts'
import { isRecord } from '../records.ts'

// What the maker's service knows of seasons and their meetings. A session's own document is in
// sessionDocument.ts.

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

export interface MeetingSessionSummary {
  readonly session_key?: Key
  readonly session_type?: MeetingSessionType
  readonly series?: MeetingSeriesCode
  readonly live_timing_available?: boolean
  /** The sync point of the recorded timing; set once the maker has synced it. */
  readonly session_start?: number | string
  /** "Complete", "Generating" or another word. */
  readonly live_timing_archive_status?: string
  /** The maker has synced the session's feeds by hand. */
  readonly has_sync_offsets?: boolean
}

export interface MeetingDocument {
  readonly sessions?: readonly MeetingSessionSummary[]
}

export function getSeasonPath(season: Key): string {
  return `/api/v1/meetings/season/${encodePathSegment(season)}`
}

export function getMeetingPath(meetingKey: Key): string {
  return `/api/v1/meetings/${encodePathSegment(meetingKey)}`
}

/** The season's meetings in their order. */
export function readSeasonMeetings(body: unknown): readonly SeasonMeeting[] {
  return isRecord(body) && Array.isArray(body.meetings) ? body.meetings : []
}

export function readMeetingDocument(body: unknown): MeetingDocument | undefined {
  return isRecord(body) && Array.isArray(body.sessions) ? body : undefined
}
