import type { CircuitCorner, CircuitData, RawCornerSpeed } from '../maker/circuitData.ts'
import { modulo } from '../numbers.ts'
import { CORNER_SPEED_BANDS, type CornerSpeedBandKey } from './detectCorners.ts'
import { at } from './series.ts'

export const CORNER_EFFORTS = ['flat', 'lift', 'braked'] as const
export type CornerEffort = (typeof CORNER_EFFORTS)[number]

/** How the field usually takes a turn. */
export interface CornerSpeed {
  readonly band: CornerSpeedBandKey
  readonly effort: CornerEffort
  readonly apexSpeed: number
  readonly bandMarginKph: number
  readonly medianGear: number
  readonly brakingMetres: number
  readonly bandAgreement?: number
  readonly effortAgreement?: number
}

export interface CornerSpeeds {
  readonly source: string
  readonly byLabel: ReadonlyMap<string, CornerSpeed>
  readonly origin: 'api' | 'bundled'
}

/** One of the circuit's numbered turns. */
export interface CornerMarker {
  readonly number: number
  readonly letter?: string
  /** Unique on the circuit: "9", "9A". */
  readonly label: string
  /** Its place on the circuit's path, from 0 to 1. */
  readonly fraction: number
  readonly speed?: CornerSpeed
}

/** Where a sector begins. */
export interface SectorMarker {
  readonly number: number
  readonly fraction: number
}

/** Markers and sectors are in lap order. */
export interface CircuitGeometry {
  readonly markers: readonly CornerMarker[]
  readonly sectors: readonly SectorMarker[]
  readonly lapMetres?: number
}

type Turn = Pick<CircuitCorner, 'number' | 'letter'>

export interface BundledCornerSpeeds {
  readonly circuitKey: number
  readonly year: number
  readonly source: string
  readonly corners: readonly (RawCornerSpeed & Turn)[]
}

/** A circuit for which the maker's service has no corner speeds can get a row here. */
const bundledCornerSpeeds: readonly BundledCornerSpeeds[] = []

/** A path whose ends lie further apart than this share of its length is no loop. */
export const MAX_CLOSURE_SHARE = 0.02
export const PATH_UNITS_PER_METRE = 10

const LETTERS = [...'ABCDEFGHIJKLMNOPQRSTUVWXYZ']

export function circuitGeometry(
  data: CircuitData | undefined,
  season: number | undefined,
): CircuitGeometry {
  if (!data?.trackPath || !data.features?.corners) return { markers: [], sectors: [] }
  return {
    markers: circuitCornerMarkers(data, circuitCornerSpeeds(data, season)),
    sectors: circuitSectors(data),
    lapMetres: trackPathLength(data) / PATH_UNITS_PER_METRE,
  }
}

/** In tenths of a metre. */
export function trackPathLength({ trackPath }: CircuitData): number {
  const { x = [], y = [] } = trackPath ?? {}
  const count = Math.min(x.length, y.length)
  if (count < 2) return 0
  const between = (a: number, b: number) => Math.hypot(at(x, a) - at(x, b), at(y, a) - at(y, b))
  let length = 0
  for (let point = 1; point < count; point++) length += between(point - 1, point)
  const gap = between(0, count - 1)
  return gap <= MAX_CLOSURE_SHARE * (length + gap) ? length + gap : length
}

/** The service's speeds if they are complete, else those of the bundled season nearest to `season`. */
export function circuitCornerSpeeds(
  data: CircuitData,
  season: number | undefined,
  bundled = bundledCornerSpeeds,
): CornerSpeeds | undefined {
  const turns = data.features?.corners ?? []
  if (turns.length === 0) return undefined

  const source = data.cornerSpeeds?.source
  const byLabel = speedsByLabel(turns, (turn) => turn.speed)
  if (source && byLabel.size === turns.length) return { source, byLabel, origin: 'api' }

  if (season === undefined) return undefined
  const [row] = bundled
    .filter(({ circuitKey }) => circuitKey === data.circuit?.key)
    .sort((a, b) => Math.abs(a.year - season) - Math.abs(b.year - season))
  const labelsOf = (list: readonly Turn[]) => list.map(labelOf).sort().join()
  if (!row || labelsOf(row.corners) !== labelsOf(turns)) return undefined
  return {
    source: row.source,
    byLabel: speedsByLabel(row.corners, (turn) => turn),
    origin: 'bundled',
  }
}

function circuitCornerMarkers(data: CircuitData, speeds: CornerSpeeds | undefined): CornerMarker[] {
  const turns = inLapOrder(data, data.features?.corners ?? [])
  const taken = new Set(turns.map(labelOf))
  const seen = new Set<string>()
  return turns.map(({ number, letter: given, fraction }) => {
    let letter = given || undefined
    if (seen.has(labelOf({ number, letter }))) {
      letter = LETTERS.find((free) => !taken.has(`${number}${free}`)) ?? letter
    }
    const label = labelOf({ number, letter })
    taken.add(label)
    seen.add(label)
    return { number, letter, label, fraction, speed: speeds?.byLabel.get(label) }
  })
}

function circuitSectors(data: CircuitData): SectorMarker[] {
  const starts = (data.features?.sectors ?? []).flatMap(({ segments }, index) =>
    segments.length > 0
      ? { number: index + 1, length: Math.min(...segments.map(({ length }) => length)) }
      : [],
  )
  return inLapOrder(data, starts).map(({ number, fraction }) => ({ number, fraction }))
}

function inLapOrder<Place extends { readonly length: number }>(
  data: CircuitData,
  places: readonly Place[],
) {
  const pathLength = trackPathLength(data)
  if (!(pathLength > 0)) return []
  return places
    .map((place) => ({ ...place, fraction: modulo(place.length, pathLength) / pathLength }))
    .sort((a, b) => a.fraction - b.fraction)
}

function speedsByLabel<Entry extends Turn>(
  turns: readonly Entry[],
  rawOf: (turn: Entry) => RawCornerSpeed | null | undefined,
): Map<string, CornerSpeed> {
  const byLabel = new Map<string, CornerSpeed>()
  for (const turn of turns) {
    const speed = cornerSpeedOf(rawOf(turn))
    if (speed) byLabel.set(labelOf(turn), speed)
  }
  return byLabel
}

function cornerSpeedOf(raw: RawCornerSpeed | null | undefined): CornerSpeed | undefined {
  const band = CORNER_SPEED_BANDS.find(({ key }) => key === raw?.band)?.key
  const effort = CORNER_EFFORTS.find((key) => key === raw?.effort)
  if (!raw || !band || !effort) return undefined
  return {
    band,
    effort,
    apexSpeed: raw.apexSpeed,
    bandMarginKph: raw.bandMarginKph,
    medianGear: raw.gear,
    brakingMetres: raw.brakingMetres,
    bandAgreement: raw.bandAgreement ?? undefined,
    effortAgreement: raw.effortAgreement ?? undefined,
  }
}

function labelOf({ number, letter }: Turn): string {
  return `${number}${letter ?? ''}`
}
