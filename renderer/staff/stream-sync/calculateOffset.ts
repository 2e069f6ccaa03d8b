import type { SyncOffset } from '../../../shared/maker/sessionDocument.ts'
import { REFERENCE_CHANNEL_ID } from '../../../shared/players/syncOffsets.ts'
import { FRAMES_PER_SECOND } from '../../../shared/players/syncTime.ts'

/** The reference channel's player, and the two manifest versions of the channel being measured. */
export enum SyncPlayerType {
  INT = 'int',
  V1 = 'v1',
  V2 = 'v2',
}

export const SYNC_PLAYER_LABELS: Readonly<Record<SyncPlayerType, string>> = {
  [SyncPlayerType.INT]: 'INT/V2',
  [SyncPlayerType.V1]: 'A/V1',
  [SyncPlayerType.V2]: 'B/V2',
}

/** In seconds: the players' latencies when they are live, else their positions. */
export type PlayerTimestamps = Readonly<Partial<Record<SyncPlayerType, number>>>

export type ComputedOffset = Pick<SyncOffset, 'diff' | 'diffV2' | 'diffToManifestV2'>

/**
 * The offsets of a channel, given that all three players show the same picture.
 *
 * A stream with a positive offset shows a moment at a greater latency than the reference does, but
 * at an earlier position. `diffToManifestV2` is version 2 minus version 1 in either measure.
 */
export function calculateOffset(
  referenceIsV2: boolean,
  { int, v1, v2 }: PlayerTimestamps,
  internationalEntry: SyncOffset | undefined,
  channelId: string,
  isLive: boolean,
): ComputedOffset {
  const offsetOf = (time: number, referenceTime: number) =>
    isLive ? calculateDiff(referenceTime, time) : calculateDiff(time, referenceTime)
  if (!referenceIsV2) return { diff: int && v1 ? offsetOf(v1, int) : 0 }

  const diffToManifestV2 = v1 !== undefined && v2 !== undefined ? calculateDiff(v1, v2) : undefined
  const diffV2 = int !== undefined && v2 !== undefined ? offsetOf(v2, int) : undefined
  if (channelId === String(REFERENCE_CHANNEL_ID)) return { diff: 0, diffV2, diffToManifestV2 }
  if (diffToManifestV2 === undefined || diffV2 === undefined) return { diffV2, diffToManifestV2 }

  // Version 1 is measured against the reference's version 1, which no player shows.
  const gap = diffToManifestV2 - (internationalEntry?.diffToManifestV2 ?? 0)
  return { diff: truncateDiff(isLive ? diffV2 - gap : diffV2 + gap), diffV2, diffToManifestV2 }
}

/** Rounds to whole frames, halves upward. */
export function truncateDiff(seconds: number, fps = FRAMES_PER_SECOND): number {
  // Adding 0 turns a minus zero into zero.
  return Math.round(seconds * fps) / fps + 0
}

function calculateDiff(from: number, to: number, fps = FRAMES_PER_SECOND): number {
  return truncateDiff(to - from, fps)
}
