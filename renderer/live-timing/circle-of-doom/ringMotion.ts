import { modulo } from '../../../shared/numbers.ts'
import { at } from '../../../shared/telemetry/series.ts'

const EASING_MS = 250
/** A car that is further than this share of the lap from its place has been sought, and jumps. */
const JUMP_PHASE = 0.15

/** The share of the remaining way that an eased value covers in `elapsedMs`. */
export function getEasing(elapsedMs: number): number {
  return 1 - Math.exp(-elapsedMs / EASING_MS)
}

/** Moves a drawn phase towards the true one, so that a new crossing doesn't make the car jerk. */
export function easePhase(drawn: number, target: number, easing: number): number {
  const way = modulo(target - drawn + 0.5, 1) - 0.5
  return modulo(Math.abs(way) > JUMP_PHASE ? target : drawn + way * easing, 1)
}

/** Moves angles apart, as little as possible, until neighbours are `gap` degrees from each other. */
export function spreadAngles(angles: readonly number[], gap: number): number[] {
  const sorted = angles
    .map((angle, index) => ({ angle: modulo(angle, 360), index }))
    .sort((a, b) => a.angle - b.angle)
  // The ring is cut open where it is emptiest, so that a train across the line stays one train.
  const rooms = sorted.map(({ angle }, rank) =>
    modulo(angle - (sorted.at(rank - 1)?.angle ?? 0), 360),
  )
  const cut = rooms.indexOf(Math.max(...rooms))
  const row = [
    ...sorted.slice(cut),
    ...sorted.slice(0, cut).map((one) => ({ ...one, angle: one.angle + 360 })),
  ]

  // Each train of touching neighbours is centred on the mean of its members' own angles.
  const trains: { sum: number; count: number }[] = []
  const firstOf = ({ sum, count }: (typeof trains)[number]) => sum / count - ((count - 1) * gap) / 2
  for (const { angle } of row) {
    let train = { sum: angle, count: 1 }
    for (
      let last = trains.at(-1);
      last && firstOf(last) + last.count * gap > firstOf(train);
      last = trains.at(-1)
    ) {
      train = { sum: last.sum + train.sum, count: last.count + train.count }
      trains.pop()
    }
    trains.push(train)
  }

  const spread = trains.flatMap((train) =>
    Array.from({ length: train.count }, (_, place) => firstOf(train) + place * gap),
  )
  const result = [...angles]
  for (const [rank, { index }] of row.entries()) result[index] = modulo(at(spread, rank), 360)
  return result
}
