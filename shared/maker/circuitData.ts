import { seasonFromSessionInfo } from '../liveTiming/sessionInfo.ts'
import type { SessionInfo } from '../liveTiming/state.ts'
import { encodePathSegment } from '../pathSegment.ts'
import { isRecord } from '../records.ts'
import { request } from '../request.ts'

/** The maker's description of a circuit. Coordinates and distances are in tenths of a metre. */
export interface CircuitData {
  readonly circuit?: { readonly key?: number; readonly name?: string; readonly year?: number }
  readonly trackPath?: { readonly x: readonly number[]; readonly y: readonly number[] }
  readonly features?: CircuitFeatures
  readonly cornerSpeeds?: { readonly source?: string }
}

export interface CircuitFeatures {
  readonly corners?: readonly CircuitCorner[]
  readonly sectors?: readonly CircuitSector[]
  readonly marshalLights?: readonly NumberedPlace[]
  /** Each one runs from its place to that of the next. */
  readonly marshalSectors?: readonly NumberedPlace[]
  /** Zones are listed in the order in which race control counts them. */
  readonly drsZones?: readonly CircuitStretch[]
  readonly drsDetectionPoints?: readonly CircuitPlace[]
  readonly straightModeZones?: readonly CircuitStretch[]
  readonly overtakeDetectionPoints?: readonly CircuitPlace[]
  readonly overtakeActivationPoints?: readonly CircuitPlace[]
  readonly speedTraps?: readonly CircuitPlace[]
  readonly pitLane?: CircuitStretch & { readonly side?: 'left' | 'right' }
}

export interface CircuitPlace {
  /** The distance along the track path from its first point. */
  readonly length: number
}

export interface NumberedPlace extends CircuitPlace {
  readonly number: number
}

/** One that crosses the finish line ends at a smaller distance than it begins. */
export interface CircuitStretch extends CircuitPlace {
  readonly endLength: number
}

/** One season of a circuit in the maker's list. */
export interface ListedCircuit {
  readonly key: number
  readonly name: string
  readonly year: number
  readonly countryKey?: number
}

export interface CircuitCorner extends NumberedPlace {
  readonly letter?: string | null
  readonly speed?: RawCornerSpeed | null
}

export interface CircuitSector {
  /** `length` is the distance along the track path at which the mini-sector begins. */
  readonly segments: readonly { readonly length: number }[]
}

/** How the field usually takes a corner. `band` and `effort` may hold words that we don't know. */
export interface RawCornerSpeed {
  readonly band: string
  readonly effort: string
  readonly apexSpeed: number
  readonly bandMarginKph: number
  readonly gear: number
  readonly brakingMetres: number
  readonly bandAgreement?: number | null
  readonly effortAgreement?: number | null
}

export interface CircuitId {
  readonly circuitKey: string
  readonly season: string
}

const CIRCUIT_API_HEADERS = { 'x-rv-api-terms-accepted': 'true' } as const

const PLACE_LISTS = [
  'corners',
  'marshalLights',
  'marshalSectors',
  'drsDetectionPoints',
  'overtakeDetectionPoints',
  'overtakeActivationPoints',
  'speedTraps',
]
const STRETCH_LISTS = ['drsZones', 'straightModeZones']

/** The feed's key for Mugello isn't the one under which the maker's service keeps it. */
const MUGELLO_KEY = 146

/** Returns `undefined` until the session names both its circuit and its season. */
export function getCircuitId(sessionInfo: SessionInfo | undefined): CircuitId | undefined {
  const circuit = sessionInfo?.Meeting?.Circuit
  const key = circuit?.ShortName === 'Mugello' ? MUGELLO_KEY : circuit?.Key
  const season = seasonFromSessionInfo(sessionInfo)
  return key !== undefined && season ? { circuitKey: String(key), season } : undefined
}

export async function fetchCircuitData(
  { circuitKey, season }: CircuitId,
  baseUrl: string,
  signal?: AbortSignal,
): Promise<CircuitData> {
  const path = `/api/v2/circuits/${encodePathSegment(circuitKey)}/${encodePathSegment(season)}`
  return readCircuitData(await fetchFromCircuitAPI(path, baseUrl, signal))
}

export async function fetchCircuitList(baseUrl: string): Promise<ListedCircuit[]> {
  const body = await fetchFromCircuitAPI('/api/v2/circuits/', baseUrl)
  if (!Array.isArray(body)) throw new Error('The circuit list is not a list')
  return body.filter(
    (entry) => typeof entry?.name === 'string' && [entry.key, entry.year].every(Number.isFinite),
  )
}

async function fetchFromCircuitAPI(
  path: string,
  baseUrl: string,
  signal?: AbortSignal,
): Promise<unknown> {
  const options = { headers: CIRCUIT_API_HEADERS, signal }
  return request(new URL(path, baseUrl), options, (response) => {
    if (!response.ok) throw new Error(`circuit request failed: ${response.status}`)
    return response.json()
  })
}

/** Drops a path or a feature that can't be placed, and keeps the rest of the answer. */
function readCircuitData(body: unknown): CircuitData {
  if (!isRecord(body)) return {}
  const { trackPath, features } = body
  const hasPath = isRecord(trackPath) && isNumberList(trackPath.x) && isNumberList(trackPath.y)
  return {
    ...body,
    trackPath: hasPath ? trackPath : undefined,
    features: isRecord(features) ? readFeatures(features) : undefined,
  } as CircuitData
}

function readFeatures(features: Record<string, unknown>) {
  const { sectors, pitLane } = features
  const readLists = (keys: readonly string[], read: (list: unknown) => unknown[]) =>
    Object.fromEntries(keys.filter((key) => features[key]).map((key) => [key, read(features[key])]))
  return {
    ...readLists(PLACE_LISTS, readPlaced),
    ...readLists(STRETCH_LISTS, readStretches),
    pitLane: readStretches([pitLane])[0],
    sectors: Array.isArray(sectors)
      ? sectors.map((sector) => ({ segments: readPlaced(sector?.segments) }))
      : undefined,
  }
}

function readStretches(list: unknown): unknown[] {
  return readPlaced(list).filter((entry) => isRecord(entry) && Number.isFinite(entry.endLength))
}

function readPlaced(list: unknown): unknown[] {
  return Array.isArray(list) ? list.filter((entry) => Number.isFinite(entry?.length)) : []
}

function isNumberList(list: unknown): boolean {
  return Array.isArray(list) && list.every(Number.isFinite)
}
