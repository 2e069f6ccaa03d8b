/*
 * Checks the type, season and label derived from one session info together, so each row also shows
 * what a missing field does to all three.
 */
import { expect, test } from 'vitest'
import {
  SessionType,
  seasonFromSessionInfo,
  sessionLabelFromSessionInfo,
  sessionTypeFromSessionInfo,
} from './sessionInfo.ts'
import type { SessionInfo } from './state.ts'

// The label needs both a meeting and a session name, so the row without a meeting expects none.
// Its season falls back to the start date because it has no path.
test.each<[SessionInfo, SessionType, season?: string, label?: string]>([
  [
    { Type: 'Race', Name: 'Race', Path: '2025/a/b/', Meeting: { Name: ' Example grand  prix ' } },
    SessionType.RACE,
    '2025',
    'Example GP: Race',
  ],
  [
    { Type: 'Race', Name: 'Sprint Qualifying', StartDate: '2021-07-17T16:30:00' },
    SessionType.SPRINT_RACE,
    '2021',
    undefined,
  ],
  [
    { Type: 'Qualifying', Name: 'Sprint Qualifying', Meeting: { Name: 'Grand Prix' } },
    SessionType.QUALIFYING,
    undefined,
    'Grand Prix: Sprint Qualifying',
  ],
  [{}, SessionType.PRACTICE, undefined, undefined],
])('type, season and label of %j', (info, ...expected) => {
  expect([
    sessionTypeFromSessionInfo(info),
    seasonFromSessionInfo(info),
    sessionLabelFromSessionInfo(info),
  ]).toEqual(expected)
})
