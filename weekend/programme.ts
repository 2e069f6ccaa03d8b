/*
 * Builds the seasons from 2021 up to the calendar's own, each with the same rounds and timetable.
 * `createProgramme` makes every Grand Prix through `createGrandPrix`, which computes its key, gets
 * its race time from `getRaceTs` and lays out its broadcasts around that. Where a key matches a
 * simulated meeting or session, the simulated data is used; elsewhere the data is made up and a
 * recording borrowed. The current Grand Prix is then found by its key.
 */
import {
  type Calendar,
  DAY_MS,
  HOUR_MS,
  MINUTE_MS,
  type Session,
  type SessionKind,
} from './session/calendar.ts'
import { range } from './session/lists.ts'

// Only two meetings are simulated. The seasons around them are made up here, once, so that the
// streaming service and the maker's service agree; their sessions borrow a simulated recording.

export interface GrandPrix {
  readonly key: number
  readonly season: number
  readonly round: number
  readonly name: string
  readonly officialName: string
  readonly country: { readonly key: number; readonly name: string }
  /** Its page in the streaming service. */
  readonly pageId: number
  /** Earliest first. */
  readonly broadcasts: readonly Broadcast[]
}

export interface Broadcast
  extends Pick<Session, 'key' | 'kind' | 'name' | 'startTs' | 'endTs' | 'state'> {
  readonly series: 'f1' | 'f2'
  /** The simulated session whose video it shows. */
  readonly source: Session
  /** The source's timing fits it too. */
  readonly hasTiming: boolean
}

export interface Programme {
  /** Earliest first. */
  readonly grandsPrix: readonly GrandPrix[]
  /**
   * One of the objects in `grandsPrix`, not a copy.
   */
  readonly current: GrandPrix
}

const FIRST_SEASON = 2021
const FIRST_PAGE_ID = 20_000
/**
 * Must not be less than the number of rounds, or the keys of neighbouring seasons would overlap.
 */
const KEYS_PER_SEASON = 20

/**
 * The place in the list is the round number. Name and country give way to those of a simulated
 * meeting with the same key.
 */
const ROUNDS: readonly [adjective: string, country: string, countryKey: number][] = [
  ['Australian', 'Australia', 5],
  ['Chinese', 'China', 53],
  ['Japanese', 'Japan', 4],
  ['Bahrain', 'Bahrain', 36],
  ['Monaco', 'Monaco', 114],
  ['Spanish', 'Spain', 1],
  ['Canadian', 'Canada', 46],
  ['Austrian', 'Austria', 17],
  ['Belgian', 'Belgium', 16],
  ['Dutch', 'Netherlands', 133],
  ['Hungarian', 'Hungary', 14],
  ['British', 'Great Britain', 2],
  ['Italian', 'Italy', 13],
  ['Singapore', 'Singapore', 157],
  ['Mexico City', 'Mexico', 8],
  ['São Paulo', 'Brazil', 10],
]

/** In the order of their keys, with how long before the Grand Prix they start. */
const TIMETABLE: readonly [
  Broadcast['series'],
  SessionKind,
  string,
  leadMs: number,
  minutes: number,
][] = [
  ['f1', 'practice', 'Practice 1', 2 * DAY_MS, 68],
  ['f1', 'qualifying', 'Qualifying', DAY_MS, 65],
  ['f1', 'race', 'Race', 0, 100],
  ['f2', 'qualifying', 'F2 Qualifying', DAY_MS + 3 * HOUR_MS, 40],
  ['f2', 'race', 'F2 Feature Race', 3 * HOUR_MS, 65],
]

export function createProgramme(calendar: Calendar): Programme {
  // Both ends count: 2021 to 2026 are six seasons.
  const seasonCount = calendar.meeting.season - FIRST_SEASON + 1
  const grandsPrix = range(seasonCount).flatMap((index) =>
    ROUNDS.map((row, round) => createGrandPrix(calendar, FIRST_SEASON + index, round + 1, row)),
  )
  const current = grandsPrix.find(({ key }) => key === calendar.meeting.key)
  // Reached when the meeting's number is higher than the number of rounds above, or its season
  // lies before the first.
  if (!current) throw new RangeError(`The season has no round ${calendar.meeting.number}.`)
  return { grandsPrix, current }
}

function createGrandPrix(
  calendar: Calendar,
  season: number,
  round: number,
  [adjective, countryName, countryKey]: (typeof ROUNDS)[number],
): GrandPrix {
  const { meeting: current } = calendar
  // Counts from the current meeting. If that is round 12 of 2026 with key 1912, round 11 of 2026
  // gets 1911 and round 12 of 2025 gets 1892.
  const key = current.key + (season - current.season) * KEYS_PER_SEASON + round - current.number
  const simulated = calendar.meetings.find((meeting) => meeting.key === key)
  const name = simulated?.name ?? `${adjective} Grand Prix`
  const raceTs = getRaceTs(calendar, key, season, round)

  const broadcasts = TIMETABLE.map(([series, kind, title, leadMs, minutes], index): Broadcast => {
    // The same formula as in the calendar, so the first three rows of the timetable must keep the
    // order of `SESSION_KINDS`. Meeting 1912 has its race at 19123, while the F2 sessions get
    // 19124 and 19125, which no calendar session uses.
    const sessionKey = key * 10 + index + 1
    const own = calendar.sessions.find((session) => session.key === sessionKey)
    if (own) return { ...own, series, source: own, hasTiming: true }

    const startTs = raceTs - leadMs
    // While practice is running there is no recorded practice or qualifying yet. Those broadcasts
    // then show the recorded race, and go without timing because it wouldn't fit.
    const alike = calendar.sessions.find((one) => one.state === 'recorded' && one.kind === kind)
    return {
      key: sessionKey,
      kind,
      name: title,
      startTs,
      endTs: startTs + minutes * MINUTE_MS,
      state: startTs < calendar.running.startTs ? 'recorded' : 'upcoming',
      series,
      source: alike ?? calendar.recordedRace,
      hasTiming: series === 'f1' && alike !== undefined,
    }
  })

  // The broadcasts are sorted only here, since their keys came from the timetable's order. F2
  // qualifying, for one, moves ahead of the F1 qualifying.
  return {
    key,
    season,
    round,
    name,
    officialName: simulated?.officialName ?? `FORMULA 1 ${name.toUpperCase()} ${season}`,
    country: simulated?.country ?? { key: countryKey, name: countryName },
    pageId: FIRST_PAGE_ID + key,
    broadcasts: broadcasts.sort((a, b) => a.startTs - b.startTs),
  }
}

/** A race every other week: around the simulated ones in their season, from mid-March in the others. */
function getRaceTs(calendar: Calendar, key: number, season: number, round: number): number {
  const { sessions, recordedRace, meeting } = calendar
  const simulated = sessions.find((one) => one.meeting.key === key && one.kind === 'race')
  if (simulated) return simulated.startTs
  if (season === meeting.season) {
    // Counts from the recorded race: if that is round 11, round 13 starts 28 days after it. The
    // simulated round 12 has returned above with its own time.
    return recordedRace.startTs + (round - recordedRace.meeting.number) * 14 * DAY_MS
  }
  // Months count from 0, so this is 15 March at 13:00 UTC.
  const midMarch = new Date(Date.UTC(season, 2, 15, 13))
  // Taking off the weekday goes back to Sunday. 15 March 2025 is a Saturday, day 6, so round 1
  // falls on 9 March and round 2 on 23 March.
  return midMarch.getTime() + ((round - 1) * 14 - midMarch.getUTCDay()) * DAY_MS
}
