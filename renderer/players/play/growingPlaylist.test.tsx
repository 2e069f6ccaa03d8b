/*
 * Runs the playlist rewrite against the real Shaka engine, first through its HLS parser and then
 * by calling the filter directly. In the first test a made-up network scheme answers from the
 * variable `airing`, and moving that variable on lets the live window slide between updates. The
 * second test feeds hand-written playlists to one filter and compares the text that comes out.
 */
import { expect, test, vi } from 'vitest'
import { invariant } from '../../../shared/invariant.ts'
import type { Airing } from '../../../weekend/video/airing.ts'
import { findFeed, MAIN_CHANNEL_ID } from '../../../weekend/video/feeds.ts'
import { writeHlsManifest, writeHlsPlaylist } from '../../../weekend/video/hls.ts'
import { getSoundTrack, PICTURE_TRACKS } from '../../../weekend/video/tracks.ts'
import { shaka } from '../engine/shaka.ts'
import { createPlaylistRewrite } from './growingPlaylist.ts'

const SEGMENT_MS = 2000
const START_TS = Date.UTC(2030, 5, 7)
/**
 * With four segments listed, an end of 41 offers segments 37 to 40, and an end of 43 offers 39 to
 * 42.
 */
const WINDOW_SEGMENTS = 4

test('a quality chosen later keeps its place in time, and what has left the playlist stays', async () => {
  let airing = airUntil(41)
  const player = new shaka.Player()
  const network = player.getNetworkingEngine()
  invariant(network, 'The player has no networking engine')
  network.registerResponseFilter(createPlaylistRewrite(false))
  // The handler reads `airing` at the time of the request, so the same address gives a later
  // window once `advanceTo` has run.
  shaka.net.NetworkingEngine.registerScheme('made', (uri, originalRequest) => {
    const data = shaka.util.StringUtils.toUTF8(answer(uri, airing))
    const headers = { 'content-type': 'application/vnd.apple.mpegurl' }
    // Some servers redirect every request to an address that soon expires.
    const response = { uri: `${uri}?moved`, originalUri: uri, originalRequest, data, headers }
    return shaka.util.AbortableOperation.completed(response)
  })

  const parser = new shaka.hls.HlsParser()
  parser.configure(player.getConfiguration().manifest)
  const manifest: shaka.extern.Manifest = await parser.start('made://cdn/main/manifest', {
    networkingEngine: network,
    ...Object.fromEntries(PLAYER_CALLBACKS.map((name) => [name, () => undefined])),
  })
  // Several variants can share a video stream; the set leaves each stream once, and the first two
  // serve as the two qualities.
  const [first, second] = new Set(manifest.variants.map(({ video }) => video))
  const sound = manifest.variants[0]?.audio
  invariant(first && second && sound, 'The manifest lacks streams')
  // The window has to move before the update, because the update is what fetches the playlists
  // again.
  async function advanceTo(endSegment: number) {
    airing = airUntil(endSegment)
    await parser.update()
  }

  // The order makes the case: `first` and `sound` load while 37 to 40 are listed, `second` only
  // when the window has reached 39 to 42. Closing `first` afterwards leaves `second` as the
  // quality in use.
  await Promise.all([first.createSegmentIndex(), sound.createSegmentIndex()])
  await advanceTo(43)
  await second.createSegmentIndex()
  first.closeSegmentIndex?.()
  await advanceTo(44)
  await advanceTo(45)

  // The sound has seen every window, so it keeps 37 to 44. The second quality never listed 37 and
  // 38 and gets two gaps of 2 s for them, which puts segment 39 at 4 s in both. Eight segments of
  // 2 s make the duration 16.
  expect(readSegments(sound)).toBe('0:37 2:38 4:39 6:40 8:41 10:42 12:43 14:44')
  expect(readSegments(second)).toBe('0:gap 2:gap 4:39 6:40 8:41 10:42 12:43 14:44')
  expect(manifest.presentationTimeline.getDuration()).toBe(16)
  await parser.stop()
  await player.destroy()
})

test('the engine is offered no partial updates, and a kept discontinuity counts once', async () => {
  const rewrite = createPlaylistRewrite(false)
  const { MANIFEST } = shaka.net.NetworkingEngine.RequestType
  const { MEDIA_PLAYLIST } = shaka.net.NetworkingEngine.AdvancedRequestType
  // The filter replaces `response.data` in place. Both calls name the same address, so the second
  // one finds the segments of the first. Splitting at white space makes the mix of line endings
  // irrelevant.
  async function rewriteText(...lines: string[]): Promise<string[]> {
    const response = {
      uri: 'https://cdn.test/redirected',
      originalUri: 'https://cdn.test/live',
      originalRequest: { uris: ['https://cdn.test/live'] } as shaka.extern.Request,
      data: shaka.util.StringUtils.toUTF8(['#EXTM3U', ...lines].join('\r\n')),
      headers: { 'content-type': 'application/x-mpegURL' },
    }
    await rewrite(MANIFEST, response, { type: MEDIA_PLAYLIST })
    return shaka.util.StringUtils.fromUTF8(response.data).split(/\s+/)
  }

  // Segment 7 carries the break. Once it has left the playlist, the server counts it in the
  // sequence, 3 instead of 2; since the rewrite puts the segment back, it has to subtract that one
  // again.
  const breakInStream = ['#EXT-X-DISCONTINUITY', '#EXTINF:4,', '7.ts']
  await rewriteText('#EXT-X-MEDIA-SEQUENCE:7', '#EXT-X-DISCONTINUITY-SEQUENCE:2', ...breakInStream)
  const rewritten = await rewriteText(
    '#EXT-X-MEDIA-SEQUENCE:8',
    '#EXT-X-DISCONTINUITY-SEQUENCE:3',
    '#EXT-X-SERVER-CONTROL:CAN-BLOCK-RELOAD=YES,HOLD-BACK=12.5,CAN-SKIP-UNTIL=24',
    '#EXTINF:4,',
    '8.ts',
    '#EXT-X-ENDLIST',
  )
  // Both `CAN-` attributes are gone, and the comma after `HOLD-BACK` remains because the pattern
  // takes just a comma that follows a removed attribute.
  expect(rewritten).toEqual([
    '#EXTM3U',
    '#EXT-X-PLAYLIST-TYPE:EVENT',
    '#EXT-X-MEDIA-SEQUENCE:7',
    '#EXT-X-DISCONTINUITY-SEQUENCE:2',
    '#EXT-X-SERVER-CONTROL:HOLD-BACK=12.5,',
    ...breakInStream,
    '#EXTINF:4,',
    '8.ts',
    '#EXT-X-ENDLIST',
  ])
})

/**
 * The parser is started without a player around it, so these members of its player interface are
 * stubs that return `undefined`.
 */
const PLAYER_CALLBACKS = [
  'filter',
  'isLowLatencyMode',
  'makeTextStreamsForClosedCaptions',
  'newDrmInfo',
  'onManifestUpdated',
  'updateDuration',
]

/**
 * Also sets the mocked clock to the moment the last segment ends: for 41 that is 82 s after the
 * start. `endSegment` itself is not part of the window.
 */
function airUntil(endSegment: number): Airing {
  vi.setSystemTime(START_TS + endSegment * SEGMENT_MS)
  const firstSegment = endSegment - WINDOW_SEGMENTS
  return { name: 'live', isLive: true, startTs: START_TS, firstSegment, endSegment }
}

function answer(uri: string, airing: Airing): string {
  const feed = findFeed(MAIN_CHANNEL_ID)
  invariant(feed, 'There is no main feed')
  if (uri.endsWith('manifest')) return writeHlsManifest(feed, airing)
  const track = PICTURE_TRACKS.find(({ name }) => uri.includes(name)) ?? getSoundTrack('eng')
  return writeHlsPlaylist(track, airing)
}

/**
 * Writes each reference as its start in seconds and the last word of its address, so `4:39` is
 * segment 39 at 4 s and `0:gap` a filler. A stream without an index gives an empty string.
 */
function readSegments({ segmentIndex }: shaka.extern.Stream): string {
  const references = segmentIndex as unknown as Iterable<shaka.media.SegmentReference> | null
  return Array.from(references ?? [], (reference) => {
    const [uri = ''] = reference.getUris()
    return `${reference.getStartTime()}:${/\w+(?=\.m4s|$)/.exec(uri)}`
  }).join(' ')
}
