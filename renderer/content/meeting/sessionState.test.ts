/*
 * Checks which state flags a session gets at a given moment, how its times are printed, and which
 * timing status its record leads to. The current time is passed in as a number, so no clock has to
 * be faked. The status cases go through `findTimedSession` first, so they cover the matching of
 * keys and the choice of session kinds as well as the wording.
 */
import { expect, test } from 'vitest'
import type { F1TVContentMetadata } from '../../../shared/f1tv/contentModel.ts'
import {
  MeetingSeriesCode,
  type MeetingSessionSummary,
  MeetingSessionType,
} from '../../../shared/maker/meetings.ts'
import {
  findTimedSession,
  formatSessionTimes,
  getSessionState,
  getTimingStatus,
} from './sessionState.ts'

const MINUTE = 60_000
/**
 * Months count from 0, so 8 is September. The date is built in local time, so 15:00 is what the
 * formatter prints in whatever time zone the tests run.
 */
const START = new Date(2025, 8, 7, 15).getTime()
const END = START + 120 * MINUTE
const RACE = { emfAttributes: { sessionStartDate: START, sessionEndDate: END } }

test.each<
  [when: string, session: F1TVContentMetadata, now: number, listed: boolean, state: string]
>([
  ['five minutes before', RACE, START - 5 * MINUTE, false, 'isUpcoming'],
  ['just inside the five minutes', RACE, START - 5 * MINUTE + 1, false, 'isLive'],
  ['nine minutes after', RACE, END + 9 * MINUTE, false, 'isLive'],
  ['eleven minutes after', RACE, END + 11 * MINUTE, false, 'isFinished'],
  ['long after, but listed as live', RACE, END + 90 * MINUTE, true, 'isLive'],
  ['a replay dated ahead', { ...RACE, contentSubtype: 'Replay' }, 0, false, 'isFinished'],
  ['without an end', {}, START, false, 'isFinished'],
  ['without a start', { emfAttributes: { sessionEndDate: END } }, START, false, ''],
])('a session %s', (_when, session, now, listed, state) => {
  // Joins the names of the flags that hold. A case therefore also fails when a second flag is set,
  // and '' stands for none at all.
  const flags = Object.entries(getSessionState(session, now, listed))
  expect(flags.flatMap(([name, holds]) => (holds ? name : [])).join()).toBe(state)
})

test('times are local, and name the year only when it is another', () => {
  // The optional comma, "t" and spaces allow for differences between the locale data of different
  // runtimes.
  expect(formatSessionTimes(RACE, START, 'en-GB')).toMatch(/^Sun,? 7 Sept?, 15:00\s?–\s?17:00$/)
  expect(formatSessionTimes(RACE, new Date(2026, 1).getTime(), 'en-US')).toMatch(/2025, 0?3:00.*PM/)
  expect(formatSessionTimes({ emfAttributes: { sessionStartDate: START } }, 0, 'en-GB')).toBe('')
})

test.each<[change: MeetingSessionSummary, status: string | undefined]>([
  [{ live_timing_archive_status: 'Complete', session_start: '9' }, 'info: Synced replay'],
  [{ live_timing_archive_status: 'Complete', live_timing_available: true }, 'error: Replay live'],
  [
    { live_timing_archive_status: 'Generating', live_timing_available: true },
    'success: Live timing',
  ],
  [{ live_timing_archive_status: 'Generating' }, 'warning: Replay live'],
  [{}, 'error: Live timing'],
  [{ series: MeetingSeriesCode.FORMULA_2 }, undefined],
  [{ session_type: MeetingSessionType.BUILD_UP }, undefined],
])('the timing of %j shows as %s', (change, expected) => {
  // `change` is spread over this record, so a case can replace its series or type. The key is text
  // here and a number in the event, and the two still have to match.
  const race = {
    session_key: '12',
    series: MeetingSeriesCode.FORMULA_1,
    session_type: MeetingSessionType.RACE,
  }
  const event = { metadata: { emfAttributes: { SessionKey: 12 } } }
  const session = findTimedSession(event, { sessions: [{ ...race, ...change }] })
  const status = session && getTimingStatus(session)
  // Two words are enough because the colour tells apart the texts that begin alike: "Replay live"
  // comes with `error` or `warning`.
  expect(status && `${status.color}: ${status.text.split(' ', 2).join(' ')}`).toBe(expected)
})
