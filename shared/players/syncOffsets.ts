import type { Config } from '../config/config.ts'
import type { SyncData, SyncOffset } from '../maker/sessionDocument.ts'
import { LIVE_TIMING_CHANNEL_ID, type SyncStream } from './records.ts'

/** A session's document, or just its rows, which is what the staff pages work on. */
export type OffsetSource = SyncData | readonly SyncOffset[] | undefined

export type OffsetSettings = Pick<Config, 'f1tvOffsetMode' | 'liveTimingDefaultSyncOffset'>

/** The channel against which all offsets are measured, whichever channel players open by default. */
export const REFERENCE_CHANNEL_ID = 1025

export function getOffsetRows(source: OffsetSource): readonly SyncOffset[] {
  return (isRowList(source) ? source : source?.sync_offsets?.sync_offsets) ?? []
}

/** The row of a stream: the first with its channel id or, for timing, with its title. */
export function getOffset(
  source: OffsetSource,
  { channelId, title }: Partial<SyncStream>,
): SyncOffset | undefined {
  if (channelId === undefined) return undefined
  return getOffsetRows(source).find(
    ({ streamData }) =>
      String(streamData.channelId) === String(channelId) ||
      (channelId === LIVE_TIMING_CHANNEL_ID && streamData.title === title),
  )
}

/** A stream's offset in seconds. Only live timing has one when the document has no row for it. */
export function getOffsetDiff(
  source: OffsetSource,
  stream: SyncStream,
  { f1tvOffsetMode, liveTimingDefaultSyncOffset }: OffsetSettings,
): number | undefined {
  const field = stream.manifestV2 ? (f1tvOffsetMode.v2 ?? 'diffV2') : (f1tvOffsetMode.v1 ?? 'diff')
  const offset = getOffset(source, stream)?.[field]
  if (offset !== undefined || stream.title !== 'LIVE_TIMING') return offset
  const stated = isRowList(source) ? undefined : parseSeconds(source?.live_timing_sync_offset)
  return stated ?? liveTimingDefaultSyncOffset
}

/** The follower's offset minus the leader's, or `undefined` when either is unknown. */
export function getDiff(
  source: OffsetSource,
  leader: SyncStream,
  follower: SyncStream,
  settings: OffsetSettings,
): number | undefined {
  const leaderOffset = getOffsetDiff(source, leader, settings)
  const followerOffset = getOffsetDiff(source, follower, settings)
  console.debug('[sync] manifestDiff', getManifestDiff(source, leader, follower), {
    leaderStreamData: leader,
    followerStreamData: follower,
  })
  if (leaderOffset === undefined || followerOffset === undefined) return undefined
  return followerOffset - leaderOffset
}

/** Reads one of the document's decimal texts. Returns `undefined` when it holds no number. */
export function parseSeconds(text: string | undefined): number | undefined {
  const seconds = Number.parseFloat(text ?? '')
  return Number.isFinite(seconds) ? seconds : undefined
}

/** The correction between two manifest versions. It is only logged, and enters no result. */
function getManifestDiff(source: OffsetSource, leader: SyncStream, follower: SyncStream): number {
  if (leader.manifestV2 === follower.manifestV2) return 0
  const reference = getOffset(source, { channelId: REFERENCE_CHANNEL_ID })
  const versionOneStream = leader.manifestV2 ? follower : leader
  const { diffV2 = 0, diffToManifestV2 = 0 } = getOffset(source, versionOneStream) ?? {}

  console.debug(`[sync] ${leader.manifestV2 ? 'Leader V2, Follower V1' : 'Leader V1, Follower V2'}`)
  return leader.manifestV2
    ? -diffV2 - (reference?.diffV2 ?? 0) - diffToManifestV2
    : diffToManifestV2 - (reference?.diffToManifestV2 ?? 0) - diffV2
}

function isRowList(source: OffsetSource): source is readonly SyncOffset[] {
  return Array.isArray(source)
}
