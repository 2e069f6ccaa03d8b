import type { F1TVContentContainer } from '../../shared/f1tv/contentModel.ts'

type Key = number | string | undefined

/** Compares as text, since one service sends keys as numbers and the other as texts. An absent key matches none. */
export function isSameKey(a: Key, b: Key): boolean {
  return a != null && String(a) === String(b)
}

export function getContentId({ metadata }: F1TVContentContainer): Key {
  return metadata?.contentId
}

export function isLiveItem({ metadata }: F1TVContentContainer): boolean {
  return metadata?.contentSubtype === 'LIVE'
}

export function includesItem(
  items: readonly F1TVContentContainer[],
  item: F1TVContentContainer,
): boolean {
  return items.some((other) => isSameKey(getContentId(other), getContentId(item)))
}

/** The first item of each key, and every item that has none. */
export function withoutRepeats<Item>(items: readonly Item[], getKey: (item: Item) => Key): Item[] {
  return items.filter(
    (item, index) =>
      !items.slice(0, index).some((earlier) => isSameKey(getKey(earlier), getKey(item))),
  )
}

/** A list key that survives reordering, for items that may lack an id or occur twice. */
export function withListKeys<Item>(items: readonly Item[], getKey: (item: Item) => Key) {
  const counts = new Map<Key, number>()
  return items.map((item) => {
    const id = getKey(item)
    const count = (counts.get(id) ?? 0) + 1
    counts.set(id, count)
    return { key: `${id}:${count}`, item }
  })
}

/** Milliseconds since 1970. Returns `undefined` for an invalid date, and for the 0 that undated items carry. */
export function readTime(date: Key): number | undefined {
  return (date && new Date(date).getTime()) || undefined
}
