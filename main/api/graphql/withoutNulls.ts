import { isRecord } from '../../../shared/records.ts'

/** Clients send null for an argument that they mean to leave out, and a window would take it for 0. */
export function withoutNulls<Value>(value: Value): Value {
  if (!isRecord(value)) return value
  const given = Object.entries(value).filter(([, member]) => member !== null)
  return Object.fromEntries(given.map(([name, member]) => [name, withoutNulls(member)])) as Value
}
