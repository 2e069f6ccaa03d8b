/*
 * Plays one driver's race as a script: tyres, formation lap, start, then a loop that sleeps until
 * the car is out, flagged, suspended or due a stop. The current stint holds the tyre plan and is
 * replaced after each stop or suspension. The script steers through the car's `stopAt` and
 * `wantsPitLane`, and learns of the race through `regime`, the queue and the penalties.
 */
import { CIRCUIT } from '../circuit.ts'
import { DRIVERS } from '../drivers.ts'
import { itemAt } from '../lists.ts'
import type { Compound } from '../plan.ts'
import type { Car } from './car.ts'
import { nameOf, remark } from './notices.ts'
import { GRID_SLOT_METRES, gridSlot, type Race } from './raceState.ts'
import type { Script } from './simulation.ts'

interface Stint {
  readonly compound: Compound
  /** The stop that ends it; none is planned without one. */
  readonly stop?: { readonly lap: number; readonly compound: Compound; readonly troubleMs?: number }
}

const FORMATION_LAP_AT_MS = -215_000
/** Under a safety car a stop is cheap, and worth making this many laps early. */
const EARLY_STOP_LAPS = 6

/** One driver's race, from the grid back to the garage. */
export function* driveRace(race: Race, car: Car, slot: number): Script {
  let stint = chooseFirstStint(race, slot)
  yield race.until(-5 * 60_000)
  // Fitted before the formation lap, which ages them too: softs that are 3 laps old here are 4
  // laps old on the grid.
  car.fitTyres(stint.compound, stint.compound === 'SOFT' ? 3 : 0, race.nowMs)
  yield race.until(FORMATION_LAP_AT_MS)
  // The car has been standing one lap behind its slot; moving the stopping place there sends it
  // round the formation lap.
  car.stopAt = gridSlot(slot)
  yield race.until(race.random.between(150, 550))
  car.stopAt = undefined

  for (;;) {
    const isSuspended = () => race.regime === 'suspended'
    yield () => car.isOut || race.hasTakenFlag(car) || isSuspended() || isStopDue(race, car, stint)
    if (car.isOut) return
    if (race.hasTakenFlag(car)) break
    // A suspension replaces the plan, so a stop that was still to come is dropped.
    if (isSuspended()) {
      stint = chooseRestartStint(race, car)
      yield* waitForRestart(race, car, stint.compound)
    } else if (stint.stop) {
      yield* makePitStop(race, car, stint.stop.compound, stint.stop.troubleMs)
      // A stint without `stop` is never due, so a plan holds one stop at the most.
      stint = { compound: stint.stop.compound }
    }
  }

  car.report({ type: 'chequered' }, itemAt(car.lineTimesMs, -1))
  yield* race.driveToBox(car)
}

function chooseFirstStint({ random }: Race, slot: number): Stint {
  // From the eleventh slot back the chances come to 40% hard, 18% soft and 42% medium; further
  // forward they are 30% soft and 70% medium.
  if (slot >= 10 && random.chance(0.4)) {
    return { compound: 'HARD', stop: { lap: random.wholeNumber(21, 23), compound: 'MEDIUM' } }
  }
  return random.chance(0.3)
    ? { compound: 'SOFT', stop: { lap: random.wholeNumber(10, 12), compound: 'MEDIUM' } }
    : { compound: 'MEDIUM', stop: { lap: random.wholeNumber(13, 16), compound: 'HARD' } }
}

function chooseRestartStint({ random }: Race, car: Car): Stint {
  // A stuck wheel puts the slowest car a lap down, so that every race has a lapped car.
  if (car.driver === DRIVERS.at(-1)) {
    return { compound: 'MEDIUM', stop: { lap: 36, compound: 'SOFT', troubleMs: 60_000 } }
  }
  if (random.chance(0.25)) return { compound: 'HARD' }
  return random.chance(0.5)
    ? { compound: 'SOFT', stop: { lap: random.wholeNumber(35, 37), compound: 'MEDIUM' } }
    : { compound: 'MEDIUM', stop: { lap: random.wholeNumber(38, 40), compound: 'SOFT' } }
}

function isStopDue(race: Race, car: Car, { stop }: Stint): boolean {
  // The lap is a lower bound: a stop planned for lap 21 is due from lap 15 under the safety car.
  if (!stop || car.lap < stop.lap - (race.regime === 'safetyCar' ? EARLY_STOP_LAPS : 0))
    return false
  const metresToEntry = car.next(CIRCUIT.pitLane.entry) - car.metres
  // Nearer than 200 metres is too late to ask for the pit lane, and the stop waits a lap. Braking
  // from 83 m/s to the lane's 22 m/s needs about 108 metres.
  return metresToEntry > 200 && metresToEntry < 600
}

function* makePitStop(race: Race, car: Car, compound: Compound, troubleMs = 0): Script {
  yield* race.driveToBox(car)
  const arrivedMs = race.nowMs
  const penaltyMs = race.penaltiesMs.get(car) ?? 0
  const fumbleMs = race.random.chance(0.12) ? race.random.between(1000, 3500) : 0
  yield race.after(penaltyMs + race.random.between(1950, 3000) + fumbleMs + troubleMs)
  // Read from the clock, which moves in steps of 100 ms: a wait of 7,430 ms, penalty included, is
  // reported as 7,500.
  const stationaryMs = race.nowMs - arrivedMs
  car.fitTyres(compound, 0, race.nowMs)
  car.stopAt = undefined

  yield () => !car.inPitLane
  car.report({ type: 'pitStop', stationaryMs }, race.nowMs)
  if (race.penaltiesMs.delete(car)) {
    const penalty = `${penaltyMs / 1000} SECOND TIME PENALTY FOR CAR ${nameOf(car)}`
    race.announce(remark(`FIA STEWARDS: PENALTY SERVED - ${penalty} - CAUSING A COLLISION`))
  }
}

function* waitForRestart(race: Race, car: Car, compound: Compound): Script {
  car.wantsPitLane = true
  yield () => car.inPitLane
  const place = race.queue.push(car)
  // `push` returns the new length, so places start at 1: the first car stops 8 metres before the
  // exit, the third 24.
  car.stopAt = car.next(CIRCUIT.pitLane.exit - place * GRID_SLOT_METRES)
  // At most 300 seconds, within the 360 that the suspension lasts after the last car has parked,
  // so the tyres are on before the restart.
  yield race.after(race.random.between(120_000, 300_000))
  car.fitTyres(compound, race.random.pick([0, 0, 2]), race.nowMs)
  yield () => race.regime !== 'suspended'
  // Cars set off 600 ms apart, in queue order.
  yield race.after(place * 600)
  car.stopAt = undefined
}
