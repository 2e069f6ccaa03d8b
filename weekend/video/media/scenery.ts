import { CANVAS } from './clockLayout.ts'
import {
  type Mark,
  mixColours,
  type Point,
  polygon,
  rectangle,
  roundedRectangle,
} from './drawing.ts'

const HORIZON_Y = 420
const CENTRE_X = CANVAS.width / 2
const NIGHT = '0b1026'
const CARBON = '14161c'
const TYRE = '08090b'
/** The road's half width at the picture's lower edge, which is at distance 1. */
const ROAD_EDGE = 760
const KERB_WIDTH = 110
const STRIPE_LENGTH = 0.6
const KERB_STRIPE_COUNT = 9
const DASH_EDGE = 640
const DASH_WIDTH = 18
const DASH_COUNT = 4
/** Whole, so that the road is back where it was at the end of each segment. */
const DASHES_PER_SECOND = 2

/** A straight at dusk, under a sky that takes on `tint`. */
export function drawLandscape(tint: string): Mark[] {
  const glow = mixColours(tint, 'ff9a62', 0.35)
  const sky = Array.from({ length: HORIZON_Y / 4 }, (_, band) =>
    rectangle(
      { x: 0, y: band * 4, width: CANVAS.width, height: 6 },
      mixColours(NIGHT, glow, ((band * 4) / HORIZON_Y) ** 2.4),
    ),
  )
  return [
    ...sky,
    drawHills(62, 0.7, mixColours(NIGHT, glow, 0.42)),
    drawHills(34, 3.1, mixColours(NIGHT, glow, 0.2)),
    rectangle({ x: 0, y: HORIZON_Y, width: CANVAS.width, height: CANVAS.height }, '10231f'),
    drawOnRoad(-ROAD_EDGE - KERB_WIDTH, ROAD_EDGE + KERB_WIDTH, 1, 200, 'c8313a'),
    drawOnRoad(-ROAD_EDGE, ROAD_EDGE, 1, 200, '2a2e39'),
    ...drawStripes(ROAD_EDGE, KERB_WIDTH, KERB_STRIPE_COUNT, 0, 'e8e6e3'),
  ]
}

/** Dashes that come towards the camera. They are thin and faint: what moves costs time and bytes. */
export function drawRoadMarkings(seconds: number): Mark[] {
  const travelled = (seconds * DASHES_PER_SECOND) % 1
  return drawStripes(DASH_EDGE, DASH_WIDTH, DASH_COUNT, travelled, '5c6272')
}

/** The front of a car as its driver sees it. */
export function drawOwnCar(colour: string): Mark[] {
  return [
    symmetric(CARBON, [170, 566], [190, 588]),
    symmetric(CARBON, [200, 618], [200, 628]),
    symmetric(CARBON, [200, 668], [200, 680]),
    ...pair(188, 572, 108, 170, 30, TYRE),
    ...pair(200, 582, 84, 12, 6, '23262e'),
    symmetric(mixColours(colour, NIGHT, 0.4), [26, 548], [44, 560], [90, 660], [168, 720]),
    symmetric(colour, [22, 548], [32, 560], [62, 660], [112, 720]),
    symmetric('f4f4f6', [3, 548], [10, 720]),
  ]
}

/** A car as the one behind sees it. */
export function drawCarAhead(colour: string): Mark[] {
  return [
    symmetric('191b22', [128, 590], [150, 618]),
    symmetric(mixColours(colour, NIGHT, 0.4), [8, 478], [24, 526], [72, 548], [66, 584]),
    symmetric(CARBON, [52, 574], [72, 604]),
    symmetric(CARBON, [90, 562], [90, 568]),
    ...pair(76, 536, 52, 74, 13, TYRE),
    ...pair(60, 490, 7, 62, 3, CARBON),
    symmetric(colour, [62, 492], [62, 508]),
    symmetric(mixColours(colour, NIGHT, 0.25), [62, 511], [56, 521]),
    symmetric('ff3b30', [6, 572], [6, 586]),
  ]
}

function drawHills(height: number, phase: number, colour: string): Mark {
  const ridge = Array.from({ length: 81 }, (_, step): Point => {
    const wave = Math.sin(step / 6 + phase) * 0.3 + Math.sin(step / 2.3 + phase * 2) * 0.1
    return [(step / 80) * CANVAS.width, HORIZON_Y - height * (0.6 + wave)]
  })
  return polygon([...ridge, [CANVAS.width, HORIZON_Y + 2], [0, HORIZON_Y + 2]], colour)
}

/** On both sides of the road, from `edge` outwards; `travelled` is a share of a stripe and its gap. */
function drawStripes(
  edge: number,
  width: number,
  count: number,
  travelled: number,
  colour: string,
): Mark[] {
  return Array.from({ length: count }, (_, stripe) => {
    const near = 1 + (stripe - travelled) * 2 * STRIPE_LENGTH
    const far = near + STRIPE_LENGTH
    if (far <= 1) return []
    return [-edge - width, edge].map((left) =>
      drawOnRoad(left, left + width, Math.max(near, 1), far, colour),
    )
  }).flat()
}

function drawOnRoad(left: number, right: number, near: number, far: number, colour: string): Mark {
  const project = (side: number, distance: number): Point => [
    CENTRE_X + side / distance,
    HORIZON_Y + (CANVAS.height - HORIZON_Y) / distance,
  ]
  const corners = [project(left, near), project(right, near), project(right, far)]
  return polygon([...corners, project(left, far)], colour)
}

/** A shape around the picture's middle, given by its half width at each height. */
function symmetric(colour: string, ...outline: Point[]): Mark {
  const right = outline.map(([half, y]): Point => [CENTRE_X + half, y])
  const left = outline.map(([half, y]): Point => [CENTRE_X - half, y])
  return polygon([...right, ...left.toReversed()], colour)
}

function pair(
  inner: number,
  y: number,
  width: number,
  height: number,
  radius: number,
  colour: string,
): Mark[] {
  return [CENTRE_X + inner, CENTRE_X - inner - width].map((x) =>
    roundedRectangle({ x, y, width, height }, radius, colour),
  )
}
