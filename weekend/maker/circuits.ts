/*
 * Answers two GET routes about circuits: a list with one entry per season of the programme, and a
 * map of one circuit in one season. Both refuse with 403 unless the terms header is there. For the
 * map, a circuit traced from an imported recording goes before the built-in CIRCUIT, which
 * describeCircuit turns into path, corners, sectors and zones. Positions stay in metres along the
 * lap until decimetres rounds them for the answer.
 */
import type { Router } from 'express'
import { requireHeaders } from '../frame/checks.ts'
import { Refusal } from '../frame/listen.ts'
import type { Programme } from '../programme.ts'
import {
  CIRCUIT,
  type Corner,
  idealSpeedAt,
  MARSHAL_SECTORS,
  SECTORS,
  wrapToLap,
} from '../session/circuit.ts'
import { itemAt, range } from '../session/lists.ts'
import type { ImportedRecording } from '../timing/importedRecording.ts'

const SLOW_BELOW_KPH = 120
const FAST_FROM_KPH = 225
const STEP_METRES = 5
const FIRST_ACTIVE_AERO_SEASON = 2026
const UNITED_KINGDOM = 2

export function serveCircuits(
  routes: Router,
  programme: Programme,
  imported?: ImportedRecording,
): void {
  routes.get('/api/v2/circuits/', (request, response) => {
    requireHeaders(request, { 'x-rv-api-terms-accepted': 'true' }, 403)
    const seasons = new Set(programme.grandsPrix.map(({ season }) => season))
    const { key, name } = CIRCUIT
    response.json(Array.from(seasons, (year) => ({ key, name, year, countryKey: UNITED_KINGDOM })))
  })

  routes.get('/api/v2/circuits/:key/:season', async (request, response) => {
    requireHeaders(request, { 'x-rv-api-terms-accepted': 'true' }, 403)
    const { key, season } = request.params
    // The circuit is awaited only when the key matches. If none comes back, the request goes on to
    // the built-in circuit. A traced circuit is sent whatever the season in the path.
    const traced = key === imported?.circuitKey && (await imported.getCircuit())
    if (traced) {
      response.json(traced)
      return
    }
    // Four digits are enough: the season need not occur in the programme.
    if (key !== String(CIRCUIT.key) || !/^\d{4}$/.test(season)) {
      throw new Refusal(404, { error: 'Circuit not found' })
    }
    response.json(describeCircuit(Number(season)))
  })
}

/** Coordinates and distances along the path are decimetres, as the cars' positions are. */
export function describeCircuit(year: number) {
  // A mini sector starts where the one before it ends, so a 0 in front of the ends gives the
  // starts.
  const segments = [0, ...CIRCUIT.miniSectorEnds].map((start) => ({ length: decimetres(start) }))
  return {
    circuit: { key: CIRCUIT.key, name: CIRCUIT.name, year },
    trackPath: {
      x: CIRCUIT.line.map(({ x }) => decimetres(x)),
      y: CIRCUIT.line.map(({ y }) => decimetres(y)),
    },
    features: {
      corners: CIRCUIT.corners.map((corner) => ({
        number: corner.number,
        letter: '',
        length: decimetres(corner.metres),
        trackPosition: { x: decimetres(corner.x), y: decimetres(corner.y) },
        speed: describeSpeed(corner),
      })),
      sectors: SECTORS.map((indexes) => ({ segments: indexes.map((index) => segments[index]) })),
      ...describeMapFeatures(),
      ...(year >= FIRST_ACTIVE_AERO_SEASON && describeActiveAero()),
    },
    cornerSpeeds: { source: 'simulation' },
  }
}

function describeMapFeatures() {
  const { lengthMetres, drsZones, pitLane, speedTrap } = CIRCUIT
  // With a share of 0.1, the post of index 2 stands 2.1 marshal sectors after the line.
  const marshalPosts = (share: number) =>
    range(MARSHAL_SECTORS).map((index) => ({
      number: index + 1,
      ...placeAt(((index + share) * lengthMetres) / MARSHAL_SECTORS),
    }))
  return {
    marshalSectors: marshalPosts(0),
    marshalLights: marshalPosts(0.1),
    drsZones: drsZones.map((zone) => stretchOf(zone.from, zone.from + zone.lengthMetres)),
    drsDetectionPoints: drsZones.map((zone) => placeAt(zone.from - 300)),
    speedTraps: [placeAt(speedTrap)],
    pitLane: { ...stretchOf(pitLane.entry, pitLane.exit), side: 'left' },
  }
}

/** The simulated cars use DRS in every season, so these zones lie on the shorter straights. */
function describeActiveAero() {
  // Corner numbers count from 1 and the list from 0, so this needs the corners in the order of
  // their numbers.
  const apexOf = (corner: number) => itemAt(CIRCUIT.corners, corner - 1).metres
  return {
    straightModeZones: [3, 8].map((corner) =>
      stretchOf(apexOf(corner) + 70, apexOf(corner + 1) - 70),
    ),
    overtakeDetectionPoints: [placeAt(apexOf(10) + 120)],
    overtakeActivationPoints: [placeAt(apexOf(13) + 300)],
  }
}

function placeAt(metres: number) {
  return { length: decimetres(wrapToLap(metres)) }
}

function stretchOf(fromMetres: number, toMetres: number) {
  // Each end is wrapped by itself, so a stretch across the line has an endLength below its length.
  return { ...placeAt(fromMetres), endLength: placeAt(toMetres).length }
}

/**
 * The number of limits reached picks the band: 119 km/h is slow, 120 medium and 225 fast. At 130
 * km/h the margin is 10, and the gear is 130 / 42 rounded up, so 4.
 */
function describeSpeed({ metres, apexSpeedKph }: Corner) {
  const brakingMetres = measureBraking(metres)
  const limits = [SLOW_BELOW_KPH, FAST_FROM_KPH]
  return {
    band: ['slow', 'medium', 'fast'][limits.filter((limit) => apexSpeedKph >= limit).length],
    effort: brakingMetres === 0 ? 'flat' : brakingMetres < 20 ? 'lift' : 'braked',
    apexSpeed: apexSpeedKph,
    bandMarginKph: Math.min(...limits.map((limit) => Math.abs(apexSpeedKph - limit))),
    gear: Math.min(8, Math.ceil(apexSpeedKph / 42)),
    brakingMetres,
    bandAgreement: 1,
    effortAgreement: 1,
  }
}

/** How far the ideal lap slows down between its last acceleration and the apex. */
function measureBraking(apexMetres: number): number {
  // Walks back from the apex in steps of 5 metres. Speeds of 100, 120, 140, 140 and 130 going
  // backwards give losses of 20, 20, 0 and -10, so the result is 10. Steady speed adds nothing but
  // does not end the walk; only an earlier acceleration does.
  let brakingMetres = 0
  for (let metres = apexMetres; ; metres -= STEP_METRES) {
    const loss = idealSpeedAt(metres - STEP_METRES) - idealSpeedAt(metres)
    if (loss < 0) return brakingMetres
    if (loss > 0) brakingMetres += STEP_METRES
  }
}

function decimetres(metres: number): number {
  return Math.round(metres * 10)
}
