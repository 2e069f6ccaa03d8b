/** For filtering lists: 0, false and the empty text count as present. */
export function notNull<Value>(value: Value): value is NonNullable<Value> {
  return value !== null && value !== undefined
}
