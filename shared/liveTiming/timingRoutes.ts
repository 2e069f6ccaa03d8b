import { encodePathSegment, isUsableId } from '../pathSegment.ts'

export const LIVE_TIMING_ROUTE = '/live-timing'

/** Returns `undefined` without a folder in the archive, and for one that would lead out of it. */
export function getReplayTimingRoute(
  session: { readonly session_info?: { readonly Path?: string } } | undefined,
): string | undefined {
  const folders = session?.session_info?.Path?.replace(/\/$/, '').split('/')
  if (!folders?.every(isUsableId)) return undefined
  return `${LIVE_TIMING_ROUTE}/replay/${folders.map(encodePathSegment).join('/')}`
}
