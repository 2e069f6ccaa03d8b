/** Whether a value from outside is an object with named fields: not null, not a list. */
export function isRecord(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null && !Array.isArray(value)
}

/** Equality of JSON values: lists element by element, records key by key. */
export function isDeepEqual(a: unknown, b: unknown): boolean {
  return isStructurallyEqual(a, b, (left, right) => Object.is(left, right) || left === right)
}

/** The same, with the caller's idea of when two values that aren't lists or records are equal. */
export function isStructurallyEqual(
  a: unknown,
  b: unknown,
  isSame: (left: unknown, right: unknown) => boolean,
): boolean {
  if (isSame(a, b)) return true
  if (Array.isArray(a) && Array.isArray(b)) {
    return (
      a.length === b.length && a.every((item, index) => isStructurallyEqual(item, b[index], isSame))
    )
  }
  if (!isRecord(a) || !isRecord(b)) return false
  const keys = Object.keys(a)
  return (
    keys.length === Object.keys(b).length &&
    keys.every((key) => Object.hasOwn(b, key) && isStructurallyEqual(a[key], b[key], isSame))
  )
}

/** The value of a JSON text, or nothing when it is none. */
export function parseJson(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return undefined
  }
}

/** Exactly those keys of a record; one that the record lacks is there without a value. */
export function pickKeys<Fields extends object, Key extends keyof Fields>(
  record: Fields,
  keys: readonly Key[],
): Pick<Fields, Key> {
  return Object.fromEntries(keys.map((key) => [key, record[key]])) as Pick<Fields, Key>
}

/** The keys that only one of two records has, or whose values aren't the very same. */
export function changedStateKeys(previous: object = {}, next: object = {}): string[] {
  const before = new Map(Object.entries(previous))
  const after = new Map(Object.entries(next))
  return [...new Set([...before.keys(), ...after.keys()])].filter(
    (key) => before.has(key) !== after.has(key) || !Object.is(before.get(key), after.get(key)),
  )
}
