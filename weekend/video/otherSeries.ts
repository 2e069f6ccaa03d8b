import { FEEDS, MAIN_CHANNEL_ID } from './feeds.ts'
import type { Stream, StreamOrder } from './video.ts'

// The other series show the same pictures as the streaming service does, always as HLS.

export type OrderStream = (order: StreamOrder) => Stream

export const ON_BOARD_CAMERAS = FEEDS.flatMap(({ driver, channelId }) =>
  driver ? [{ driver, channelId }] : [],
)

export function getStreamAddress(
  order: OrderStream,
  isLive: boolean,
  channelId = MAIN_CHANNEL_ID,
): string {
  return order({ isLive, channelId, format: 'hls' }).url
}
