import { lowerBound, upperBound } from '../../../shared/telemetry/series.ts'

type Storage = Float64Array | Float32Array | Uint16Array | Uint8Array

const INITIAL_CAPACITY = 1024

/** A typed array that grows at its end. */
export class Column {
  length = 0
  readonly #create: new (
    capacity: number,
  ) => Storage
  #data: Storage

  constructor(create: new (capacity: number) => Storage) {
    this.#create = create
    this.#data = new create(INITIAL_CAPACITY)
  }

  append(value: number): void {
    if (this.length === this.#data.length) {
      const grown = new this.#create(2 * this.length)
      grown.set(this.#data)
      this.#data = grown
    }
    this.#data[this.length++] = value
  }

  /** Returns NaN outside the column. */
  at(index: number): number {
    return index < this.length ? (this.#data[index] ?? Number.NaN) : Number.NaN
  }

  last(): number | undefined {
    return this.length > 0 ? this.#data[this.length - 1] : undefined
  }

  set(index: number, value: number): void {
    if (index < this.length) this.#data[index] = value
  }

  /** Shares the column's storage, so it is only valid until the column grows. */
  view(from = 0, to = this.length): Storage {
    return this.#data.subarray(from, Math.min(to, this.length))
  }

  /** In an ascending column, the first index whose value is at least `key`. */
  lowerBound(key: number): number {
    return lowerBound(this.#data, key, this.length)
  }

  /** In an ascending column, the first index whose value is above `key`. */
  upperBound(key: number): number {
    return upperBound(this.#data, key, this.length)
  }
}
