import { correctedNow } from '../../../shared/clockOffset.ts'
import type { OpenPlayerInstance } from '../engine/playerInstance.ts'

export type PlayerHandle = Pick<OpenPlayerInstance, 'player' | 'video'>

export interface SeekRange {
  readonly start: number
  readonly end: number
}

export type LatencySeekResult =
  | { readonly seeked: true }
  | { readonly seeked: false; readonly reason: 'unavailable' }
  | { readonly seeked: false; readonly reason: 'out-of-range'; readonly seekRange: SeekRange }

const UNAVAILABLE = { seeked: false, reason: 'unavailable' } as const

/** A seek out of the buffer aims this far ahead, since time goes on while the player fetches. */
const REBUFFERING_SECONDS = 2
const SEEK_TOLERANCE_SECONDS = 1

/**
 * The seconds by which a live player is behind the edge of its stream or, with `actual`, behind
 * real time. Returns `undefined` for a recording.
 */
export function getOpenPlayerLiveLatency(
  { player, video }: PlayerHandle,
  actual = false,
): number | undefined {
  if (!player.isDynamic()) return undefined
  if (!actual) return player.seekRange().end - video.currentTime

  // This is the stream's own programme date and time where it has one.
  const playheadTs = player.getPlayheadTimeAsDate()?.getTime()
  if (playheadTs === undefined || Number.isNaN(playheadTs)) return undefined
  return (correctedNow() - playheadTs) / 1000
}

export function seekOpenPlayerToLatencyTarget(
  instance: PlayerHandle,
  targetLatency: number,
  actual = false,
  leadSeconds = REBUFFERING_SECONDS,
): LatencySeekResult {
  const { player, video } = instance
  if (!player.isDynamic()) return UNAVAILABLE

  const latency = getOpenPlayerLiveLatency(instance, actual)
  if (latency === undefined) {
    console.warn('[latency] Unable to get live latency')
    return UNAVAILABLE
  }
  if (!Number.isFinite(latency - targetLatency)) {
    console.warn('[latency] Latency diff is Infinity')
    return UNAVAILABLE
  }

  const newTime = video.currentTime + latency - targetLatency
  const containsNewTime = ({ start, end }: SeekRange) => start <= newTime && newTime <= end
  const seekRange = player.seekRange()
  if (!containsNewTime(seekRange)) {
    console.warn('[latency] Latency would result in out-of-seek-range seek')
    return { seeked: false, reason: 'out-of-range', seekRange }
  }

  const isBuffered = player.getBufferedInfo().total.some(containsNewTime)
  video.currentTime = isBuffered || video.paused ? newTime : newTime + leadSeconds
  // The element goes no further than the live edge that it was last told, which is an old one after a sleep.
  const hasArrived = video.currentTime >= newTime - SEEK_TOLERANCE_SECONDS
  return hasArrived ? { seeked: true } : { seeked: false, reason: 'out-of-range', seekRange }
}
