/** An id from outside as exactly one segment of a path or a route. */
export function encodePathSegment(id: string | number): string {
  const text = String(id)
  if (isFolderStep(text)) throw new Error(`"${text}" can't be used as an id`)
  return encodeURIComponent(text)
}

/** Whether an id from outside is there at all, and `encodePathSegment` takes it. */
export function isUsableId(id: string | number | null | undefined): id is string | number {
  const text = String(id ?? '')
  return text !== '' && !isFolderStep(text)
}

/** Addresses resolve these two as steps through folders, however they are escaped. */
function isFolderStep(text: string): boolean {
  return text === '.' || text === '..'
}
