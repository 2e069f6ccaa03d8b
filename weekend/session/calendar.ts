import { CIRCUIT } from './circuit.ts'

export const SESSION_KINDS = ['practice', 'qualifying', 'race'] as const
export type SessionKind = (typeof SESSION_KINDS)[number]

export interface Meeting {
  readonly key: number
  /** The round of the season. */
  readonly number: number
  readonly season: number
  readonly name: string
  readonly officialName: string
  readonly location: string
  readonly country: { readonly key: number; readonly code: string; readonly name: string }
  readonly circuit: { readonly key: number; readonly shortName: string }
  /** Local time less UTC. */
  readonly gmtOffsetMs: number
}

export interface Session {
  readonly key: number
  readonly kind: SessionKind
  readonly name: string
  readonly type: 'Practice' | 'Qualifying' | 'Race'
  readonly meeting: Meeting
  /** Below "/static/" in the archive; ends with "/", as the feed writes it. */
  readonly path: string
  /** Wall-clock time of session time 0: the green light, or lights out. */
  readonly startTs: number
  /** By then the last car is back and the feed has ended. */
  readonly endTs: number
  readonly state: 'recorded' | 'running' | 'upcoming'
}

export interface Calendar {
  /** This weekend's meeting. */
  readonly meeting: Meeting
  /** The round before and this one. */
  readonly meetings: readonly Meeting[]
  /** All sessions of both meetings, earliest first. */
  readonly sessions: readonly Session[]
  readonly running: Session
  /** The race of the round before: there is a recorded race whichever session is running. */
  readonly recordedRace: Session
}

export const MINUTE_MS = 60_000
export const HOUR_MS = 60 * MINUTE_MS
export const DAY_MS = 24 * HOUR_MS

/** A session's feed, and so its archive's time axis, begins this long before session time 0. */
export const FEED_LEAD_MS = 15 * MINUTE_MS

/** The application has these built in; the recorded race answers under them too. */
export const BUILT_IN_RACE_PATHS = [
  '2025/2025-07-06_British_Grand_Prix/2025-07-06_Race/',
  '2023/2023-04-02_Australian_Grand_Prix/2023-04-02_Race/',
]

const FORMATS = {
  practice: { name: 'Practice 1', type: 'Practice', durationMs: 68 * MINUTE_MS },
  qualifying: { name: 'Qualifying', type: 'Qualifying', durationMs: 65 * MINUTE_MS },
  race: { name: 'Race', type: 'Race', durationMs: 100 * MINUTE_MS },
} as const

/**
 * The sessions around a running one that starts at `startTs`, a day apart.
 *
 * The others start at a fixed hour, so their recordings are the same all day long.
 */
export function createCalendar(runningKind: SessionKind, startTs: number): Calendar {
  const runningDay = SESSION_KINDS.indexOf(runningKind)
  const firstDayTs = (Math.floor(startTs / DAY_MS) - runningDay) * DAY_MS + 13 * HOUR_MS
  const raceTs = firstDayTs + 2 * DAY_MS
  const earlierRaceTs = raceTs - 7 * DAY_MS

  const earlierMeeting = createMeeting(11, 'Lakeland Grand Prix', earlierRaceTs)
  const meeting = createMeeting(12, 'Northern Grand Prix', raceTs)
  const recordedRace = createSession(
    earlierMeeting,
    earlierRaceTs,
    'race',
    earlierRaceTs,
    'recorded',
  )
  const running = createSession(meeting, raceTs, runningKind, startTs, 'running')
  const sessions = SESSION_KINDS.map((kind, day) => {
    if (day === runningDay) return running
    const state = day < runningDay ? 'recorded' : 'upcoming'
    return createSession(meeting, raceTs, kind, firstDayTs + day * DAY_MS, state)
  })

  return {
    meeting,
    meetings: [earlierMeeting, meeting],
    sessions: [recordedRace, ...sessions],
    running,
    recordedRace,
  }
}

/** The session that the archive holds under `path`, which ends with "/". */
export function findRecordedSession(calendar: Calendar, path: string): Session | undefined {
  if (BUILT_IN_RACE_PATHS.includes(path)) return calendar.recordedRace
  return calendar.sessions.find((session) => session.state === 'recorded' && session.path === path)
}

function createMeeting(number: number, name: string, raceTs: number): Meeting {
  const season = new Date(raceTs).getUTCFullYear()
  return {
    key: 1900 + number,
    number,
    season,
    name,
    officialName: `FORMULA 1 ${name.toUpperCase()} ${season}`,
    location: CIRCUIT.name,
    country: { key: 2, code: 'GBR', name: 'Great Britain' },
    circuit: { key: CIRCUIT.key, shortName: CIRCUIT.name },
    gmtOffsetMs: HOUR_MS,
  }
}

function createSession(
  meeting: Meeting,
  raceTs: number,
  kind: SessionKind,
  startTs: number,
  state: Session['state'],
): Session {
  const { name, type, durationMs } = FORMATS[kind]
  return {
    key: meeting.key * 10 + SESSION_KINDS.indexOf(kind) + 1,
    kind,
    name,
    type,
    meeting,
    path: `${meeting.season}/${folderName(raceTs, meeting.name)}/${folderName(startTs, name)}/`,
    startTs,
    endTs: startTs + durationMs,
    state,
  }
}

function folderName(ts: number, name: string): string {
  return `${new Date(ts).toISOString().slice(0, 10)}_${name.replaceAll(' ', '_')}`
}
