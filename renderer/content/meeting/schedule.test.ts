/*
 * Checks how pages are read: which item tells the meeting, which schedule and tabs come out, which
 * of two pages is shown and how the window is named. Small builders make raw items and rows, and
 * most pages go through `mapPageContent`, so its grouping of rows is exercised as well. Tabs are
 * compared as short texts.
 */
import { expect, test } from 'vitest'
import { ScheduleTab } from '../../../shared/config/enumerations.ts'
import type {
  EmfAttributes,
  F1TVContentContainer,
  F1TVTopContainer,
} from '../../../shared/f1tv/contentModel.ts'
import { mapPageContent } from '../../../shared/f1tv/pageContent.ts'
import { chooseShownPage, getWindowTitle } from '../shownPage.ts'
import { findMeetingContainer, getSchedule, getScheduleTabs } from './schedule.ts'

/**
 * The id doubles as the title, because the "All" tab replaces ids and only the title still
 * identifies an item there.
 */
function video(id: string, emfAttributes: EmfAttributes = {}, contentSubtype = 'REPLAY') {
  return { id, metadata: { title: id, contentType: 'VIDEO', contentSubtype, emfAttributes } }
}

function row(layout: string, containers: F1TVContentContainer[], title?: string): F1TVTopContainer {
  return { layout, title, retrieveItems: { resultObj: { containers } } }
}

const page = (...containers: F1TVTopContainer[]) => mapPageContent(1, { resultObj: { containers } })

/**
 * An array in a template is joined by commas, so a tab reads like "Formula 1: early,late".
 */
function describeTabs(schedule: F1TVTopContainer | undefined, defaultTab = ScheduleTab.FORMULA_1) {
  return getScheduleTabs(schedule ?? {}, defaultTab).map(
    ({ name, events }) => `${name}: ${events.map(({ metadata }) => metadata?.title)}`,
  )
}

/**
 * Has no event attributes, so it can be found only by its place in a row.
 */
const show = video('show', {}, 'SHOW')
const named = video('named', { Meeting_Official_Name: 'GRAND PRIX' }, 'SHOW')

// The cases go down the order of precedence: the subtype, the official name, the first banner
// item, the row title in any case, and last the replays of a listed meeting. In the third, a plain
// banner item beats a row of weekend sessions. Key 1135 isn't listed, so the last page has no
// meeting.
test.each<[rows: F1TVTopContainer[], id: string | undefined]>([
  [[row('gp_banner', [show, named, video('meeting', {}, 'MEETING')])], 'meeting'],
  [[row('gp_banner', [show, named])], 'named'],
  [[row('plain', [named], 'Weekend Sessions'), row('gp_banner', [show])], 'show'],
  [[row('gp_banner', []), row('plain', [named], 'All WEEKEND SESSIONS')], 'named'],
  [[row('plain', [video('race', { MeetingKey: 1134 })], 'Replays')], 'race'],
  [[row('plain', [video('race', { MeetingKey: 1135 })], 'Replays')], undefined],
])('the meeting of page %# is found', (rows, id) => {
  expect(findMeetingContainer(page(...rows))?.id).toBe(id)
})

test("a page without a schedule gets one of its own meeting's replays", () => {
  const race = video('race', { MeetingKey: 7, Series: 'FORMULA 1', session_index: 3 })
  // The feature's key is a text and still matches the number 7. The parade has no series, so it
  // appears under "All" alone. The other two drop out, one for its meeting and one for its
  // subtype.
  const others = [
    video('feature', {
      MeetingKey: '7',
      Series: 'FORMULA 2',
      session_index: 2,
      sessionStartDate: 1,
    }),
    video('parade', { MeetingKey: 7 }),
    video('elsewhere', { MeetingKey: 8, Series: 'FORMULA 1' }),
    video('interview', { MeetingKey: 7, Series: 'FORMULA 1' }, 'SHOW'),
  ]
  const banner = row('gp_banner', [video('meeting', { MeetingKey: 7 }, 'MEETING')])
  // The race is passed twice and listed once. Only the feature has a start date, so the sessions
  // are sorted by falling index instead: 3, 2, then 0 for the parade.
  expect(describeTabs(getSchedule(page(banner, row('plain', [...others, race, race]))))).toEqual([
    'FORMULA 1: race',
    'FORMULA 2: feature',
    'All: race,feature,parade',
  ])
  // The banner's only item isn't a replay, so there is nothing to build a schedule from.
  expect(getSchedule(page(banner))).toBeUndefined()
})

test("tabs begin with the user's series, and sessions with the earliest", () => {
  const events = [video('late', { sessionStartDate: 2 }), video('early', { sessionStartDate: 1 })]
  // Covers a missing name, a name in mixed case and a series without sessions, which gets no tab.
  const schedule = row('schedule', [
    { eventName: 'W SERIES', events: [show] },
    { events: [show] },
    { eventName: 'Formula 1', events },
    { eventName: 'FORMULA 2', events: [] },
    { eventName: 'F1 Academy', events: [show] },
  ])
  expect(describeTabs(schedule, ScheduleTab.F1_ACADEMY)).toEqual([
    'F1 Academy: show',
    'Formula 1: early,late',
    'W SERIES: show',
    'Unnamed series: show',
  ])
})

/**
 * The scheduled page has a schedule row without items, which is enough to count. `missing` is a
 * page that hasn't arrived.
 */
const PAGES = {
  bare: page(),
  scheduled: page(row('schedule', [])),
  meeting: page(row('gp_banner', [show])),
  missing: undefined,
}

// In override mode the schedule page wins unless it is bare. In fallback mode it is used only if
// the home page is bare and the other has arrived. Without a mode, the home page stays.
test.each([
  ['override', 'scheduled', 'meeting', 'meeting'],
  ['override', 'scheduled', 'bare', 'scheduled'],
  ['fallback', 'scheduled', 'meeting', 'scheduled'],
  ['fallback', 'bare', 'meeting', 'meeting'],
  ['fallback', 'bare', 'missing', 'bare'],
  [undefined, 'bare', 'meeting', 'bare'],
] as const)(
  'in mode %s a %s home page and a %s schedule page show the %s one',
  (mode, home, other, shown) => {
    expect(chooseShownPage(PAGES[home], PAGES[other], mode)).toBe(PAGES[shown])
  },
)

test('the window is named after the page, else after its meeting', () => {
  // The expected title changes "ARCHIVE" and "races" but keeps "THE", "F1" and "of" as they are.
  const meeting = { metadata: { season: 2025, emfAttributes: { Global_Meeting_Name: 'Monza' } } }
  expect(getWindowTitle('THE F1 ARCHIVE of races', meeting)).toBe(
    'THE F1 Archive of Races — Ravelton',
  )
  expect(getWindowTitle(undefined, meeting)).toBe('2025 Monza — Ravelton')
  expect(getWindowTitle(undefined, undefined)).toBe('Ravelton')
})
