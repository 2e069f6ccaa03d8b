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
