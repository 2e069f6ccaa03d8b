import type { F1TVPlaybackResult } from '../../../shared/f1tv/playbackModel.ts'
import type { SyncData, SyncOffset } from '../../../shared/maker/sessionDocument.ts'
import { buildStreamData, getObcDriverInfo } from '../../../shared/players/streamData.ts'
import { getOffset, getOffsetRows } from '../../../shared/players/syncOffsets.ts'
import { MAIN_FEED_TITLE } from '../../../shared/players/syncStreams.ts'
import type { ComputedOffset } from './calculateOffset.ts'

/** A row for each of the content's streams, with the offsets that the service holds for it. */
export function createWorkingRows(
  contentId: string,
  { contentDetails, manifestV2 }: F1TVPlaybackResult,
  syncData: SyncData,
): SyncOffset[] {
  return (contentDetails?.metadata?.additionalStreams ?? []).map((stream) => {
    const streamData = buildStreamData(stream, contentId, contentDetails, manifestV2)
    const { diff = 0, diffV2 = 0, diffToManifestV2 = 0 } = getOffset(syncData, streamData) ?? {}
    return { streamData, driverData: getObcDriverInfo(stream), diff, diffV2, diffToManifestV2 }
  })
}

export function findRow(rows: readonly SyncOffset[], channelId: string): SyncOffset | undefined {
  return rows.find(({ streamData }) => String(streamData.channelId) === channelId)
}

export function findMainFeedRow(rows: readonly SyncOffset[]): SyncOffset | undefined {
  return rows.find(({ streamData }) => streamData.title === MAIN_FEED_TITLE)
}

/** The rows with the channel's moved to the end and updated, or `undefined` when there is nothing to confirm. */
export function confirmOffset(
  rows: readonly SyncOffset[],
  channelId: string,
  computed: ComputedOffset,
): SyncOffset[] | undefined {
  const row = findRow(rows, channelId)
  if (!row || computed.diff === undefined) return undefined
  const { diff, diffV2 = row.diffV2, diffToManifestV2 = row.diffToManifestV2 } = computed
  return [
    ...rows.filter(({ streamData }) => String(streamData.channelId) !== channelId),
    { ...row, diff, diffV2, diffToManifestV2 },
  ]
}

/** The working rows relative to the main feed, and then the stored rows of what is no stream of the content. */
export function getRowsToPush(rows: readonly SyncOffset[], stored: SyncData): SyncOffset[] {
  const { diff: base = 0, diffV2: baseV2 = 0 } = findMainFeedRow(rows) ?? {}
  const rebased = rows.map((row) => ({
    ...row,
    diff: (row.diff ?? 0) - base,
    diffV2: row.diffV2 === undefined ? undefined : row.diffV2 - baseV2,
  }))
  const others = getOffsetRows(stored).filter(
    ({ streamData }) => !findRow(rows, String(streamData.channelId)),
  )
  return [...rebased, ...others]
}
