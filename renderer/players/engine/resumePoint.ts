import type { OpenPlayerInstance } from './playerInstance.ts'

/** Seconds into a recording, or the date of a live picture, whose timeline each load begins anew. */
export type ResumePoint = number | Date

/** Where a new engine would go on from this one. Returns `undefined` if it never showed anything. */
export function getResumePoint({ player, video }: OpenPlayerInstance): ResumePoint | undefined {
  if (video.played.length === 0) return undefined
  return player.isDynamic() ? (player.getPlayheadTimeAsDate() ?? undefined) : video.currentTime
}
