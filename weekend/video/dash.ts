/*
 * Builds the text of a DASH manifest from the inside out: each writer returns a string of XML that
 * its caller nests in a larger one. `writeDashManifest` puts pictures, sounds and subtitles into a
 * single period. The airing decides the timing and the addresses, while a key only adds protection
 * to the pictures. Segments are never listed, because each representation carries a template from
 * which a player works out their addresses.
 */
import { type Airing, LIVE_WINDOW_SECONDS } from './airing.ts'
import type { Feed } from './feeds.ts'
import { FRAMES_PER_SECOND, SEGMENT_SECONDS } from './loop.ts'
import { type ContentKey, WIDEVINE_SYSTEM_ID, writeKeyRequestData } from './media/encryption.ts'
import {
  getSegmentExtension,
  HEADER_FILE,
  PICTURE_CODEC,
  PICTURE_TRACKS,
  SAMPLE_RATE,
  SOUND_BANDWIDTH,
  SOUND_CODEC,
  type SoundTrack,
  SUBTITLE_TRACK,
  type Track,
} from './tracks.ts'

export const DASH_MANIFEST_FILE = 'manifest.mpd'

type Attributes = Readonly<Record<string, string | number>>

/** It names no time server, so that players use the one they are configured with. */
export function writeDashManifest(feed: Feed, airing: Airing, key?: ContentKey): string {
  // Relative to the manifest's own address, so a manifest requested under "live" sends its player
  // on to the directory "live-" with `startTs`. Segments and later refreshes then keep to one
  // start time.
  const directory = `../${airing.name}/`
  const manifest = element(
    'MPD',
    {
      xmlns: 'urn:mpeg:dash:schema:mpd:2011',
      'xmlns:cenc': 'urn:mpeg:cenc:2013',
      profiles: 'urn:mpeg:dash:profile:isoff-live:2011',
      minBufferTime: duration(SEGMENT_SECONDS),
      maxSegmentDuration: duration(SEGMENT_SECONDS),
      ...getTiming(airing),
    },
    element('BaseURL', {}, directory),
    ...(airing.isLive ? [element('Location', {}, directory + DASH_MANIFEST_FILE)] : []),
    element(
      'Period',
      { id: 0, start: duration(0) },
      writePictures(key),
      ...feed.sounds.map(writeSound),
      writeSubtitles(),
    ),
  )
  return `<?xml version="1.0" encoding="UTF-8"?>\n${manifest}\n`
}

/**
 * A recording gets a fixed length counted from segment 0: an `endSegment` of 30 gives 60 seconds,
 * "PT60S". A live airing has no length and tells the player to come back for more.
 */
function getTiming({ isLive, startTs, endSegment }: Airing): Attributes {
  if (!isLive) {
    return { type: 'static', mediaPresentationDuration: duration(endSegment * SEGMENT_SECONDS) }
  }
  // Depends on `startTs` alone, so it is the same in each refresh of one airing. Players count
  // segment numbers from this moment, and a shift would make them ask for the wrong ones.
  const start = new Date(startTs).toISOString()
  return {
    type: 'dynamic',
    availabilityStartTime: start,
    publishTime: start,
    minimumUpdatePeriod: duration(3 * SEGMENT_SECONDS),
    suggestedPresentationDelay: duration(3 * SEGMENT_SECONDS),
    timeShiftBufferDepth: duration(LIVE_WINDOW_SECONDS),
  }
}

function writePictures(key?: ContentKey): string {
  return element(
    'AdaptationSet',
    { mimeType: 'video/mp4', codecs: PICTURE_CODEC, frameRate: FRAMES_PER_SECOND, startWithSAP: 1 },
    ...(key ? writeProtection(key) : []),
    ...PICTURE_TRACKS.map((track) => {
      // Picked one by one because whatever is passed on ends up as an XML attribute.
      const { width, height, bandwidth } = track
      return writeRepresentation(track, { width, height, bandwidth })
    }),
  )
}

function writeProtection(key: ContentKey): string[] {
  // Puts the 32 hex digits into UUID form, 8-4-4-4-12. The pattern matches the first 20 digits and
  // leaves the last 12 as they are.
  const keyId = key.id.toString('hex').replace(/(.{8})(.{4})(.{4})(.{4})/, '$1-$2-$3-$4-')
  return [
    element('ContentProtection', {
      schemeIdUri: 'urn:mpeg:dash:mp4protection:2011',
      value: 'cenc',
      'cenc:default_KID': keyId,
    }),
    element(
      'ContentProtection',
      { schemeIdUri: `urn:uuid:${WIDEVINE_SYSTEM_ID}` },
      element('cenc:pssh', {}, writeKeyRequestData(key).toString('base64')),
    ),
  ]
}

/**
 * Only the first sound has the role "main", which matches the feed's rule that its first sound is
 * the default.
 */
function writeSound(track: SoundTrack, index: number): string {
  return element(
    'AdaptationSet',
    { mimeType: 'audio/mp4', codecs: SOUND_CODEC, lang: track.name },
    element('AudioChannelConfiguration', {
      schemeIdUri: 'urn:mpeg:dash:23003:3:audio_channel_configuration:2011',
      value: 2,
    }),
    element('Label', {}, track.label),
    ...(index === 0
      ? [element('Role', { schemeIdUri: 'urn:mpeg:dash:role:2011', value: 'main' })]
      : []),
    writeRepresentation(track, { bandwidth: SOUND_BANDWIDTH, audioSamplingRate: SAMPLE_RATE }),
  )
}

function writeSubtitles(): string {
  return element(
    'AdaptationSet',
    { mimeType: 'text/vtt', lang: SUBTITLE_TRACK.language },
    element('Label', {}, SUBTITLE_TRACK.label),
    writeRepresentation(SUBTITLE_TRACK, { bandwidth: 1000 }),
  )
}

/**
 * Numbering starts at 0, as in `Airing`, so number 5 covers seconds 10 to 12 of the stream.
 * Subtitles get no `initialization`, since spreading `false` adds nothing.
 */
function writeRepresentation(track: Track, attributes: Attributes): string {
  return element(
    'Representation',
    { id: track.name, ...attributes },
    element('SegmentTemplate', {
      duration: SEGMENT_SECONDS,
      startNumber: 0,
      media: `${track.name}/$Number$.${getSegmentExtension(track)}`,
      ...(track.type !== 'subtitles' && { initialization: `${track.name}/${HEADER_FILE}` }),
    }),
  )
}

/**
 * Names, values and children go in unescaped, so callers must pass text that is already valid in
 * XML.
 */
function element(name: string, attributes: Attributes, ...children: readonly string[]): string {
  const pairs = Object.entries(attributes).map(([key, value]) => ` ${key}="${value}"`)
  return `<${name}${pairs.join('')}>${children.join('\n')}</${name}>`
}

function duration(seconds: number): string {
  return `PT${seconds}S`
}
