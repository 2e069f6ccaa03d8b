/** The time as plain text, from which players set their clock. */
export const TIME_PATH = '/api/v1/time'
export const TIME_DOCUMENT_PATH = '/api/v1/time.json'

export interface TimeDocument {
  readonly now: string
}

/** In epoch milliseconds; NaN for a time that can't be read. */
export function readServerTime({ now }: TimeDocument): number {
  return Date.parse(now)
}
