import { itemAt, range } from './lists.ts'

// Places on the circuit are metres along the racing line from the finish line. Functions that take
// one accept any number of laps more or less.

export interface Point {
  readonly x: number
  readonly y: number
}

export interface Corner extends Point {
  readonly number: number
  /** The place of its apex. */
  readonly metres: number
  readonly apexSpeedKph: number
}

export const KPH_PER_METRE_PER_SECOND = 3.6
/** The mini-sectors of each sector, counted from 0 within the lap. */
export const SECTORS: readonly (readonly number[])[] = [
  range(9),
  range(7).map((index) => 9 + index),
  range(8).map((index) => 16 + index),
]
export const MINI_SECTORS_PER_LAP = SECTORS.flat().length
/** They are equally long, and the first begins at the finish line. */
export const MARSHAL_SECTORS = 16

const TOP_SPEED = 91
const BRAKING = 38
const SAMPLE_METRES = 5

const FINISH_LINE: Point = { x: 150, y: -420 }

/** The circuit is this polygon with its corners rounded: metres from the finish line, and a radius. */
const LAYOUT: readonly [x: number, y: number, radius: number][] = [
  [680, 0, 32],
  [610, 290, 70],
  [840, 460, 130],
  [770, 780, 42],
  [460, 700, 190],
  [250, 840, 110],
  [-720, 900, 22],
  [-700, 690, 55],
  [-360, 580, 75],
  [-420, 360, 36],
  [-700, 340, 150],
  [-900, 150, 60],
  [-760, 0, 45],
]

const outline = traceOutline()
const lengthMetres = outline.length * SAMPLE_METRES
const speeds = computeSpeeds()

export const CIRCUIT = {
  key: 901,
  name: 'Harrowmere',
  lengthMetres,
  /** The racing line from the finish line on, a point every 5 m; the last is next to the first. */
  line: outline.map(({ x, y }): Point => ({ x, y })),
  corners: LAYOUT.map((_, index) => findCorner(index + 1)),
  /** Where each mini-sector ends; the last ends at the finish line. */
  miniSectorEnds: range(MINI_SECTORS_PER_LAP).map(
    (index) => ((index + 1) * lengthMetres) / MINI_SECTORS_PER_LAP,
  ),
  /** It runs beside the main straight, across the finish line. */
  pitLane: { entry: lengthMetres - 260, firstBox: 70, exit: 200 },
  /** The main straight and the back straight. */
  drsZones: [
    { from: lengthMetres - 560, lengthMetres: 1120 },
    { from: findCorner(6).metres + 120, lengthMetres: 760 },
  ],
  speedTrap: findCorner(7).metres - 150,
} as const

/** The place within its lap: from 0 up to the circuit's length. */
export function wrapToLap(metres: number): number {
  return metres - Math.floor(metres / lengthMetres) * lengthMetres
}

export function locateMiniSector(index: number) {
  const sector = SECTORS.findIndex((miniSectors) => miniSectors.includes(index))
  const miniSectors = itemAt(SECTORS, sector)
  return { sector, segment: miniSectors.indexOf(index), endsSector: index === miniSectors.at(-1) }
}

export function pointAt(metres: number): Point {
  const [index, next, share] = locate(metres)
  const from = itemAt(outline, index)
  const to = itemAt(outline, next)
  return { x: from.x + (to.x - from.x) * share, y: from.y + (to.y - from.y) * share }
}

/** The speed of the best possible lap at a place, in metres a second. */
export function idealSpeedAt(metres: number): number {
  const [index, next, share] = locate(metres)
  return itemAt(speeds, index) * (1 - share) + itemAt(speeds, next) * share
}

export function isInDrsZone(metres: number): boolean {
  return CIRCUIT.drsZones.some((zone) => wrapToLap(metres - zone.from) < zone.lengthMetres)
}

/** What the engine gives at full throttle against the air, in m/s². */
export function accelerationAt(speed: number): number {
  return 12 * (1 - (speed / 97) ** 2)
}

function locate(metres: number): [index: number, next: number, share: number] {
  const sample = wrapToLap(metres) / SAMPLE_METRES
  const index = Math.floor(sample)
  return [index % outline.length, (index + 1) % outline.length, sample - index]
}

interface OutlinePoint extends Point {
  /** The number of the corner that the point lies in. */
  readonly corner?: number
}

function traceOutline(): OutlinePoint[] {
  const start = { x: 0, y: 0 }
  const rough: OutlinePoint[] = [start, ...LAYOUT.flatMap((_, index) => traceCorner(index)), start]
  const legs = rough.slice(1).map((to, index) => {
    const from = itemAt(rough, index)
    return { from, to, metres: Math.hypot(to.x - from.x, to.y - from.y) }
  })
  const totalMetres = legs.reduce((sum, leg) => sum + leg.metres, 0)
  const count = Math.round(totalMetres / SAMPLE_METRES)

  const points: OutlinePoint[] = []
  let legStart = 0
  for (const { from, to, metres } of legs) {
    while (points.length < count) {
      const share = ((points.length * totalMetres) / count - legStart) / metres
      if (share >= 1) break
      points.push({
        x: FINISH_LINE.x + from.x + (to.x - from.x) * share,
        y: FINISH_LINE.y + from.y + (to.y - from.y) * share,
        corner: from.corner === to.corner ? from.corner : undefined,
      })
    }
    legStart += metres
  }
  return points
}

/** The arc that touches both straights of a corner of the layout. */
function traceCorner(index: number): OutlinePoint[] {
  const [x, y, radius] = itemAt(LAYOUT, index)
  const [beforeX, beforeY] = itemAt(LAYOUT, index - 1)
  const [afterX, afterY] = itemAt(LAYOUT, (index + 1) % LAYOUT.length)
  const heading = Math.atan2(y - beforeY, x - beforeX)
  const change = Math.atan2(afterY - y, afterX - x) - heading
  const turn = Math.atan2(Math.sin(change), Math.cos(change))
  const leftRadius = radius * Math.sign(turn)
  const setBack = radius * Math.tan(Math.abs(turn) / 2)
  const centreX = x - setBack * Math.cos(heading) - leftRadius * Math.sin(heading)
  const centreY = y - setBack * Math.sin(heading) + leftRadius * Math.cos(heading)

  const steps = 24
  return range(steps + 1).map((step) => {
    const angle = heading + (turn * step) / steps
    return {
      x: centreX + leftRadius * Math.sin(angle),
      y: centreY - leftRadius * Math.cos(angle),
      corner: index + 1,
    }
  })
}

/** As fast as each corner allows, with the braking before it and the acceleration after it. */
function computeSpeeds(): number[] {
  const result = outline.map(({ corner }) => (corner ? cornerSpeed(corner) : TOP_SPEED))
  const limit = (index: number, neighbour: number, rate: (speed: number) => number) => {
    const speed = itemAt(result, neighbour % result.length)
    const reachable = Math.sqrt(speed ** 2 + 2 * rate(speed) * SAMPLE_METRES)
    result[index % result.length] = Math.min(itemAt(result, index % result.length), reachable)
  }
  // Twice round, so that the last corner reaches across the finish line.
  const twoLaps = range(2 * result.length)
  for (const index of twoLaps) limit(index + 1, index, accelerationAt)
  for (const index of twoLaps.reverse()) limit(index, index + 1, () => BRAKING)
  return result
}

function cornerSpeed(number: number): number {
  const [, , radius] = itemAt(LAYOUT, number - 1)
  // Downforce gives the fast corners more grip.
  return Math.min(TOP_SPEED, Math.sqrt((17 + radius / 12) * radius))
}

function findCorner(number: number): Corner {
  const isInCorner = (point: OutlinePoint) => point.corner === number
  const apex = Math.round((outline.findIndex(isInCorner) + outline.findLastIndex(isInCorner)) / 2)
  const { x, y } = itemAt(outline, apex)
  const apexSpeedKph = Math.round(itemAt(speeds, apex) * KPH_PER_METRE_PER_SECOND)
  return { number, metres: apex * SAMPLE_METRES, x, y, apexSpeedKph }
}

export const METRES_PER_MILE = 1609.344

/** The average speed of a lap, as the American series give it. */
export function mphOverLap(lapMs: number): number {
  return CIRCUIT.lengthMetres / METRES_PER_MILE / (lapMs / 3_600_000)
}
