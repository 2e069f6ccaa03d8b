/*
 * Checks how a status series in wall-clock time becomes safety car periods in feed time.
 */
import { expect, test } from 'vitest'
import { neutralisationPeriods } from './neutralisation.ts'

/**
 * Not zero, so a period left in wall-clock time would fail.
 */
const START_TIME = Date.parse('2026-05-03T13:00:07Z')
const at = (seconds: number) => new Date(START_TIME + seconds * 1000).toISOString()

// VSCEnding counts as the same kind as VSCDeployed, so the first period runs on past 40 s until
// SCDeployed closes it at 45 s and opens the next. Entries without a track status or a readable
// time change nothing.
test('a period runs until the status means something else, and the last one stays open', () => {
  const series = [
    { Utc: at(5), TrackStatus: 'Yellow' },
    { Utc: at(20), TrackStatus: 'VSCDeployed' },
    { Utc: at(25), SessionStatus: 'Started' as const },
    undefined,
    { Utc: 'soon', TrackStatus: 'AllClear' },
    { Utc: at(40), TrackStatus: 'VSCEnding' },
    { Utc: at(45), TrackStatus: 'SCDeployed' },
    { Utc: at(200), TrackStatus: 'AllClear' },
    { Utc: at(300), TrackStatus: 'SCDeployed' },
  ]
  expect(neutralisationPeriods(series, START_TIME)).toEqual([
    { kind: 'virtual-safety-car', fromTs: 20_000, toTs: 45_000 },
    { kind: 'safety-car', fromTs: 45_000, toTs: 200_000 },
    { kind: 'safety-car', fromTs: 300_000, toTs: Number.POSITIVE_INFINITY },
  ])
})
