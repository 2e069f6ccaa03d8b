import { isRecord } from '../../../shared/records.ts'

const TYPE = 'user-selections'

/** Where a window caches the user's list for all its pages. */
export function getMyListKey(format: string) {
  return { type: TYPE, format }
}

export function isMyListKey(key: unknown): boolean {
  return isRecord(key) && key.type === TYPE
}
