/*
 * Serves the feeds as DASH and HLS from one set of routes and hands out the addresses that lead
 * there. A request's path names the version, session, channel and airing; findStream checks these
 * anew for each request, and then the manifest, playlist, header or segment is written or fetched
 * through the clip store. Pictures of encrypted feeds are encrypted on the way out with the key
 * that the licence server also gets. getStream builds the same paths, so its address and the route
 * pattern have to change together.
 */
import { randomUUID } from 'node:crypto'
import { join, posix } from 'node:path'
import type { ErrorRequestHandler } from 'express'
import type { Tokens } from '../accounts/tokens.ts'
import type { Frame } from '../frame/frame.ts'
import { Refusal } from '../frame/listen.ts'
import type { Calendar, Session } from '../session/calendar.ts'
import type { SessionClock } from '../session/clock.ts'
import { findAiring, hasSegment } from './airing.ts'
import { DASH_MANIFEST_FILE, writeDashManifest } from './dash.ts'
import { type Feed, findFeed, MAIN_CHANNEL_ID } from './feeds.ts'
import { HLS_MANIFEST_FILE, PLAYLIST_FILE, writeHlsManifest, writeHlsPlaylist } from './hls.ts'
import { type Protection, startLicenceServer } from './licenceServer.ts'
import { ClipStore } from './media/clipStore.ts'
import { type ContentKey, encryptFragment, protectHeader } from './media/encryption.ts'
import { getOffsetFrames, getOffsetSeconds, type ManifestVersion } from './offsets.ts'
import { getHeader, getSegment } from './segments.ts'
import { writeSubtitleSegment } from './subtitles.ts'
import { getSegmentExtension, HEADER_FILE, PICTURE_TRACKS, SUBTITLE_TRACK } from './tracks.ts'

export type StreamFormat = 'dash' | 'hls'

/** The fields of a play answer that the video service decides; the protection only when encrypted. */
export interface Stream extends Partial<Protection> {
  readonly url: string
  readonly streamType: string
}

/** The stream of a feed: live for the running session, recorded for one that is over. */
export type GetStream = (
  session: Session,
  feed: Feed,
  format: StreamFormat,
  version: ManifestVersion,
) => Stream

const FORMATS = {
  dash: { file: DASH_MANIFEST_FILE, clearType: 'SDR_HD_DASH', encryptedType: 'SDR_HD_DASHWV' },
  hls: { file: HLS_MANIFEST_FILE, clearType: 'SDR_HD_CMAF', encryptedType: 'SDR_HD_CMAFWV' },
}

const HLS_TYPE = 'application/vnd.apple.mpegurl'
const STREAM = '/v:version/:sessionKey/:channelId/:airing'

export async function startVideo(
  frame: Frame,
  tokens: Tokens,
  calendar: Calendar,
  clock: SessionClock,
) {
  const { origin, routes } = await frame.listen('video', { cors: true })
  const clips = new ClipStore(join(frame.directory, 'video'))
  frame.onStop(() => clips.stop())
  // Common Encryption wants 16 bytes for a key id and for an AES-128 key, so both are cut to that.
  // All encrypted feeds share this one key.
  const contentKey: ContentKey = {
    id: frame.secrets.derive('video key id').subarray(0, 16),
    value: frame.secrets.derive('video key').subarray(0, 16),
  }
  const protection = await startLicenceServer(frame, tokens, contentKey)

  // Throws a 404 for an unknown session or channel and for an airing that can't be found for the
  // session at this moment. Any version but 2 counts as 1, and the key is given only for an
  // encrypted feed, so its presence tells callers whether to encrypt.
  function findStream(params: Record<'version' | 'sessionKey' | 'channelId' | 'airing', string>) {
    const session = calendar.sessions.find(({ key }) => String(key) === params.sessionKey)
    const feed = findFeed(params.channelId)
    const airing = session && findAiring(params.airing, session, clock, Date.now())
    if (!feed || !airing) throw new Refusal(404)
    const version: ManifestVersion = params.version === '2' ? 2 : 1
    return { feed, version, airing, key: feed.isEncrypted ? contentKey : undefined }
  }

  // Like the real delivery network, a manifest leaves a cookie for its stream's path. Nothing requires it.
  routes.get(
    [`${STREAM}/${DASH_MANIFEST_FILE}`, `${STREAM}/${HLS_MANIFEST_FILE}`],
    (request, response, next) => {
      // The manifest's folder covers the stream's playlists and segments too, as a browser sends a
      // cookie to all paths below the cookie's own.
      response.cookie('playToken', randomUUID(), { path: posix.dirname(request.path) })
      next()
    },
  )

  routes.get(`${STREAM}/${DASH_MANIFEST_FILE}`, (request, response) => {
    const { feed, airing, key } = findStream(request.params)
    response.type('application/dash+xml').send(writeDashManifest(feed, airing, key))
  })

  // The key isn't passed on here, unlike for DASH: in HLS the playlists of the picture tracks get
  // it.
  routes.get(`${STREAM}/${HLS_MANIFEST_FILE}`, (request, response) => {
    const { feed, airing } = findStream(request.params)
    response.type(HLS_TYPE).send(writeHlsManifest(feed, airing))
  })

  routes.get(`${STREAM}/:track/:file`, async ({ params }, response) => {
    const { feed, version, airing, key: feedKey } = findStream(params)
    const tracks = [...PICTURE_TRACKS, ...feed.sounds, SUBTITLE_TRACK]
    const track = tracks.find(({ name }) => name === params.track)
    if (!track) throw new Refusal(404)
    // Sound and subtitles stay clear even in an encrypted feed.
    const key = track.type === 'picture' ? feedKey : undefined

    if (params.file === PLAYLIST_FILE) {
      // To a text, Express would add a charset, and the Play page looks for the bare content type.
      return response.type(HLS_TYPE).send(Buffer.from(writeHlsPlaylist(track, airing, key)))
    }
    // Subtitles have no header; a request for one goes on to the segment check and ends as a 404.
    if (params.file === HEADER_FILE && track.type !== 'subtitles') {
      const header = await getHeader(clips, track)
      return response.type('mp4').send(key ? protectHeader(header, key) : header)
    }

    const segment = Number.parseInt(params.file, 10)
    // parseInt reads 7 from "7abc.m4s" and "007.m4s" as well, so the name is rebuilt and compared;
    // for a picture or a sound only "7.m4s" passes.
    const isSegmentFile = params.file === `${segment}.${getSegmentExtension(track)}`
    if (!isSegmentFile || !hasSegment(airing, segment)) throw new Refusal(404)
    if (track.type === 'subtitles') {
      const subtitles = writeSubtitleSegment(segment, getOffsetSeconds(feed, version))
      return response.type('vtt').send(subtitles)
    }
    // The store is asked for clear clips, so encryption is done anew for each answer.
    const fragment = await getSegment(clips, feed, track, segment, getOffsetFrames(feed, version))
    return response.type('mp4').send(key ? encryptFragment(fragment, key) : fragment)
  })

  // Stopping ends the encoders that requests still wait for, which isn't worth a report.
  const excuseStopping: ErrorRequestHandler = (error, _request, _response, next) =>
    next(clips.isStopped ? new Refusal(503) : error)
  // Express passes an error only to handlers added after the route that failed, so this has to
  // come after the routes above.
  routes.use(excuseStopping)

  const getStream: GetStream = (session, feed, format, version) => {
    const { file, clearType, encryptedType } = FORMATS[format]
    const airing = session.state === 'running' ? 'live' : 'recorded'
    const url = `${origin}/v${version}/${session.key}/${feed.channelId}/${airing}/${file}`
    return feed.isEncrypted
      ? { url, streamType: encryptedType, ...protection }
      : { url, streamType: clearType }
  }

  return {
    routes,
    getStream,
    services: {
      videoHosts: [new URL(origin).host],
      dashTestStream: `${origin}/v1/${calendar.running.key}/${MAIN_CHANNEL_ID}/live/${DASH_MANIFEST_FILE}`,
    },
    calls: {
      /** For a player that doesn't ask the streaming service. */
      getStream({ isLive, channelId, format, version = 1 }: StreamOrder): Stream {
        const feed = findFeed(channelId)
        // A wrong id here is the caller's mistake and throws a plain error, whereas the same id in
        // a request gets a 404.
        if (!feed) throw new Error(`No feed has the channel id ${channelId}.`)
        return getStream(isLive ? calendar.running : calendar.recordedRace, feed, format, version)
      },
    },
  }
}

export interface StreamOrder {
  /** The running session, or else the recorded race. */
  readonly isLive: boolean
  readonly channelId: number
  readonly format: StreamFormat
  readonly version?: ManifestVersion
}
