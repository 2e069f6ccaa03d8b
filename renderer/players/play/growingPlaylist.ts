import { shaka } from '../engine/shaka.ts'

const PLAYLIST_CONTENT_TYPES = ['application/x-mpegURL', 'application/vnd.apple.mpegurl']
const HEADER_TAG = '#EXTM3U'
const TYPE_TAG = '#EXT-X-PLAYLIST-TYPE:'
const SEGMENT_TAGS =
  /^#EXT(?:INF|-X-(?:BITRATE|BYTERANGE|DISCONTINUITY|GAP|KEY|MAP|PART|PROGRAM-DATE-TIME))(?!-)/m
const DISCONTINUITY = /^#EXT-X-DISCONTINUITY$/m

const { RequestType, AdvancedRequestType } = shaka.net.NetworkingEngine
const { fromUTF8, toUTF8 } = shaka.util.StringUtils

/**
 * Returns a response filter for one engine that turns sliding live HLS playlists into event
 * playlists, which only grow. The whole stream that has been on offer since then stays seekable.
 */
export function createPlaylistRewrite(logsSkipped: boolean): shaka.extern.ResponseFilter {
  const grow = createGrowth()
  return (type, response, context) => {
    if (type !== RequestType.MANIFEST || context?.type !== AdvancedRequestType.MEDIA_PLAYLIST)
      return
    if (!PLAYLIST_CONTENT_TYPES.includes(response.headers['content-type'] ?? '')) return

    const playlist = fromUTF8(response.data)
    const declaredType = ['VOD', 'EVENT'].find((name) => playlist.includes(TYPE_TAG + name))
    if (!declaredType) {
      const event = playlist.replace(HEADER_TAG, `${HEADER_TAG}\n${TYPE_TAG}EVENT`)
      // The engine first asks where it was last redirected to. The address that the stream names comes last.
      const address = response.originalRequest.uris.at(-1) ?? response.originalUri
      response.data = toUTF8(grow(address, event))
    } else if (logsSkipped) {
      console.info(`[player] Skipping HLS DVR injection for ${declaredType} playlist`)
    }
  }
}

/**
 * Returns a function that puts the segments which have left a playlist back in front of it.
 *
 * The engine takes an event playlist's first segment for the start of the stream. A quality that it
 * loads later therefore begins with a gap for each segment that only other playlists have listed.
 */
function createGrowth(): (address: string, playlist: string) => string {
  const durationTags = new Map<number, string>()
  const pasts = new Map<string, { firstNumber: number; segments: Map<number, string> }>()

  return (address, playlist) => {
    const { header, segments, end } = cutPlaylist(playlist)
    const listedFrom = Number(/^#EXT-X-MEDIA-SEQUENCE:(\d+)/m.exec(header)?.[1] ?? 0)
    const past = pasts.get(address) ?? { firstNumber: 0, segments: new Map<number, string>() }
    let firstNumber = listedFrom
    while (firstNumber > past.firstNumber && durationTags.has(firstNumber - 1)) firstNumber -= 1
    pasts.set(address, { ...past, firstNumber })

    segments.forEach((segment, index) => {
      past.segments.set(listedFrom + index, segment)
      durationTags.set(listedFrom + index, /^#EXTINF:.*/m.exec(segment)?.[0] ?? '')
    })
    const gone = Array.from({ length: listedFrom - firstNumber }, (_, index) => {
      const number = firstNumber + index
      return past.segments.get(number) ?? `#EXT-X-GAP\n${durationTags.get(number)}\ngap`
    })
    const discontinuityCount = gone.filter((segment) => DISCONTINUITY.test(segment)).length
    return [
      header
        .replace(/^(#EXT-X-MEDIA-SEQUENCE:).*/m, `$1${firstNumber}`)
        .replace(
          /^(#EXT-X-DISCONTINUITY-SEQUENCE:)(\d+)/m,
          (_, tag, sequence) => `${tag}${sequence - discontinuityCount}`,
        )
        // With these offers, the engine would ask for parts of a playlist, at ever new addresses.
        .replaceAll(/\bCAN-(?:BLOCK-RELOAD|SKIP-\w+)=[^,\n]*,?/g, ''),
      ...gone,
      ...segments,
      end,
    ].join('\n')
  }
}

/** Separates what stands for the whole playlist from the segments, each with the tags before it. */
function cutPlaylist(playlist: string) {
  const start = SEGMENT_TAGS.exec(playlist)?.index ?? playlist.length
  const segments: string[] = []
  let lines: string[] = []
  for (const line of playlist.slice(start).split(/\r?\n/)) {
    lines.push(line)
    if (line === '' || line.startsWith('#')) continue
    segments.push(lines.join('\n'))
    lines = []
  }
  return { header: playlist.slice(0, start).trimEnd(), segments, end: lines.join('\n') }
}
