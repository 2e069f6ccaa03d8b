import { FEEDS, type Feed, MAIN_CHANNEL_ID } from './feeds.ts'
import { FRAMES_PER_SECOND } from './loop.ts'

/** Version 2 of a stream is the one that a play answer's manifest of all feeds leads to. */
export type ManifestVersion = 1 | 2

/** The live main feed dates a moment this much later than the timing hub stamps it. */
export const LIVE_TIMING_OFFSET_SECONDS = 2.2

/**
 * How far a feed's picture is ahead of the main feed's at the same second of their streams.
 *
 * Signs alternate, no two offsets are the same, and each is over a second from 0 and from the
 * feed's other version, so that a test notices a wrong sign, a wrong version or a forgotten offset.
 */
export function getOffsetFrames(feed: Feed, version: ManifestVersion): number {
  if (feed.channelId === MAIN_CHANNEL_ID) return 0
  const index = FEEDS.indexOf(feed)
  const sign = index % 2 === 1 ? 1 : -1
  const versionFurtherOut = index % 4 < 2 ? 2 : 1
  return sign * (version === versionFurtherOut ? 60 + 6 * index : 27 + 4 * index)
}

export function getOffsetSeconds(feed: Feed, version: ManifestVersion): number {
  return getOffsetFrames(feed, version) / FRAMES_PER_SECOND
}
