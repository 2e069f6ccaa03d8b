import type { BrowserWindow } from 'electron'
import type { Remover } from '../../shared/remover.ts'
import { onPageGone } from './pageLife.ts'

/** What a service keeps for each window's page. An entry goes with its page, so also on a reload. */
export class PageRegistry<Entry> {
  readonly #kept = new Map<BrowserWindow, { entry: Entry; stopWatching: Remover }>()
  readonly #onGone: ((entry: Entry) => void) | undefined

  /** `onGone` hears of an entry after it has gone with its page. */
  constructor(onGone?: (entry: Entry) => void) {
    this.#onGone = onGone
  }

  get size(): number {
    return this.#kept.size
  }

  get(target: BrowserWindow): Entry | undefined {
    return this.#kept.get(target)?.entry
  }

  set(target: BrowserWindow, entry: Entry): void {
    this.#kept.get(target)?.stopWatching()
    const stopWatching = onPageGone(target.webContents, () => {
      this.#kept.delete(target)
      this.#onGone?.(entry)
    })
    this.#kept.set(target, { entry, stopWatching })
  }

  delete(target: BrowserWindow): void {
    this.#kept.get(target)?.stopWatching()
    this.#kept.delete(target)
  }

  clear(): void {
    for (const [target] of this.entries()) this.delete(target)
  }

  /** In the order in which the windows came. */
  entries(): [target: BrowserWindow, entry: Entry][] {
    return [...this.#kept].map(([target, { entry }]) => [target, entry])
  }
}
