/*
 * Directs a whole race as one main script that waits for the leader's progress or for session
 * time, then changes the regime, flags and DRS on the shared `Race`. Drivers, traffic, stewards
 * and radio run beside it as scripts of their own and react to that state. The phases follow each
 * other through `yield*`, so a later interruption can't begin before the earlier one is over. The
 * race closes only after the drivers' scripts have ended.
 */
import { MINUTE_MS } from '../calendar.ts'
import { CIRCUIT } from '../circuit.ts'
import type { Driver } from '../drivers.ts'
import { itemAt } from '../lists.ts'
import { type Plan, RACE_LAPS } from '../plan.ts'
import type { Random } from '../random.ts'
import type { Steps } from '../steps.ts'
import type { Car } from './car.ts'
import {
  CHEQUERED_FLAG,
  carNotice,
  PIT_EXIT_OPEN,
  RED_FLAG,
  RISK_OF_RAIN,
  remark,
  safetyCarNotice,
  sectorFlag,
  TRACK_CLEAR,
} from './notices.ts'
import { driveRace } from './raceDriver.ts'
import { Race } from './raceState.ts'
import type { Script } from './simulation.ts'
import { judgeIncidents, reinstateLap, watchTrackLimits } from './stewards.ts'
import { steerTraffic } from './traffic.ts'

const TIME_LIMIT_MS = 120 * MINUTE_MS
/**
 * Counted from when the last running car is parked, not from the red flag.
 */
const SUSPENSION_MS = 6 * MINUTE_MS

/** The interruptions come on the same laps for every seed; who is involved, and the racing, differ. */
export function simulateRace(random: Random, grid: readonly Driver[]): Steps<Plan> {
  const race = new Race(random, grid)
  return race.run(directRace(race))
}

function* directRace(race: Race): Script {
  // Grid places 7 to 16, shuffled. The first two break down and the other eight are left for the
  // stewards' incidents, so no car is cast in both parts.
  const midfield = race.random.shuffle(race.cars.slice(6, 16))
  const endings = race.cars.map((car, slot) => race.start(driveRace(race, car, slot)))
  race.start(steerTraffic(race))
  race.start(judgeIncidents(race, midfield.slice(2)))
  race.start(watchTrackLimits(race))
  race.start(talkOnRadio(race))
  race.start(reinstateLap(race))

  yield* startRace(race)
  yield race.leaderHasDone(6.3)
  yield* virtualSafetyCar(race, itemAt(midfield, 0))
  yield race.leaderHasDone(17.9)
  yield* safetyCar(race, itemAt(midfield, 1))
  yield race.leaderHasDone(25.5)
  yield* redFlag(race)
  yield race.leaderHasDone(32.4)
  race.report({ type: 'carDataFreezes', forMs: 12_000 })

  yield race.leaderHasDone(RACE_LAPS)
  // Dated to the leader's crossing, not to `nowMs`, which is already a step on. If the line was
  // crossed at 100,040 and noticed at 100,100, a flag at 100,100 would miss the leader and send it
  // round again.
  race.flagAtMs = itemAt(race.leader.lineTimesMs, -1)
  race.setStatus('Finished', race.flagAtMs)
  race.announce(CHEQUERED_FLAG)
  // Session time 0 is the start, so the time spent under the red flag counts against the limit.
  race.report({ type: 'clock', remainingMs: TIME_LIMIT_MS - race.nowMs, isRunning: false })
  race.leader.report({ type: 'radio' }, race.nowMs + 20_000)
  yield () => endings.every((hasEnded) => hasEnded())
  yield* race.closeSession()
}

function* startRace(race: Race): Script {
  race.report({ type: 'clock', remainingMs: TIME_LIMIT_MS, isRunning: false })
  yield race.until(-14 * MINUTE_MS)
  race.announce(remark('PIT EXIT CLOSED'))
  yield race.until(-10 * MINUTE_MS)
  race.announce(RISK_OF_RAIN)
  yield race.until(-5 * MINUTE_MS)
  race.setDrs(false)

  yield race.until(0)
  race.regime = 'racing'
  race.setStatus('Started')
  race.report({ type: 'clock', remainingMs: TIME_LIMIT_MS, isRunning: true })
  yield race.after(10_000)
  race.announce(PIT_EXIT_OPEN)
  yield race.leaderHasDone(1)
  race.setDrs(true)
}

function* virtualSafetyCar(race: Race, brokenCar: Car): Script {
  // The regime changes only once this returns, 12 seconds after the car has come to rest. Until
  // then the field races on under a yellow flag.
  yield* stopAtCorner(race, brokenCar, 7, 'YELLOW')
  race.regime = 'virtualSafetyCar'
  race.setTrackStatus('VSCDeployed')
  race.announce(safetyCarNotice('VSC', 'DEPLOYED'))
  race.setDrs(false)
  yield race.after(40_000)
  race.announce(remark('MARSHALS ON TRACK AT TURN 7'))
  yield race.after(45_000)
  retire(race, brokenCar)
  race.setTrackStatus('VSCEnding')
  race.announce(safetyCarNotice('VSC', 'ENDING'))
  yield race.after(12_000)
  // The regime stays `virtualSafetyCar` through the 12 seconds of "ENDING"; only here is the field
  // released.
  goRacing(race)
  race.setDrs(true)
}

function* safetyCar(race: Race, crashedCar: Car): Script {
  yield* stopAtCorner(race, crashedCar, 4, 'DOUBLE YELLOW')
  race.regime = 'safetyCar'
  race.setTrackStatus('SCDeployed')
  race.announce(safetyCarNotice('SAFETY CAR', 'DEPLOYED'))
  race.setDrs(false)
  yield race.after(70_000)
  race.announce(remark('RECOVERY VEHICLE ON TRACK AT TURN 4'))
  yield race.after(90_000)
  retire(race, crashedCar)
  yield* restart(race, 21)
}

function* redFlag(race: Race): Script {
  race.regime = 'suspended'
  race.setTrackStatus('Red')
  race.setStatus('Aborted')
  race.announce(RED_FLAG)
  race.setDrs(false)
  yield race.after(20_000)
  race.announce(remark('BARRIER REPAIR AT TURN 4'))
  // Cars park as they reach the queue, so its order is complete before it is read out below.
  yield () => race.runners.every((car) => car.isParked)
  // The notice goes out now but is about a later time. Nothing yields before the wait below, so
  // both count from the same `nowMs` and the announced time is the one kept.
  race.announce(remark('RACE WILL RESUME AT'), race.nowMs + SUSPENSION_MS)
  race.announce(
    remark(`ORDER FOR RESTART: ${race.queue.map((car) => car.driver.number).join(', ')}`),
  )
  yield race.after(SUSPENSION_MS)

  // Leaving `suspended` is what releases the cars waiting in `waitForRestart`.
  race.regime = 'safetyCar'
  race.setStatus('Started')
  race.setTrackStatus('SCDeployed')
  race.announce(PIT_EXIT_OPEN)
  race.announce(remark('ROLLING START PROCEDURE'))
  yield* restart(race, race.leader.lap)
}

/** The safety car comes in at the end of `lap`. */
function* restart(race: Race, lap: number): Script {
  // For lap 21 the notice comes at 20.5 laps, racing resumes at 20.9 and DRS returns at 22. A
  // point that the leader has already passed doesn't wait at all.
  yield race.leaderHasDone(lap - 0.5)
  race.announce(safetyCarNotice('SAFETY CAR', 'IN THIS LAP'))
  yield race.leaderHasDone(lap - 0.1)
  goRacing(race)
  yield race.leaderHasDone(lap + 1)
  race.setDrs(true)
}

function goRacing(race: Race): void {
  race.regime = 'racing'
  race.setTrackStatus('AllClear')
  race.announce(TRACK_CLEAR)
}

function* stopAtCorner(
  race: Race,
  car: Car,
  corner: number,
  flag: 'YELLOW' | 'DOUBLE YELLOW',
): Script {
  // Corners are numbered from 1, the list from 0. The car rests 30 metres past the corner.
  const place = itemAt(CIRCUIT.corners, corner - 1).metres + 30
  // Waits until the place is 350 to 450 metres ahead. Parking from 83 m/s at 16 m/s² takes about
  // 217 metres; with too little room the car would be stopped dead at the place.
  yield () => !car.inPitLane && Math.abs(car.next(place) - car.metres - 400) < 50
  // This takes the car out of `runners` and makes `driveRace` return without a chequered flag.
  car.isOut = true
  car.heldUpBy = undefined
  car.drs = 'closed'
  car.stopAt = car.next(place)
  yield () => car.isParked
  car.report({ type: 'stopped' }, race.nowMs)
  race.setTrackStatus('Yellow')
  race.announce(sectorFlag(flag, place))
  yield race.after(12_000)
  race.announce(carNotice(car, `STOPPED AT TURN ${corner}`))
  car.report({ type: 'radio' }, race.nowMs)
}

function retire(race: Race, car: Car): void {
  car.report({ type: 'retired' }, race.nowMs)
  // The car still stands where it stopped, so this clears the same sector that was flagged.
  race.announce(sectorFlag('CLEAR', car.metres))
}

function* talkOnRadio(race: Race): Script {
  yield race.until(-6 * MINUTE_MS)
  while (race.status !== 'Finished') {
    race.random.pick(race.runners).report({ type: 'radio' }, race.nowMs)
    yield race.after(race.random.between(40_000, 160_000))
  }
}
