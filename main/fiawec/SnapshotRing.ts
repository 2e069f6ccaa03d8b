import { isRecord } from '../../shared/records.ts'

const FIAWEC_SNAPSHOT_WINDOW_MS = 300_000

interface Snapshot<State> {
  /** Wall-clock time of the last change that the state holds. */
  readonly ts: number
  readonly state: State
}

/** The states of the last five minutes, from which delayed timing is served. */
export class SnapshotRing<State> {
  /** Oldest first. */
  readonly #snapshots: Snapshot<State>[] = []

  add(ts: number, state: State): void {
    const snapshots = this.#snapshots
    snapshots.push({ ts, state: shareUnchanged(snapshots.at(-1)?.state, state) as State })
    const firstKept = snapshots.findIndex((one) => one.ts >= ts - FIAWEC_SNAPSHOT_WINDOW_MS)
    snapshots.splice(0, firstKept)
  }

  /** The newest state that isn't newer than `ts`. Equal neighbours are one and the same object. */
  stateAt(ts: number): State | undefined {
    return this.#snapshots.findLast((snapshot) => snapshot.ts <= ts)?.state
  }
}

/** A value equal to `next` that is made of the objects of `previous` wherever the two agree. */
function shareUnchanged(previous: unknown, next: unknown): unknown {
  if (Array.isArray(previous) && Array.isArray(next)) {
    const items = next.map((item, index) => shareUnchanged(previous[index], item))
    const isSame = items.length === previous.length && items.every((one, i) => one === previous[i])
    return isSame ? previous : items
  }
  if (!isRecord(previous) || !isRecord(next)) return next

  const keys = Object.keys(next)
  const shared = { ...next }
  for (const key of keys) shared[key] = shareUnchanged(previous[key], next[key])
  const isSame =
    keys.length === Object.keys(previous).length &&
    keys.every((key) => shared[key] === previous[key])
  return isSame ? previous : shared
}
