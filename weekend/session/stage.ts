import {
  type Calendar,
  createCalendar,
  MINUTE_MS,
  SESSION_KINDS,
  type SessionKind,
} from './calendar.ts'
import { SessionClock } from './clock.ts'
import type { FeedOptions } from './feed/feed.ts'
import { DEFAULT_SEED, getPlan, preparePlan } from './plans.ts'
import { findMoment, getTruth, type Moment } from './truth.ts'

export interface SessionOptions extends FeedOptions {
  readonly seed?: number
  /** The race unless given; the sessions before it are recorded. */
  readonly running?: SessionKind
  /** Where the running session is now: milliseconds since its start, or something that happens. */
  readonly at?: number | Moment
  /** 0 holds the session still. */
  readonly speed?: number
  /** When the running session started by the calendar. Without `at`, it has run since then. */
  readonly startTs?: number
}

/** What the services share of the simulated sessions. */
export interface Stage {
  readonly seed: number
  readonly calendar: Calendar
  readonly feedOptions: FeedOptions
  /** The running session's clock. */
  readonly clock: SessionClock
}

/** Far enough in for every car to have lap times. */
const DEFAULT_POINT_MS = 6 * MINUTE_MS

export function createStage(options: SessionOptions): Stage {
  const { seed = DEFAULT_SEED, running = 'race', speed, startTs } = options
  if (!SESSION_KINDS.includes(running)) throw new RangeError(`"${running}" is no kind of session.`)
  if (!Number.isInteger(seed)) throw new RangeError(`${seed} is no seed.`)

  const at = options.at ?? (startTs === undefined ? DEFAULT_POINT_MS : Date.now() - startTs)
  const atMs = typeof at === 'number' ? at : findMoment(getPlan(running, seed), at)
  const clock = new SessionClock(atMs, speed)
  const calendar = createCalendar(running, startTs ?? Date.now() - atMs)
  return {
    seed,
    clock,
    calendar,
    feedOptions: { exactFrames: options.exactFrames, lateLapCounts: options.lateLapCounts },
  }
}

export function getSessionCalls({ seed, calendar, clock }: Stage) {
  const running = calendar.running.kind
  const findMomentOf = async (moment: Moment, kind: SessionKind = running) =>
    findMoment(await preparePlan(kind, seed), moment)
  return {
    getCalendar: () => calendar,
    getSessionClock: () => {
      const wallTs = Date.now()
      return { wallTs, sessionMs: clock.sessionMsAt(wallTs), speed: clock.speed }
    },
    /** Of the running session now, unless told otherwise. Both races of the calendar go alike. */
    getTruth: async (sessionMs: number = clock.now(), kind: SessionKind = running) =>
      getTruth(await preparePlan(kind, seed), sessionMs),
    /** Of the running session, at a time that the feed or a stream is stamped with. */
    getTruthAtWallTime: async (wallTs: number) =>
      getTruth(await preparePlan(running, seed), clock.sessionMsAt(wallTs)),
    findMoment: findMomentOf,
    /** The hub cuts its connections, so that clients subscribe again and get the new state. */
    moveSession: async (to: number | Moment, offsetMs: number = 0) =>
      clock.moveTo((typeof to === 'number' ? to : await findMomentOf(to)) + offsetMs),
    setSpeed: (speed: number) => clock.setSpeed(speed),
  }
}
