/*
 * Directs practice and qualifying: one script sets clock, status and notices for the session,
 * while a script for each car drives its runs. `runAgainstClock` starts the cars' scripts at the
 * green light and ends once all of them have ended. They all act on one `Simulation`, and between
 * parts qualifying reads the plan made so far to see who goes on. `driveRun` takes the efforts of
 * a run in turn, and `driveLap` makes pace and DRS of each.
 */
import { MINUTE_MS } from '../calendar.ts'
import { isInDrsZone } from '../circuit.ts'
import { DRIVERS } from '../drivers.ts'
import { itemAt } from '../lists.ts'
import { type Compound, FRAME_MS, type Plan, QUALIFYING_ENTRIES } from '../plan.ts'
import type { Random } from '../random.ts'
import { Standings } from '../standings.ts'
import type { Steps } from '../steps.ts'
import { type Car, pitBoxOf } from './car.ts'
import { CHEQUERED_FLAG, carNotice, PIT_EXIT_OPEN, RISK_OF_RAIN, remark } from './notices.ts'
import { type Script, Simulation } from './simulation.ts'
import { deleteLap } from './stewards.ts'

const PRACTICE_MS = 60 * MINUTE_MS
const PART_MINUTES = [18, 15, 12]
const BREAK_MS = 7 * MINUTE_MS

/** How hard a lap is driven, as a share of the car's pace. */
const EFFORT = { push: 1, practice: 0.99, longRun: 0.965, slow: 0.74 }

export function simulatePractice(random: Random): Steps<Plan> {
  const simulation = new Simulation('practice', random, DRIVERS, pitBoxOf)
  return simulation.run(directPractice(simulation))
}

export function simulateQualifying(random: Random): Steps<Plan> {
  const simulation = new Simulation('qualifying', random, DRIVERS, pitBoxOf)
  return simulation.run(directQualifying(simulation))
}

function* directPractice(simulation: Simulation): Script {
  simulation.announce(RISK_OF_RAIN)
  simulation.start(spinOnce(simulation))
  const programmes = simulation.cars.map((car) => drivePractice(simulation, car))
  yield* runAgainstClock(simulation, 0, PRACTICE_MS, programmes)
  yield* simulation.closeSession()
}

function* directQualifying(simulation: Simulation): Script {
  simulation.announce(RISK_OF_RAIN)
  simulation.start(loseFirstTime(simulation, itemAt(simulation.cars, 4)))
  let cars = simulation.cars
  let startMs = 0
  for (const [index, minutes] of PART_MINUTES.entries()) {
    const endMs = startMs + minutes * MINUTE_MS
    if (index > 0) {
      simulation.announce(remark(`Q${index + 1} WILL START AT`), startMs)
      yield simulation.until(startMs - MINUTE_MS)
      simulation.setStatus('Inactive')
    }
    simulation.report({ type: 'part', part: index + 1 })
    const programmes = cars.map((car) => driveQualifying(simulation, car, endMs))
    yield* runAgainstClock(simulation, startMs, endMs, programmes)
    cars = knockOut(simulation, cars, QUALIFYING_ENTRIES[index + 1] ?? cars.length)
    // Part one runs from 0 to 18 minutes, so part two runs from 25 to 40 and part three from 47 to
    // 59.
    startMs = endMs + BREAK_MS
  }
  yield* simulation.closeSession()
}

/** Runs from the green light until the last car is back after the flag. */
function* runAgainstClock(
  simulation: Simulation,
  startMs: number,
  endMs: number,
  programmes: readonly Script[],
): Script {
  const remainingMs = endMs - startMs
  simulation.flagAtMs = endMs
  simulation.report({ type: 'clock', remainingMs, isRunning: false })
  yield simulation.until(startMs)
  simulation.setStatus('Started')
  simulation.announce(PIT_EXIT_OPEN)
  simulation.report({ type: 'clock', remainingMs, isRunning: true })
  const endings = programmes.map((programme) => simulation.start(programme))

  yield simulation.until(endMs)
  simulation.setStatus('Finished')
  simulation.announce(CHEQUERED_FLAG)
  simulation.report({ type: 'clock', remainingMs: 0, isRunning: false })
  // Cars on a lap at the flag still finish it and drive in, so `knockOut` must not look at the
  // order before this wait is over.
  yield () => endings.every((hasEnded) => hasEnded())
}

/** Gives the cars that go through. */
function knockOut(simulation: Simulation, cars: readonly Car[], places: number): Car[] {
  const { order } = Standings.at(simulation.planSoFar(), simulation.nowMs)
  const through = order.slice(0, places).map(({ driver }) => driver)
  for (const car of cars) {
    if (!through.includes(car.driver)) car.report({ type: 'knockedOut' }, simulation.nowMs)
  }
  return cars.filter((car) => through.includes(car.driver))
}

function* drivePractice(simulation: Simulation, car: Car): Script {
  const { random } = simulation
  const { practice, slow, longRun } = EFFORT
  const harder = random.pick<Compound>(['MEDIUM', 'HARD'])
  yield simulation.after(random.between(0, 3 * MINUTE_MS))
  yield* driveRun(simulation, car, harder, 0, [practice, slow, practice, slow, practice, longRun])
  yield simulation.after(random.between(5 * MINUTE_MS, 10 * MINUTE_MS))
  yield* driveRun(simulation, car, 'SOFT', 0, [practice, slow, practice])
  yield simulation.after(random.between(5 * MINUTE_MS, 9 * MINUTE_MS))
  // The first run on this compound took eight laps, counting out-lap, six efforts and in-lap, and
  // the tyres start here at that age.
  yield* driveRun(simulation, car, harder, 8, Array(14).fill(longRun))
}

function* driveQualifying(simulation: Simulation, car: Car, endMs: number): Script {
  const { random } = simulation
  // The script starts with the green light, so this is the part's length less ten minutes, halved:
  // a car leaves within 4 minutes in an 18-minute part and within 1 in a 12-minute one. A part
  // under ten minutes would give a negative range.
  yield simulation.after(random.between(0, (endMs - simulation.nowMs - 10 * MINUTE_MS) / 2))
  yield* driveRun(simulation, car, 'SOFT', random.pick([0, 3]), [EFFORT.push])
  // Everyone wants the last lap, and the out-lap takes a good two minutes.
  yield simulation.until(endMs - random.between(140_000, 210_000))
  // If the out-lap ends after the flag, `driveRun` stops there and the fast lap is never begun.
  yield* driveRun(simulation, car, 'SOFT', 0, [EFFORT.push])
}

/** An out-lap, a lap for each of `efforts` until the flag, and an in-lap. */
function* driveRun(
  simulation: Simulation,
  car: Car,
  compound: Compound,
  startLaps: number,
  efforts: readonly number[],
): Script {
  car.fitTyres(compound, startLaps, simulation.nowMs)
  car.stopAt = undefined
  for (const effort of [EFFORT.slow, ...efforts]) {
    yield* driveLap(simulation, car, effort)
    if (simulation.hasTakenFlag(car)) {
      car.report({ type: 'chequered' }, itemAt(car.lineTimesMs, -1))
      break
    }
  }
  // The way in doesn't go through `driveLap`, so pace and DRS are set here; otherwise those of the
  // last lap would stay.
  car.pace = EFFORT.slow
  car.drs = 'closed'
  if (simulation.random.chance(0.15)) car.report({ type: 'radio' }, simulation.nowMs + 15_000)
  yield* simulation.driveToBox(car)
}

function* driveLap(simulation: Simulation, car: Car, effort: number): Script {
  // The track gets faster as rubber is laid down.
  const grip = 1 + (0.012 * simulation.nowMs) / PRACTICE_MS
  // Grip is fixed for the whole lap: 1.006 for a lap begun after 30 minutes, 1.012 after an hour.
  car.pace = car.ownPace * effort * grip
  const { lap } = car
  while (car.lap === lap) {
    car.drs = effort >= EFFORT.practice && isInDrsZone(car.metres) ? 'open' : 'closed'
    const hasFrameEnded = simulation.after(FRAME_MS)
    // Wakes after a frame to look at DRS again, but also as soon as the line is crossed, so that
    // the next lap's pace doesn't wait for the frame to end.
    yield () => car.lap > lap || hasFrameEnded()
  }
}

/** The car drops back among those without a time, until its second run. */
function* loseFirstTime(simulation: Simulation, car: Car): Script {
  // Lap 1 is the out-lap, so lap 2 is the first fast one.
  yield () => car.lap === 2
  yield* deleteLap(simulation, car, 9)
}

function* spinOnce(simulation: Simulation): Script {
  const car = simulation.random.pick(simulation.cars)
  // The first run makes lap 4 a practice lap at full practice effort, after the out-lap, a fast
  // lap and a slow one. The car spins where it is slow.
  yield () => car.lap === 4 && car.speed < 24
  car.topSpeed = 3
  yield simulation.after(5000)
  car.topSpeed = Number.POSITIVE_INFINITY
  simulation.announce(carNotice(car, 'SPUN AND CONTINUED'))
}
