/*
 * Turns the simulated session into the protobuf frames of IndyCar's timing, as base64 text. A
 * schema is put together from the compact record table when the module loads, and both encoders
 * fill plain objects that are converted by it. Standings carry results, a heartbeat and the track;
 * telemetry carries only the cars' motion. Nothing is remembered between calls: each frame follows
 * from the plan and the session time, apart from the wall clock in the heartbeat.
 */
import protobuf from 'protobufjs'
import { CIRCUIT, METRES_PER_MILE, mphOverLap } from '../session/circuit.ts'
import { DRIVERS } from '../session/drivers.ts'
import type { Plan, TrackStatus } from '../session/plan.ts'
import type { Gap } from '../session/standings.ts'
import { type CarTruth, getTruth, type Truth } from '../session/truth.ts'

/** The records that we send, as their fields' types and names in the order of their numbers. */
const RECORDS = {
  Header: 'string command typeOfRecord, int32 sequenceNumber, string preamble',
  Result: `Header header, bool deleted, int32 marker rank overallRank startPosition, int64 bestLapTime,
    int32 bestLap, int64 lastLapTime, int32 laps, int64 totalTime warmUp q1 q2 q3 q4 qTotal,
    string status behindLeader gapPreceding, bool onTrack, int32 pitStops lastPitLap sincePitLaps,
    string flag carNumber firstName lastName division equipment license team,
    int32 entrantPoints driverPoints, string comment, int32 overtakeRemain, bool overtakeActive,
    string tireType bestSpeed lastSpeed averageSpeed`,
  Heartbeat: `Header header, string eventName trackName trackLength trackType greenTime yellowTime redTime flag,
    int64 flagTime, string timeToGo group1 group2, int64 dateTime elapsedTime, int32 totalLaps completedLaps,
    string series sessionType sessionStatus, int32 eventId, string timeOfDay`,
  Telemetry: `Header header, string carNumber, int32 timeOfDay, float lapDistance mph, int32 rpm gear,
    float brake throttle steering longAccel latAccel vertAccel boost, string tireType, int32 otEvent otRemain,
    bool otStatus, float altitude latitude longitude, bool isInPit, int32 charge, bool deploys regenerates`,
  Track: 'Header header, string name type, float miles, int32 sectionCount',
}

/**
 * The syntax must stay proto2, because proto3 has no required fields and `declareRecord` makes
 * every field required.
 */
const Frame = protobuf
  .parse(`syntax = "proto2";
    message Frame {
      repeated Result results = 100;
      repeated Heartbeat heartbeats = 101;
      repeated Telemetry telemetry = 103;
      optional bool isDifferential = 105;
      repeated Track tracks = 111;
    }
    ${Object.entries(RECORDS).map(declareRecord).join('\n')}`)
  .root.lookupType('Frame')

const PREAMBLES = { practice: 'P1.I', qualifying: 'Q1.I', race: 'R.I' }
/**
 * Counts only while the session is neither inactive nor over; see `getFlag`.
 */
const FLAGS: Readonly<Record<TrackStatus, string>> = {
  AllClear: 'GREEN',
  Yellow: 'YELLOW',
  SCDeployed: 'YELLOW',
  VSCDeployed: 'YELLOW',
  VSCEnding: 'YELLOW',
  Red: 'RED',
}
const MARKER = { RUNNING: 1, FINISHED: 6, IN_PIT: 7 }
const TRACK_NAME = 'Lakeshore Raceway'
/**
 * Gear and engine speed both use this width, so that the revs start again from the bottom with
 * each gear.
 */
const KPH_PER_GEAR = 56

/** The session's standings at a time, as the base64 text of a frame. */
export function encodeStandings(plan: Plan, sessionMs: number): string {
  const truth = getTruth(plan, sessionMs)
  const header = { command: '$O', preamble: PREAMBLES[truth.kind] }
  // Remaining time is rounded down to whole seconds: 61,900 ms become "61". The completed laps are
  // those of the first car in the truth's own order, and are left out when there are no cars.
  const heartbeat = {
    header,
    eventName: 'Grand Prix of Lakeshore',
    trackName: TRACK_NAME,
    flag: getFlag(truth),
    timeToGo: String(Math.floor(truth.remainingMs / 1000)),
    totalLaps: truth.totalLaps,
    completedLaps: truth.cars[0]?.laps,
    timeOfDay: new Date().toTimeString().slice(0, 8),
  }
  // The service lists cars by number, not by rank.
  const cars = truth.cars.toSorted((a, b) => Number(a.number) - Number(b.number))
  return encode({
    isDifferential: false,
    results: cars.map((car) => ({ header, ...describeResult(car, plan, sessionMs) })),
    heartbeats: [heartbeat],
    tracks: [
      { header, name: TRACK_NAME, type: 'RC', miles: CIRCUIT.lengthMetres / METRES_PER_MILE },
    ],
  })
}

/** A frame of telemetry alone. Everything but the speed is made up from the speed. */
export function encodeTelemetry(plan: Plan, sessionMs: number): string {
  // The state 600 ms ago is worked out anew, which spares us from keeping the previous speeds.
  const earlier = getTruth(plan, sessionMs - 600).cars
  const telemetry = getTruth(plan, sessionMs).cars.map(
    ({ number, speedKph, metres = 0, inPit }) => {
      // Braking means having lost more than 3 km/h in that time: from 200 to 196 counts, from 200
      // to 197 doesn't. A car that is missing from the earlier state counts as having stood still,
      // so it isn't braking.
      const isBraking = speedKph < (earlier.find((car) => car.number === number)?.speedKph ?? 0) - 3
      const isDriving = speedKph > 0 && !isBraking
      // At a steady 200 km/h the gear is 4, since 200 / 56 is 3.57 rounded up, and the revs are
      // 8000 + 32 * 70 = 10240. Throttle is at its limit of 100. At a standstill gear, revs and
      // throttle are all 0. Above 336 km/h the gear stays at 6 although the revs start over.
      return {
        header: { command: '$P' },
        carNumber: number,
        mph: (speedKph * 1000) / METRES_PER_MILE,
        gear: Math.min(Math.ceil(speedKph / KPH_PER_GEAR), 6),
        rpm: speedKph && 8000 + (speedKph % KPH_PER_GEAR) * 70,
        throttle: isDriving ? Math.min(speedKph / 2, 100) : 0,
        brake: isBraking ? 80 : 0,
        steering: Math.sin(metres / 150) * Math.max(0, 1 - speedKph / 320),
        isInPit: inPit,
        charge: Math.round(55 + 40 * Math.cos(metres / 700)),
        deploys: isDriving && speedKph < 220,
        regenerates: isBraking,
      }
    },
  )
  return encode({ isDifferential: true, telemetry })
}

function describeResult(car: CarTruth, plan: Plan, sessionMs: number) {
  // May find nobody; names and team are then left out and sent as empty texts.
  const driver = DRIVERS.find(({ number }) => number === car.number)
  const { lastLapMs = 0, bestLapMs = 0 } = car
  // Zero means that there is no lap yet, and gives an empty text instead of a speed over no time.
  const speedText = (lapMs: number) => (lapMs > 0 ? mphOverLap(lapMs).toFixed(3) : '')
  const runningMarker = car.hasTakenFlag ? MARKER.FINISHED : MARKER.RUNNING
  // Being in the pits outranks having finished. Lap times go out in tenths of a millisecond:
  // 65,432 ms become 654320. A car that is not in the start order gets -1 + 1 = 0, the same as
  // outside races. Overtake seconds fall by 4 a lap and stay at 0 from lap 50. Without a completed
  // lap the average speed is empty.
  return {
    marker: car.inPit ? MARKER.IN_PIT : runningMarker,
    rank: car.position,
    overallRank: car.position,
    startPosition:
      plan.kind === 'race'
        ? plan.startOrder.findIndex(({ number }) => number === car.number) + 1
        : 0,
    carNumber: car.number,
    firstName: driver?.firstName,
    lastName: driver?.lastName,
    team: driver && `${driver.lastName} Racing`,
    bestLapTime: bestLapMs * 10,
    lastLapTime: lastLapMs * 10,
    ...(plan.kind === 'qualifying' && { q1: bestLapMs * 10, qTotal: bestLapMs * 10 }),
    laps: car.laps,
    behindLeader: gapText(car.gap),
    gapPreceding: gapText(car.interval),
    onTrack: !car.inPit && !car.isRetired,
    pitStops: car.pitStops,
    sincePitLaps: car.tyres?.ageLaps,
    tireType: car.tyres?.compound === 'HARD' ? 'P' : 'A',
    overtakeRemain: Math.max(0, 200 - car.laps * 4),
    overtakeActive: car.speedKph > 300,
    bestSpeed: speedText(bestLapMs),
    lastSpeed: speedText(lastLapMs),
    averageSpeed: speedText(car.laps && sessionMs / car.laps),
  }
}

/**
 * The session's state outranks the track's: a finished session shows the chequered flag even if
 * the track is still red.
 */
function getFlag({ status, trackStatus }: Truth): string {
  if (status === 'Inactive') return 'WARM'
  if (status === 'Ends') return 'COLD'
  return status === 'Finished' || status === 'Finalised' ? 'CHECKERED' : FLAGS[trackStatus]
}

/**
 * One lap gives "1 lap", two give "2 laps", and 1234 ms give "1.2340". A missing gap, like one of
 * zero, gives "0.0000".
 */
function gapText(gap: Gap | undefined): string {
  if (gap && 'laps' in gap) return `${gap.laps} lap${gap.laps === 1 ? '' : 's'}`
  return ((gap?.ms ?? 0) / 1000).toFixed(4)
}

/** Every field is declared as required, so that the encoder writes a default for what we leave out. */
function declareRecord([name, groups]: [string, string]): string {
  // A group is one type followed by its names. Splitting at any white space lets the records run
  // over several lines.
  const fields = groups.split(',').flatMap((group) => {
    const [type, ...names] = group.trim().split(/\s+/)
    return names.map((field) => `required ${type} ${field}`)
  })
  // Numbers run on across the groups: in `Header`, command is 1, typeOfRecord 2 and sequenceNumber
  // 3. A name put in the middle would therefore renumber all that follow; new ones belong at the
  // end.
  return `message ${name} { ${fields.map((field, index) => `${field} = ${index + 1};`).join(' ')} }`
}

/**
 * `fromObject` ignores names that the schema lacks, so a misspelt field raises no error and its
 * default is sent.
 */
function encode(frame: object): string {
  return Buffer.from(Frame.encode(Frame.fromObject(frame)).finish()).toString('base64')
}
