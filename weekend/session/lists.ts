/** The item at an index that is known to exist; a negative index counts from the end. */
export function itemAt<Item>(list: ArrayLike<Item>, index: number): Item {
  const item = list[index < 0 ? list.length + index : index]
  if (item === undefined) throw new RangeError(`No item ${index} in a list of ${list.length}.`)
  return item
}

/** 0, 1, ... up to but without `length`. */
export function range(length: number): number[] {
  return Array.from({ length }, (_, index) => index)
}

/** How many items of a list in time order lie at or before `atMs`. */
export function countUpTo(items: readonly { readonly atMs: number }[], atMs: number): number {
  let low = 0
  let high = items.length
  while (low < high) {
    const middle = (low + high) >> 1
    if (itemAt(items, middle).atMs <= atMs) low = middle + 1
    else high = middle
  }
  return low
}
