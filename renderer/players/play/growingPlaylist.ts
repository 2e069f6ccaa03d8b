import { shaka } from '../engine/shaka.ts'

const PLAYLIST_CONTENT_TYPES = ['application/x-mpegURL', 'application/vnd.apple.mpegurl']
const HEADER_TAG = '#EXTM3U'
const TYPE_TAG = '#EXT-X-PLAYLIST-TYPE:'

const { RequestType, AdvancedRequestType } = shaka.net.NetworkingEngine
const { fromUTF8, toUTF8 } = shaka.util.StringUtils

/**
 * Returns a response filter that marks a sliding live HLS playlist as an event playlist. The engine
 * then keeps the segments that have left the playlist, so the whole stream stays seekable.
 */
export function createPlaylistRewrite(logsSkipped: boolean): shaka.extern.ResponseFilter {
  return (type, response, context) => {
    if (type !== RequestType.MANIFEST || context?.type !== AdvancedRequestType.MEDIA_PLAYLIST)
      return
    if (!PLAYLIST_CONTENT_TYPES.includes(response.headers['content-type'] ?? '')) return

    const playlist = fromUTF8(response.data)
    const declaredType = ['VOD', 'EVENT'].find((name) => playlist.includes(TYPE_TAG + name))
    if (!declaredType) {
      response.data = toUTF8(playlist.replace(HEADER_TAG, `${HEADER_TAG}\n${TYPE_TAG}EVENT`))
    } else if (logsSkipped) {
      console.info(`[player] Skipping HLS DVR injection for ${declaredType} playlist`)
    }
  }
}
