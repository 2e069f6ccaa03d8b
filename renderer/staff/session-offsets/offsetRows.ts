import type { PlayerStateEntry } from '../../../shared/ipc/player.ts'
import type { SyncOffset } from '../../../shared/maker/sessionDocument.ts'
import { MAIN_FEED_TITLE } from '../../../shared/players/syncStreams.ts'

const FEED_ORDER = [MAIN_FEED_TITLE, 'F1 LIVE', 'TRACKER', 'DATA']
const TYPE_ORDER = ['additional', 'obc', 'unknown']

export interface MeasuredPlayer extends PlayerStateEntry {
  /** The offset that the player has right now against the main feed's player, in seconds. */
  readonly diff: number
}

/** Returns an empty list while no player shows the main feed. */
export function measurePlayers(players: readonly PlayerStateEntry[]): MeasuredPlayer[] {
  const reference = players.find(({ streamData }) => streamData.title === MAIN_FEED_TITLE)
  if (!reference) return []
  return players.map((player) => ({ ...player, diff: measureDiff(player, reference) }))
}

/** Shifts every `diff` so that the main feed's becomes 0. */
export function rebaseDiffs(rows: readonly SyncOffset[]): SyncOffset[] {
  const base = rows.find(({ streamData }) => streamData.title === MAIN_FEED_TITLE)?.diff ?? 0
  return rows.map((row) => (row.diff === undefined ? row : { ...row, diff: row.diff - base }))
}

/** Orders the main feeds first, and then the on-board cameras by their drivers' codes. */
export function compareRows(a: SyncOffset, b: SyncOffset): number {
  const typeOf = ({ streamData }: SyncOffset): string => streamData.type ?? 'unknown'
  const feedRankOf = ({ streamData }: SyncOffset) => FEED_ORDER.indexOf(streamData.title ?? '')
  if (typeOf(a) !== typeOf(b)) return TYPE_ORDER.indexOf(typeOf(a)) - TYPE_ORDER.indexOf(typeOf(b))
  if (typeOf(a) === 'additional') return feedRankOf(a) - feedRankOf(b)
  return (a.driverData?.tla ?? '').localeCompare(b.driverData?.tla ?? '')
}

function measureDiff(player: PlayerStateEntry, reference: PlayerStateEntry): number {
  const latencyDiff = (player.liveLatency ?? Number.NaN) - (reference.liveLatency ?? Number.NaN)
  if (Number.isFinite(latencyDiff)) return latencyDiff
  const time = player.playbackData?.currentTime
  const referenceTime = reference.playbackData?.currentTime
  return time !== undefined && referenceTime ? referenceTime - time : 0
}
