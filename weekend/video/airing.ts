import { FEED_LEAD_MS, type Session } from '../session/calendar.ts'
import type { SessionClock } from '../session/clock.ts'
import { SEGMENT_SECONDS } from './loop.ts'
import { LIVE_TIMING_OFFSET_SECONDS } from './offsets.ts'

/** The second of the main feed at which its session starts: a whole number of loops. */
export const SESSION_START_SECONDS = FEED_LEAD_MS / 1000
export const LIVE_WINDOW_SECONDS = 300

const SEGMENT_MS = SEGMENT_SECONDS * 1000

/** A session's streams as they are on offer at one moment. */
export interface Airing {
  /** What addresses call it: "recorded", or "live-" and `startTs`. */
  readonly name: string
  readonly isLive: boolean
  /** Wall-clock time of the stream's second 0. */
  readonly startTs: number
  readonly firstSegment: number
  /** The first one that isn't there. */
  readonly endSegment: number
}

/**
 * The airing that an address names, if the session has it.
 *
 * "live" is the one that agrees with the session's clock now. Its manifests lead on to its full
 * name, so a player keeps an unbroken timeline when the session is moved or changes its speed.
 */
export function findAiring(
  name: string,
  session: Session,
  clock: SessionClock,
  nowTs: number,
): Airing | undefined {
  if (session.state === 'recorded' && name === 'recorded') {
    const startTs = session.startTs - FEED_LEAD_MS
    const endSegment = Math.floor((session.endTs - startTs) / SEGMENT_MS)
    return { name, isLive: false, startTs, firstSegment: 0, endSegment }
  }

  const live = /^live(?:-(\d{1,15}))?$/.exec(name)
  if (session.state !== 'running' || !live) return undefined
  const sessionStartTs = nowTs - clock.sessionMsAt(nowTs) + LIVE_TIMING_OFFSET_SECONDS * 1000
  const startTs = Math.round(Number(live[1] ?? sessionStartTs - FEED_LEAD_MS))
  const endSegment = Math.floor((nowTs - startTs) / SEGMENT_MS)
  if (endSegment <= 0) return undefined
  const firstSegment = Math.max(0, endSegment - LIVE_WINDOW_SECONDS / SEGMENT_SECONDS)
  return { name: `live-${startTs}`, isLive: true, startTs, firstSegment, endSegment }
}

/**
 * Live segments stay after they have left the manifest, for players that keep the whole stream
 * seekable. There is some grace at the end: players take the time from a header that counts whole seconds.
 */
export function hasSegment({ isLive, endSegment }: Airing, segment: number): boolean {
  const grace = isLive ? 2 : 0
  return segment >= 0 && segment < endSegment + grace
}

export function getSegmentTs({ startTs }: Airing, segment: number): number {
  return startTs + segment * SEGMENT_MS
}
