import type { Entry } from '../standings.ts'

type BestFlags = {
  readonly OverallFastest: boolean
  readonly PersonalFastest: boolean
}

export const NO_BEST: BestFlags = { OverallFastest: false, PersonalFastest: false }

/** Every car's best of one measurement: a lap, a sector, a mini-sector or a speed. */
export class Records {
  /** The best first; on equal values, whoever did it first. */
  readonly ranking: { readonly entry: Entry; readonly value: number }[] = []
  readonly #sign: number

  constructor(best: 'lowest' | 'highest') {
    this.#sign = best === 'lowest' ? 1 : -1
  }

  get holder(): Entry | undefined {
    return this.ranking[0]?.entry
  }

  add(entry: Entry, value: number): BestFlags {
    const beats = (other: { value: number }) => (value - other.value) * this.#sign < 0
    const own = this.ranking.find((record) => record.entry === entry)
    if (own && !beats(own)) return NO_BEST

    const beaten = this.ranking.findIndex(beats)
    if (own) this.ranking.splice(this.ranking.indexOf(own), 1)
    this.ranking.splice(beaten < 0 ? this.ranking.length : beaten, 0, { entry, value })
    return { OverallFastest: this.holder === entry, PersonalFastest: true }
  }

  /** Puts `value` in the place of a car's best that no longer counts; without one, it has no best. */
  correct(entry: Entry, value: number | undefined): void {
    const index = this.ranking.findIndex((record) => record.entry === entry)
    if (index >= 0) this.ranking.splice(index, 1)
    if (value !== undefined) this.add(entry, value)
  }

  clear(): void {
    this.ranking.length = 0
  }
}
