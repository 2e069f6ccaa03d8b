import { getReplayTimingRoute, LIVE_TIMING_ROUTE } from '../../../shared/liveTiming/timingRoutes.ts'
import type { SyncData } from '../../../shared/maker/sessionDocument.ts'

/** Whether the live timing of a live item runs, is announced, or neither. */
export function getLiveTimingState(
  session: SyncData | undefined,
): 'running' | 'announced' | undefined {
  if (session?.live_timing_available) return 'running'
  const isAnnounced =
    session?.live_timing_availability_start && session.live_timing_availability_end
  return isAnnounced ? 'announced' : undefined
}

/** The timing window that opens together with the feeds. */
export function getTimingRoute(session: SyncData | undefined, isLive: boolean): string | undefined {
  return isLive && getLiveTimingState(session) ? LIVE_TIMING_ROUTE : getReplayTimingRoute(session)
}
