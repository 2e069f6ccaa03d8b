/*
 * Turns a seed into a repeatable series of numbers. The methods all draw through `between`, which
 * moves one shared state on, so an added or reordered call changes what later calls return.
 */
import { itemAt } from './lists.ts'

/** The same numbers in the same order for the same seed. */
export class Random {
  #state: number

  constructor(seed: number) {
    this.#state = seed | 0
  }

  between(low: number, high: number): number {
    this.#state = (this.#state + 0x9e3779b9) | 0
    let bits = Math.imul(this.#state ^ (this.#state >>> 16), 0x21f0aaad)
    bits = Math.imul(bits ^ (bits >>> 15), 0x735a2d97)
    return low + (((bits ^ (bits >>> 15)) >>> 0) / 2 ** 32) * (high - low)
  }

  /** Both ends included. */
  wholeNumber(low: number, high: number): number {
    return Math.floor(this.between(low, high + 1))
  }

  chance(probability: number): boolean {
    return this.between(0, 1) < probability
  }

  pick<Item>(items: readonly Item[]): Item {
    // An empty list draws index 0, and `itemAt` then throws.
    return itemAt(items, this.wholeNumber(0, items.length - 1))
  }

  shuffle<Item>(items: readonly Item[]): Item[] {
    return items
      .map((item) => ({ item, rank: this.between(0, 1) }))
      .sort((a, b) => a.rank - b.rank)
      .map(({ item }) => item)
  }
}
