/*
 * Plays race control's part as scripts: incidents noted and ruled on, and laps lost to track
 * limits. A script yields a condition and goes on once it holds, so its delays pass in session
 * time. Rulings reuse the wording that `note` made, and track-limit offences go through
 * `deleteLap`, which qualifying uses too. Beside the notices, a penalty goes into
 * `race.penaltiesMs` and a lost lap into a `lapDeleted` report.
 */
import { CIRCUIT } from '../circuit.ts'
import { itemAt } from '../lists.ts'
import { lapTimeText } from '../texts.ts'
import type { Car } from './car.ts'
import { driverFlag, nameOf, remark } from './notices.ts'
import type { Race } from './raceState.ts'
import type { Script, Simulation } from './simulation.ts'

const PENALTY_MS = 5000
/** The leader's laps on which someone runs wide; none is neutralised. */
const TRACK_LIMIT_LAPS = [3, 5, 10, 13, 16, 23, 30, 33, 37, 41, 44]
const TURNS_WITH_RUN_OFF = [4, 9, 13]
const WARNING_AT_OFFENCES = 3

/** One incident ends in a penalty, one in nothing, and one is left until after the race. */
export function* judgeIncidents(race: Race, suspects: readonly Car[]): Script {
  const culprit = itemAt(suspects, 0)
  yield race.leaderHasDone(0.8)
  // `note` holds the script for 70 s, then hands back a function with the incident's wording in
  // it, so the ruling names the same cars however the order has changed since.
  const collision = yield* note(race, culprit, 1, 'CAUSING A COLLISION')
  race.announce(collision('UNDER INVESTIGATION'))
  yield race.after(150_000)
  race.penaltiesMs.set(culprit, PENALTY_MS)
  const penalty = `${PENALTY_MS / 1000} SECOND TIME PENALTY FOR CAR ${nameOf(culprit)}`
  race.announce(remark(`FIA STEWARDS: ${penalty} - CAUSING A COLLISION`))

  yield race.leaderHasDone(21.7)
  const squeeze = yield* note(
    race,
    itemAt(suspects, 1),
    7,
    'FORCING ANOTHER DRIVER OFF THE TRACK',
    2,
  )
  yield race.after(120_000)
  race.announce(squeeze('REVIEWED NO FURTHER INVESTIGATION'))

  yield race.leaderHasDone(44.5)
  const late = yield* note(race, itemAt(suspects, 2), 10, 'MOVING UNDER BRAKING')
  race.announce(late('WILL BE INVESTIGATED AFTER THE RACE'))
}

export function* watchTrackLimits(race: Race): Script {
  const offences = new Map<Car, number>()
  const habitualOffender = race.random.pick(race.cars.slice(0, 6))
  for (const [index, leaderLap] of TRACK_LIMIT_LAPS.entries()) {
    yield race.leaderHasDone(leaderLap - 0.5)
    // Indexes 0, 4 and 8 go to the same car, so laps 3, 16 and 37 can bring it to the three
    // offences that earn the flag.
    const car = index % 4 === 0 ? habitualOffender : race.random.pick(race.runners)
    const turn = race.random.pick(TURNS_WITH_RUN_OFF)
    if (!(yield* deleteLap(race, car, turn))) continue

    offences.set(car, (offences.get(car) ?? 0) + 1)
    // Equality shows the flag on the third offence, and not again on a fourth.
    if (offences.get(car) === WARNING_AT_OFFENCES) {
      const text = `BLACK AND WHITE FLAG FOR CAR ${nameOf(car)} - TRACK LIMITS`
      race.announce(driverFlag('BLACK AND WHITE', car, text))
    }
  }
}

/** Race control deletes a time and takes that back, before the timekeepers have acted on it. */
export function* reinstateLap(race: Race): Script {
  yield race.leaderHasDone(11.6)
  const car = itemAt(race.runners, 0)
  const time = lapTimeText(itemAt(car.lineTimesMs, -1) - itemAt(car.lineTimesMs, -2))
  const reason = `TRACK LIMITS AT TURN 9 LAP ${car.lap - 1}`
  // Only notices go out here, with no `lapDeleted` report, so there is nothing to undo when the
  // time comes back. The time given is 30 s before the car crossed the line.
  race.announce(
    remark(`CAR ${nameOf(car)} TIME ${time} DELETED - ${reason}`),
    itemAt(car.lineTimesMs, -1) - 30_000,
  )
  yield race.after(100_000)
  race.announce(remark(`CAR ${nameOf(car)} TIME ${time} WILL BE REINSTATED`))
}

/** The car runs wide when it next gets to `turn`; false if it doesn't finish that lap. */
export function* deleteLap(simulation: Simulation, car: Car, turn: number) {
  const offAt = car.next(itemAt(CIRCUIT.corners, turn - 1).metres)
  // Both waits also end when the car is out, since one that never gets there would leave the
  // script hanging.
  yield () => car.metres >= offAt || car.isOut
  const { lap } = car
  const offMs = simulation.nowMs
  yield () => car.lap > lap || car.isOut
  if (car.isOut) return false

  const time = lapTimeText(itemAt(car.lineTimesMs, -1) - itemAt(car.lineTimesMs, -2))
  yield simulation.after(15_000)
  const reason = `TRACK LIMITS AT TURN ${turn} LAP ${lap}`
  simulation.announce(remark(`CAR ${nameOf(car)} TIME ${time} DELETED - ${reason}`), offMs)
  car.report({ type: 'lapDeleted' }, simulation.nowMs)
  return true
}

/** Notes an incident between `car` and the cars nearest to it; gives the form of later rulings. */
function* note(race: Race, car: Car, turn: number, offence: string, otherCount = 1) {
  // Metres run on from lap to lap, so a car alongside but a lap down counts as a whole lap away.
  const distanceTo = (other: Car) => Math.abs(other.metres - car.metres)
  const others = race.runners
    .filter((other) => other !== car)
    .sort((a, b) => distanceTo(a) - distanceTo(b))
  const names = [car, ...others.slice(0, otherCount)].map(nameOf)
  const incident = `TURN ${turn} INCIDENT INVOLVING CARS ${names.slice(0, -1).join(', ')} AND ${names.at(-1)}`
  race.announce(remark(`${incident} NOTED - ${offence}`))
  yield race.after(70_000)
  return (ruling: string) => remark(`FIA STEWARDS: ${incident} ${ruling} - ${offence}`)
}
