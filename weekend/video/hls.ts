/*
 * Writes the two levels of HLS text: a manifest that offers a feed's tracks, and a playlist that
 * lists the segments of one track. The manifest points to the playlists by relative addresses
 * under the airing's full name. Both are lists of lines that `writeLines` completes with the
 * common opening.
 */
import { type Airing, getSegmentTs } from './airing.ts'
import type { Feed } from './feeds.ts'
import { FRAMES_PER_SECOND, SEGMENT_SECONDS } from './loop.ts'
import { type ContentKey, WIDEVINE_SYSTEM_ID, writeKeyRequestData } from './media/encryption.ts'
import {
  getSegmentExtension,
  HEADER_FILE,
  PICTURE_CODEC,
  PICTURE_TRACKS,
  SOUND_BANDWIDTH,
  SOUND_CODEC,
  SUBTITLE_TRACK,
  type Track,
} from './tracks.ts'

export const HLS_MANIFEST_FILE = 'manifest.m3u8'
export const PLAYLIST_FILE = 'playlist.m3u8'

export function writeHlsManifest(feed: Feed, airing: Airing): string {
  const address = (track: Track) => `../${airing.name}/${track.name}/${PLAYLIST_FILE}`
  return writeLines([
    '#EXT-X-INDEPENDENT-SEGMENTS',
    ...feed.sounds.map((track, index) =>
      tag('MEDIA', [
        'TYPE=AUDIO,GROUP-ID="sound",CHANNELS="2"',
        `LANGUAGE="${track.name}",NAME="${track.label}"`,
        `AUTOSELECT=YES,DEFAULT=${index === 0 ? 'YES' : 'NO'}`,
        `URI="${address(track)}"`,
      ]),
    ),
    tag('MEDIA', [
      'TYPE=SUBTITLES,GROUP-ID="subtitles"',
      `LANGUAGE="${SUBTITLE_TRACK.language}",NAME="${SUBTITLE_TRACK.label}"`,
      `URI="${address(SUBTITLE_TRACK)}"`,
    ]),
    ...PICTURE_TRACKS.flatMap((track) => [
      tag('STREAM-INF', [
        `BANDWIDTH=${track.bandwidth + SOUND_BANDWIDTH}`,
        `RESOLUTION=${track.width}x${track.height},FRAME-RATE=${FRAMES_PER_SECOND}`,
        `CODECS="${PICTURE_CODEC},${SOUND_CODEC}"`,
        'AUDIO="sound",SUBTITLES="subtitles",CLOSED-CAPTIONS=NONE',
      ]),
      address(track),
    ]),
  ])
}

export function writeHlsPlaylist(track: Track, airing: Airing, key?: ContentKey): string {
  const { isLive, firstSegment, endSegment } = airing
  const extension = getSegmentExtension(track)
  // Runs from `firstSegment` up to but not including `endSegment`: 50 and 200 give 150 entries, 50
  // to 199.
  const segments = Array.from(
    { length: endSegment - firstSegment },
    (_, index) => `#EXTINF:${SEGMENT_SECONDS},\n${firstSegment + index}.${extension}`,
  )
  return writeLines([
    `#EXT-X-TARGETDURATION:${SEGMENT_SECONDS}`,
    `#EXT-X-MEDIA-SEQUENCE:${firstSegment}`,
    ...(isLive ? [] : ['#EXT-X-PLAYLIST-TYPE:VOD']),
    ...(key ? [writeKey(key)] : []),
    ...(track.type === 'subtitles' ? [] : [`#EXT-X-MAP:URI="${HEADER_FILE}"`]),
    `#EXT-X-PROGRAM-DATE-TIME:${new Date(getSegmentTs(airing, firstSegment)).toISOString()}`,
    ...segments,
    ...(isLive ? [] : ['#EXT-X-ENDLIST']),
  ])
}

/**
 * Carries the key request data inside the address itself, so a player needs no further request
 * before it asks for a licence.
 */
function writeKey(key: ContentKey): string {
  return tag('KEY', [
    'METHOD=SAMPLE-AES-CTR',
    `KEYFORMAT="urn:uuid:${WIDEVINE_SYSTEM_ID}",KEYFORMATVERSIONS="1"`,
    `KEYID=0x${key.id.toString('hex')}`,
    `URI="data:text/plain;base64,${writeKeyRequestData(key).toString('base64')}"`,
  ])
}

function tag(name: string, attributes: readonly string[]): string {
  return `#EXT-X-${name}:${attributes.join(',')}`
}

function writeLines(lines: readonly string[]): string {
  return `${['#EXTM3U', '#EXT-X-VERSION:6', ...lines].join('\n')}\n`
}
