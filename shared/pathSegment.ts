/** An id from outside as exactly one segment of a path or a route. */
export function encodePathSegment(id: string | number): string {
  const text = String(id)
  // Addresses resolve these two as steps through folders, however they are escaped.
  if (text === '.' || text === '..') throw new Error(`"${text}" can't be used as an id`)
  return encodeURIComponent(text)
}
