import { encodePathSegment, isUsableId } from '../../../shared/pathSegment.ts'
import type { SessionDocument } from '../makerMeetings.ts'

export const LIVE_TIMING_ROUTE = '/live-timing'

/** Whether the live timing of a live item runs, is announced, or neither. */
export function getLiveTimingState(
  session: SessionDocument | undefined,
): 'running' | 'announced' | undefined {
  if (session?.live_timing_available) return 'running'
  const isAnnounced =
    session?.live_timing_availability_start && session.live_timing_availability_end
  return isAnnounced ? 'announced' : undefined
}

/** Nothing without a folder in the archive, or for one that would lead out of it. */
export function getReplayTimingRoute(session: SessionDocument | undefined): string | undefined {
  const folders = session?.session_info?.Path?.replace(/\/$/, '').split('/')
  if (!folders?.every(isUsableId)) return undefined
  return `${LIVE_TIMING_ROUTE}/replay/${folders.map(encodePathSegment).join('/')}`
}

/** The timing window that opens together with the feeds. */
export function getTimingRoute(
  session: SessionDocument | undefined,
  isLive: boolean,
): string | undefined {
  return isLive && getLiveTimingState(session) ? LIVE_TIMING_ROUTE : getReplayTimingRoute(session)
}
