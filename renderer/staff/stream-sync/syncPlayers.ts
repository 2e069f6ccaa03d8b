/*
 * Reads and moves the three compared players. Their times are read as latencies if all of them are
 * live, else as positions, and go from here into the offset calculation. In the other direction,
 * stored offsets are turned back into a place for one player relative to another.
 */
import type { SyncOffset } from '../../../shared/maker/sessionDocument.ts'
import type { StreamData } from '../../../shared/players/records.ts'
import { getDiff, type OffsetSettings } from '../../../shared/players/syncOffsets.ts'
import {
  getOpenPlayerLiveLatency,
  type PlayerHandle,
  seekOpenPlayerToLatencyTarget,
} from '../../players/latency/liveLatency.ts'
import { type PlayerTimestamps, SyncPlayerType } from './calculateOffset.ts'

/** A player is absent while it has no source. */
export type SyncPlayers = Readonly<Partial<Record<SyncPlayerType, PlayerHandle | null>>>

/**
 * Follows the order of the enum, which is also the order of the cells on the page.
 */
export const SYNC_PLAYER_TYPES = Object.values(SyncPlayerType)

interface PlayingStream {
  readonly instance: PlayerHandle | null | undefined
  readonly streamData: StreamData | undefined
}

export function allPlayersLive(players: SyncPlayers): boolean {
  // A missing player counts as not live, so the measure is latency only when all three are there.
  return SYNC_PLAYER_TYPES.every((type) => players[type]?.player.isDynamic())
}

export function getPlayerTimestamps(players: SyncPlayers, isLive: boolean): PlayerTimestamps {
  const read = (instance: PlayerHandle | null | undefined) => {
    if (!instance) return undefined
    return isLive ? getOpenPlayerLiveLatency(instance, true) : instance.video.currentTime
  }
  // A missing player keeps its key with the value undefined, which the calculation tells apart
  // from a time of 0.
  return Object.fromEntries(SYNC_PLAYER_TYPES.map((type) => [type, read(players[type])]))
}

/** Puts a player where a sync with these offsets would put it. */
export function alignPlayer(
  follower: PlayingStream,
  leader: PlayingStream,
  rows: readonly SyncOffset[],
  settings: OffsetSettings,
): void {
  if (!follower.instance || !leader.instance) return
  // Without stream data on both sides, or without a known offset, the players are put at the same
  // time.
  const diff =
    (leader.streamData &&
      follower.streamData &&
      getDiff(rows, leader.streamData, follower.streamData, settings)) ??
    0

  setPaused(follower.instance, leader.instance.video.paused)
  if (leader.instance.player.isDynamic()) {
    const latency = getOpenPlayerLiveLatency(leader.instance, true)
    // A positive offset means a greater latency but an earlier position. With an offset of 1.2, a
    // leader at 30 s latency puts the follower at 31.2; a leader at position 100 puts it at 98.8.
    // If the latency can't be read, only the pause state is carried over.
    if (latency) seekOpenPlayerToLatencyTarget(follower.instance, latency + diff, true)
  } else {
    follower.instance.video.currentTime = leader.instance.video.currentTime - diff
  }
}

export function setPaused({ video }: PlayerHandle, isPaused: boolean): void {
  // Starting is asynchronous and rejects when the browser refuses it or a pause interrupts it;
  // that is logged and isn't an error for the caller.
  if (isPaused) video.pause()
  else video.play().catch((error) => console.warn("[staff] Couldn't play", error))
}
