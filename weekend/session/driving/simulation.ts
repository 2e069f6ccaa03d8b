/*
 * Advances a session in fixed steps and collects what happens into a `Plan`. In each step the
 * scripts run first, as far as their conditions allow, then the cars drive on, then the clock
 * moves. Scripts and cars write to one shared event list, which is sorted by time only when a plan
 * is taken. `run` yields after each step, so its caller sets the tempo.
 */
import { FEED_LEAD_MS, MINUTE_MS, type SessionKind } from '../calendar.ts'
import type { Driver } from '../drivers.ts'
import { itemAt } from '../lists.ts'
import {
  FRAME_MS,
  type Notice,
  type Plan,
  type PlanEvent,
  type SessionHappening,
  type SessionStatus,
  type TrackStatus,
} from '../plan.ts'
import type { Random } from '../random.ts'
import type { Steps } from '../steps.ts'
import { Car, pitBoxOf, STEP_MS } from './car.ts'

/**
 * Polled once a step while a script waits for it, so it should be cheap and change nothing.
 */
export type Condition = () => boolean

/** What a driver or an official does, step by step: it yields the condition that it waits for. */
export type Script = Generator<Condition, void, void>

/**
 * Stops a session whose scripts wait for something that never comes.
 */
const LONGEST_SESSION_MS = 180 * MINUTE_MS

/** Moves the cars and runs the scripts in steps of session time, from the beginning of the feed. */
export class Simulation {
  readonly kind: SessionKind
  readonly random: Random
  /** In their starting order. */
  readonly cars: readonly Car[]
  nowMs = -FEED_LEAD_MS
  status: SessionStatus = 'Inactive'
  trackStatus: TrackStatus = 'AllClear'
  /** Whoever crosses the line from then on takes the chequered flag. */
  flagAtMs = Number.POSITIVE_INFINITY

  readonly #events: PlanEvent[] = []
  readonly #tasks = new Set<{ readonly script: Script; isDue: Condition }>()

  constructor(
    kind: SessionKind,
    random: Random,
    startOrder: readonly Driver[],
    placeOf: (driver: Driver, index: number) => number,
  ) {
    this.kind = kind
    this.random = random
    this.cars = startOrder.map(
      (driver, index) => new Car(driver, placeOf(driver, index), this.#events, random),
    )
  }

  /** Runs until `main` has ended. */
  *run(main: Script): Steps<Plan> {
    const task = { script: main, isDue: () => true }
    this.#tasks.add(task)
    // The session ends with `main`; scripts still waiting then are simply left where they are.
    while (this.#tasks.has(task)) {
      if (this.nowMs > LONGEST_SESSION_MS) throw new Error(`The ${this.kind} doesn't end.`)
      this.#step()
      yield
    }
    return this.planSoFar()
  }

  planSoFar(): Plan {
    return {
      kind: this.kind,
      startOrder: this.cars.map((car) => car.driver),
      events: this.#events.toSorted((a, b) => a.atMs - b.atMs),
      traces: new Map(this.cars.map((car) => [car.driver, car.trace])),
      endMs: this.nowMs - STEP_MS,
    }
  }

  /** Runs `script` beside the others; the condition holds once it has ended. */
  start(script: Script): Condition {
    const task = { script, isDue: () => true }
    // A script started by another script still begins in the same step, since a `Set` being
    // iterated also visits what is added to it.
    this.#tasks.add(task)
    return () => !this.#tasks.has(task)
  }

  until(sessionMs: number): Condition {
    return () => this.nowMs >= sessionMs
  }

  after(ms: number): Condition {
    // The time is fixed when this is called, not when the wait begins, so call it right at the
    // `yield`.
    return this.until(this.nowMs + ms)
  }

  report(happening: SessionHappening, atMs = this.nowMs): void {
    this.#events.push({ atMs, ...happening })
  }

  announce(notice: Notice, aboutMs?: number): void {
    this.report({ type: 'notice', notice, aboutMs })
  }

  setStatus(status: SessionStatus, atMs = this.nowMs): void {
    this.status = status
    this.report({ type: 'status', status }, atMs)
  }

  setTrackStatus(status: TrackStatus): void {
    this.trackStatus = status
    this.report({ type: 'trackStatus', status })
  }

  hasTakenFlag(car: Car): boolean {
    // Without a first crossing there is no line time to read.
    return car.lap > 1 && itemAt(car.lineTimesMs, -1) >= this.flagAtMs
  }

  *driveToBox(car: Car): Script {
    // A car already in the lane won't pass the entry, where the wish is cleared; set now, it would
    // bring the car in again a lap later.
    car.wantsPitLane = !car.inPitLane
    yield () => car.inPitLane
    // The car stays in its box until the caller clears `stopAt`.
    car.stopAt = car.next(pitBoxOf(car.driver))
    yield () => car.isParked
  }

  *closeSession(): Script {
    yield this.after(20_000)
    this.setStatus('Finalised')
    yield this.after(30_000)
    this.setStatus('Ends')
  }

  #step(): void {
    for (const task of this.#tasks) {
      // Conditions that hold already are run through within the step, so a script that kept
      // yielding true ones would never let it finish.
      while (task.isDue()) {
        const { done, value } = task.script.next()
        if (done) {
          this.#tasks.delete(task)
          break
        }
        task.isDue = value
      }
    }
    const isFrame = this.nowMs % FRAME_MS === 0
    for (const car of this.cars) {
      // Recorded before the car moves, so the frame shows it as it was at `nowMs`.
      if (isFrame) car.recordFrame()
      car.advance(this.nowMs)
    }
    this.nowMs += STEP_MS
  }
}
