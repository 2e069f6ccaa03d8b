/*
 * Replays a session's plan up to a given time and condenses the result into one plain snapshot of
 * the session and its cars. The order, laps, gaps and tyres come from `Standings`, while distance
 * and speed are read from the plan's traces at the matching frame. `findMoment` searches the same
 * events without replaying them. The time that it returns can go straight into `getTruth`, because
 * the replay includes events that fall exactly on the requested time.
 */
import { FEED_LEAD_MS, type SessionKind } from './calendar.ts'
import { KPH_PER_METRE_PER_SECOND } from './circuit.ts'
import { frameAt } from './feed/telemetry.ts'
import {
  type Compound,
  type Plan,
  type PlanEvent,
  RACE_LAPS,
  type SessionStatus,
  type TrackStatus,
} from './plan.ts'
import { type Gap, Standings } from './standings.ts'

export interface Truth {
  readonly kind: SessionKind
  readonly sessionMs: number
  readonly status: SessionStatus
  readonly trackStatus: TrackStatus
  /** On the session's countdown clock. */
  readonly remainingMs: number
  /** Only a race counts laps. */
  readonly lap?: number
  readonly totalLaps?: number
  /** Only a qualifying has parts. */
  readonly part?: number
  /** The leader first. */
  readonly cars: readonly CarTruth[]
}

export interface CarTruth {
  readonly number: string
  readonly tla: string
  readonly position: number
  readonly laps: number
  /** As last timed; absent for the leader and for a car that has stopped. */
  readonly gap?: Gap
  readonly interval?: Gap
  readonly lastLapMs?: number
  readonly bestLapMs?: number
  /**
   * The age includes the laps that the set had already done when it was fitted.
   */
  readonly tyres?: { readonly compound: Compound; readonly ageLaps: number }
  readonly pitStops: number
  readonly inPit: boolean
  readonly isRetired: boolean
  readonly isKnockedOut: boolean
  readonly hasTakenFlag: boolean
  /** Along the circuit, lap after lap, at the last frame of car data. */
  readonly metres?: number
  /**
   * Rounded to a whole number, and 0 when the car has no sample at that frame.
   */
  readonly speedKph: number
}

export function getTruth(plan: Plan, sessionMs: number): Truth {
  const standings = Standings.at(plan, sessionMs)
  // A time outside the span from `FEED_LEAD_MS` before zero to the plan's end takes the frame at
  // the nearer edge. The standings and the countdown use the time as it was given.
  const frame = frameAt(Math.max(-FEED_LEAD_MS, Math.min(sessionMs, plan.endMs)))
  // Spreading `false` adds no keys, so outside a race `lap` and `totalLaps` are missing
  // altogether, while `part` is a key even when it is undefined.
  return {
    kind: plan.kind,
    sessionMs,
    status: standings.status,
    trackStatus: standings.trackStatus,
    remainingMs: standings.remainingMsAt(sessionMs),
    ...(standings.isRace && { lap: standings.lap, totalLaps: RACE_LAPS }),
    part: standings.part,
    cars: standings.order.map((entry, index) => {
      // The last stint is the current set. Before a car's first `tyres` event there is none, and
      // `tyres` stays undefined.
      const stint = entry.stints.at(-1)
      const trace = plan.traces.get(entry.driver)
      return {
        number: entry.driver.number,
        tla: entry.driver.tla,
        position: index + 1,
        laps: entry.laps,
        gap: entry.gap,
        interval: entry.interval,
        lastLapMs: entry.lastLapMs,
        bestLapMs: entry.bestLap?.ms,
        tyres: stint && { compound: stint.compound, ageLaps: stint.totalLaps },
        pitStops: entry.pitStops,
        inPit: entry.inPit,
        isRetired: entry.isRetired,
        isKnockedOut: entry.isKnockedOut,
        hasTakenFlag: entry.hasTakenFlag,
        metres: trace?.metres[frame],
        speedKph: Math.round((trace?.speeds[frame] ?? 0) * KPH_PER_METRE_PER_SECOND),
      }
    }),
  }
}

/**
 * `satisfies` checks the predicates but keeps the literal keys, from which `Moment` gets its union
 * of names.
 */
const MOMENTS = {
  start: (event) => event.type === 'status' && event.status === 'Started',
  // Messages at or before session time zero don't count.
  teamRadio: (event) => event.type === 'radio' && event.atMs > 0,
  pitStop: (event) => event.type === 'pitIn',
  retirement: (event) => event.type === 'retired',
  virtualSafetyCar: (event) => event.type === 'trackStatus' && event.status === 'VSCDeployed',
  safetyCar: (event) => event.type === 'trackStatus' && event.status === 'SCDeployed',
  redFlag: (event) => event.type === 'trackStatus' && event.status === 'Red',
  frozenCarData: (event) => event.type === 'carDataFreezes',
  knockOut: (event) => event.type === 'knockedOut',
  chequeredFlag: (event) => event.type === 'status' && event.status === 'Finished',
  end: (event) => event.type === 'status' && event.status === 'Ends',
} satisfies Record<string, (event: PlanEvent) => boolean>

export type Moment = keyof typeof MOMENTS

/** The session time at which something first happens. */
export function findMoment(plan: Plan, moment: Moment): number {
  // The own-property check stops a name such as "toString" from reaching a method that every
  // object inherits. An unknown name and a moment that never occurs in this plan both end in the
  // error below.
  const event = Object.hasOwn(MOMENTS, moment) && plan.events.find(MOMENTS[moment])
  if (!event) throw new Error(`The ${plan.kind} has no "${moment}".`)
  return event.atMs
}
