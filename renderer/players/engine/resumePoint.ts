import type { PlayerData } from '../../../shared/players/playerData.ts'
import { getBoostedVolumePercent } from './boostedVolume.ts'
import type { OpenPlayerInstance } from './playerInstance.ts'

/** Seconds into a recording, or the date of a live picture, whose timeline each load begins anew. */
export type ResumePoint = number | Date

/** Where a new engine would go on from this one. Returns `undefined` if it never showed anything. */
export function getResumePoint({ player, video }: OpenPlayerInstance): ResumePoint | undefined {
  if (!player.isDynamic()) return video.played.length > 0 ? video.currentTime : undefined
  // Here `played` isn't empty even before the first picture: a live stream starts with a seek, which adds a range.
  return player.getStats().playTime ? (player.getPlayheadTimeAsDate() ?? undefined) : undefined
}

/** Props for the next engine of a page that keeps no player data, so that it goes on like the last one. */
export interface Continuation {
  readonly resumeAt?: ResumePoint
  readonly playerData?: PlayerData
}

/** An engine that never showed anything passes on the point that it was given in `previous`. */
export function getContinuation(
  instance: OpenPlayerInstance | null,
  previous: Continuation,
): Continuation {
  if (!instance) return previous
  const { video } = instance
  return {
    resumeAt: getResumePoint(instance) ?? previous.resumeAt,
    playerData: { volume: getBoostedVolumePercent(video), muted: video.muted },
  }
}
