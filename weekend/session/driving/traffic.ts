import { CIRCUIT, idealSpeedAt, isInDrsZone, wrapToLap } from '../circuit.ts'
import { itemAt } from '../lists.ts'
import { FRAME_MS, RACE_LAPS } from '../plan.ts'
import type { Car } from './car.ts'
import { driverFlag, nameOf } from './notices.ts'
import type { Race } from './raceState.ts'
import type { Script } from './simulation.ts'

const PACE = {
  fullTank: 0.965,
  emptyTank: 0.99,
  formation: 0.62,
  neutralised: 0.72,
  safetyCar: 0.6,
}
const TOP_SPEED = { neutralised: 64, safetyCar: 46 }
const BOOST = { drs: 1.015, attack: 1.045, beingPassed: 0.96 }
/** From the grid to the first corner, there is room for everyone side by side. */
const OPEN_ROAD_METRES = itemAt(CIRCUIT.corners, 0).metres - 80

/** What a car has decided for the DRS zone that it is in. */
interface ZoneRun {
  readonly hasDrs: boolean
  readonly target?: Car
}

/** Sets every car's pace for the state of the race and for the car ahead of it on the road. */
export function* steerTraffic(race: Race): Script {
  const zoneRuns = new Map<Car, ZoneRun>()
  const blueFlagLaps = new Map<Car, number>()

  for (;;) {
    const { runners, leader } = race
    for (const car of runners) setOwnPace(race, car, car === leader)

    const road = runners
      .filter((car) => !car.inPitLane)
      .sort((a, b) => wrapToLap(a.metres) - wrapToLap(b.metres))
    for (const [index, car] of road.entries()) {
      const ahead = itemAt(road, (index + 1) % road.length)
      if (ahead === car) continue
      if (race.regime !== 'racing') {
        car.heldUpBy = ahead
        continue
      }
      if (race.hasTakenFlag(car) || car.metres < OPEN_ROAD_METRES) continue

      if (ahead.metres < car.metres - CIRCUIT.lengthMetres / 2) {
        const isDue = secondsBehind(car, ahead) < 1.2 && blueFlagLaps.get(ahead) !== ahead.lap
        if (isDue && race.status === 'Started') {
          blueFlagLaps.set(ahead, ahead.lap)
          const text = `WAVED BLUE FLAG FOR CAR ${nameOf(ahead)} TIMED AT`
          race.announce(driverFlag('BLUE', ahead, text), race.nowMs)
        }
        continue
      }

      if (!isInDrsZone(car.metres)) zoneRuns.delete(car)
      else if (!zoneRuns.has(car)) zoneRuns.set(car, enterZone(race, car, ahead))
      chase(race, car, ahead, zoneRuns.get(car))
    }
    yield race.after(FRAME_MS)
  }
}

/** Lets the car drive as if the road were clear. */
function setOwnPace(race: Race, car: Car, isLeader: boolean): void {
  car.heldUpBy = undefined
  car.drs = race.isDrsEnabled ? 'closed' : 'disabled'
  if (race.regime === 'formation') {
    car.pace = PACE.formation
  } else if (race.regime === 'racing' && !race.hasTakenFlag(car)) {
    const burnt = car.metres / (RACE_LAPS * CIRCUIT.lengthMetres)
    car.pace = car.ownPace * (PACE.fullTank + burnt * (PACE.emptyTank - PACE.fullTank))
    car.topSpeed = Number.POSITIVE_INFINITY
  } else {
    // The leader is slowest behind the safety car, which closes the field up.
    const limit = race.regime === 'safetyCar' && isLeader ? 'safetyCar' : 'neutralised'
    car.pace = PACE[limit]
    car.topSpeed = TOP_SPEED[limit]
  }
}

function enterZone(race: Race, car: Car, ahead: Car): ZoneRun {
  if (secondsBehind(car, ahead) > 1) return { hasDrs: false }
  const advantage = car.ownPace / ahead.ownPace - 1
  const attacks = race.random.chance(advantage * (race.isDrsEnabled ? 55 : 20))
  return { hasDrs: race.isDrsEnabled, target: attacks ? ahead : undefined }
}

function chase(race: Race, car: Car, ahead: Car, run: ZoneRun | undefined): void {
  if (run?.hasDrs) car.drs = 'open'
  else if (!run && race.isDrsEnabled && secondsBehind(car, ahead) < 1) car.drs = 'eligible'

  if (run?.target === ahead) {
    car.pace *= BOOST.attack
    ahead.pace *= BOOST.beingPassed
    return
  }
  if (run?.hasDrs) car.pace *= BOOST.drs
  // A car on its way into or out of the pits keeps off the racing line.
  if (ahead.speed > 0.75 * idealSpeedAt(ahead.metres)) car.heldUpBy = ahead
}

function secondsBehind(car: Car, ahead: Car): number {
  return wrapToLap(ahead.metres - car.metres) / car.speed
}
