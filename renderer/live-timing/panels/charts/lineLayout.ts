import type { DriverList } from '../../../../shared/liveTiming/state.ts'
import { clamp } from '../../../../shared/numbers.ts'

/** `lap` counts the laps done, and can have a fraction. */
export interface LinePoint {
  readonly lap: number
  readonly value: number
}

/**
 * Moves places apart until they are `spacing` from each other and between 0 and `extent`, each as
 * little as possible. `wanted` must be in ascending order.
 */
export function spreadApart(wanted: readonly number[], spacing: number, extent: number): number[] {
  // Places that touch form a block, which is centred on what its members want.
  const blocks: { start: number; count: number }[] = []
  for (const place of wanted) {
    let block = { start: place, count: 1 }
    for (
      let above = blocks.at(-1);
      above && above.start + above.count * spacing > block.start;
      above = blocks.at(-1)
    ) {
      const count = above.count + block.count
      const start =
        (above.start * above.count + (block.start - above.count * spacing) * block.count) / count
      block = { start, count }
      blocks.pop()
    }
    blocks.push(block)
  }
  return blocks
    .flatMap(({ start, count }) =>
      Array.from({ length: count }, (_, index) => start + index * spacing),
    )
    .map((place, index) =>
      clamp(place, index * spacing, extent - (wanted.length - 1 - index) * spacing),
    )
}

/** The point nearest to `lap`, if the line comes within half a lap of it. */
export function findPointAt(points: readonly LinePoint[], lap: number): LinePoint | undefined {
  let nearest: LinePoint | undefined
  for (const point of points) {
    if (Math.abs(point.lap - lap) <= (nearest ? Math.abs(nearest.lap - lap) : 0.5)) nearest = point
  }
  return nearest
}

/** Team mates share a colour, so the one with the higher number gets a dashed line. */
export function isSecondCar(driverList: DriverList | undefined, driverNumber: string): boolean {
  const team = driverList?.[driverNumber]?.TeamName
  return Object.entries(driverList ?? {}).some(
    ([number, driver]) => team && driver.TeamName === team && Number(number) < Number(driverNumber),
  )
}
