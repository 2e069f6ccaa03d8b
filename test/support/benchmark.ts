/** A cost beside that of a baseline from the same run: only their ratio means the same on another machine. */
export interface Comparison {
  readonly subject: string
  readonly measured: number
  readonly against: string
  readonly baseline: number
  readonly unit: string
  readonly aimBelow: number
  /** Set for counts, where both may well be 0. */
  readonly mayEqualAim?: boolean
}

/** What a file of test/bench/ exports as `measure`. */
export type Benchmark = () => Promise<readonly Comparison[]>

/** The medians of two measurements taken in turns, so that a busy moment hits both alike. */
export async function measureInTurns(
  rounds: number,
  measureSubject: () => Promise<number>,
  measureBaseline: () => Promise<number>,
): Promise<Pick<Comparison, 'measured' | 'baseline'>> {
  const subject: number[] = []
  const baseline: number[] = []
  // One more round than asked for: the first fills the caches and isn't counted.
  for (let round = 0; round <= rounds; round++) {
    subject.push(await measureSubject())
    baseline.push(await measureBaseline())
  }
  return { measured: median(subject.slice(1)), baseline: median(baseline.slice(1)) }
}

export function median(values: readonly number[]): number {
  return values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)] ?? Number.NaN
}
