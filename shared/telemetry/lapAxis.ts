/** What a lap's distance is measured by: the circuit's line, the car's own path, or its speed. */
export type LapAxis = (typeof LAP_AXES)[number]

/** The best axis comes first. */
export const LAP_AXES = ['track', 'position', 'speed'] as const

export type ByLapAxis<Value> = Readonly<Partial<Record<LapAxis, Value>>>

export function lapAxisAtOrBelow(axis: LapAxis, ceiling: LapAxis): boolean {
  return LAP_AXES.indexOf(axis) >= LAP_AXES.indexOf(ceiling)
}

export function lowerLapAxis(a: LapAxis, b: LapAxis): LapAxis {
  return lapAxisAtOrBelow(a, b) ? a : b
}
