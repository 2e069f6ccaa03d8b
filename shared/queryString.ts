/** Form-encodes the entries that have a value; null counts as one. */
export function toQueryString(record: Readonly<Record<string, unknown>>): string {
  const entries = Object.entries(record).filter(([, value]) => value !== undefined)
  return String(new URLSearchParams(entries.map(([key, value]) => [key, String(value)])))
}
