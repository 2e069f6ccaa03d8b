/**
 * A list of the timing feed. Changes address entries by index, so a list can have gaps, and one
 * whose first change was of that kind is an object keyed by index.
 */
export type FeedList<Entry> = Readonly<Record<number, Entry | undefined>>

/** Keyed by racing number. */
export type ByDriver<Entry> = Readonly<Record<string, Entry>>

/** The entries of a list in order, without its gaps. */
export function listEntries<Entry>(list: FeedList<Entry> | undefined): Entry[] {
  return Object.values(list ?? {}).filter((entry): entry is Entry => entry != null)
}

export function listLength(list: FeedList<unknown> | undefined): number {
  return Array.isArray(list) ? list.length : listEntries(list).length
}
