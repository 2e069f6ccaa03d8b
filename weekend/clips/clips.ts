/*
 * Serves a made-up video catalogue and the calls needed to play its entries, on three listeners. A
 * client lists videos on the assets service, takes a videoId to the playback service and receives
 * two stream addresses, one of them on the media service. The catalogue is built once at the start
 * and shared by the routes, so ids and dates stay the same while the weekend runs. Each listener
 * has its own header checks, registered ahead of the routes they guard.
 */
import type { Request, RequestHandler, Router } from 'express'
import { requireFields, requireHeaders } from '../frame/checks.ts'
import type { Frame } from '../frame/frame.ts'
import { Refusal } from '../frame/listen.ts'
import { servePosters } from '../frame/poster.ts'
import { deriveApiKey } from '../frame/secrets.ts'
import type { Programme } from '../programme.ts'
import { HOUR_MS } from '../session/calendar.ts'
import { DRIVERS } from '../session/drivers.ts'
import { getStreamAddress, type OrderStream } from '../video/otherSeries.ts'

interface ClipSurroundings {
  readonly programme: Programme
  /** The platform serves only requests that come from this origin. */
  readonly sportWebsite: string
  /**
   * Mounted a second time on the media listener, which is what makes the secure stream address
   * work.
   */
  readonly videoRoutes: Router
  readonly orderStream: OrderStream
}

const ACCOUNT_ID = '4710038265190'
const FIRST_VIDEO_ID = 1_837_200_451
/**
 * Seven topics per event fill eight events with 56 videos; the ninth event back supplies the last
 * four.
 */
const VIDEO_COUNT = 60
const RELATED_COUNT = 4

/**
 * The topic ends up in the video's tag, by which the catalogue is filtered and related videos are
 * found.
 */
const TOPICS: readonly [topic: string, caption: (driver: string, event: string) => string][] = [
  ['Highlights', (_driver, event) => `Race highlights: ${event}`],
  ['Onboard', (driver, event) => `Ride with ${driver} on the fastest lap of the ${event}`],
  ['Must See', (driver) => `Must see: ${driver} goes around the outside of two cars at Turn 4`],
  ['Interview', (driver, event) => `${driver}: "We left nothing on the table" at the ${event}`],
  ['Feature', (driver) => `A day in the simulator with ${driver}`],
  ['Archive', (_driver, event) => `Five classic moments of the ${event}`],
  ['Esports', (_driver, event) => `Sim racing: the virtual ${event}`],
]

/** The videos of the sport's website: their catalogue, and the platform that plays them. */
export async function startClips(frame: Frame, surroundings: ClipSurroundings) {
  const { programme, sportWebsite, videoRoutes, orderStream } = surroundings
  const assets = await frame.listen('videoAssets')
  const playback = await frame.listen('clipPlayback', { tls: true })
  const media = await frame.listen('clipMedia', { tls: true })
  const apiKey = deriveApiKey(frame.secrets, 'media API key')
  // Repeating four times gives the full 144 characters as long as the encoded key has at least 36.
  const policyKey = frame.secrets.derive('policy key').toString('base64url').repeat(4).slice(0, 144)
  const videos = listVideos(programme, servePosters(assets.origin, assets.routes))

  function findVideo({ params }: Request) {
    // Route parameters are strings, which is why the ids are stored as strings too.
    const video = videos.find(({ videoId }) => videoId === params.videoId)
    if (!video) throw new Refusal(404, { error: 'No such video' })
    return video
  }

  // Express runs handlers in the order of registration, so this has to come before the /v1 routes.
  assets.routes.use('/v1', (request, _response, next) => {
    requireHeaders(request, { apikey: apiKey, locale: 'en' }, 401)
    next()
  })
  assets.routes.get('/v1/video-assets/videos', ({ query }, response) => {
    requireFields(query, { limit: /^\d+$/, offset: /^\d+$/, tag: /^(F1:Topic\/.+)?$/ })
    // An empty tag selects the whole catalogue.
    const tagged = videos.filter(({ tag }) => query.tag === '' || tag === query.tag)
    // The offset is applied first: of 60 videos, offset 50 and limit 20 give the last ten, and an
    // offset past the end gives an empty list.
    response.json({ videos: tagged.slice(Number(query.offset)).slice(0, Number(query.limit)) })
  })
  assets.routes.get('/v1/video-assets/videos/:videoId', (request, response) => {
    requireFields(request.query, { include: 'related,freewall' })
    const video = findVideo(request)
    // Filtering keeps the order, so the related videos are the newest others of the same topic.
    const related = videos.filter((other) => other !== video && other.tag === video.tag)
    response.json({ ...video, related: related.slice(0, RELATED_COUNT) })
  })

  const requireWebsite: RequestHandler = (request, _response, next) => {
    requireHeaders(request, { origin: sportWebsite }, 403)
    next()
  }
  // The origin check stands first, so no stream is served without it.
  media.routes.use(requireWebsite, videoRoutes)
  playback.routes.use(requireWebsite)
  playback.routes.get(
    `/playback/v1/accounts/${ACCOUNT_ID}/videos/:videoId`,
    (request, response) => {
      // The policy key travels as a parameter of the Accept header, not in a header of its own.
      requireHeaders(request, { accept: `application/json;pk=${policyKey}` }, 401)
      const { caption, description, publishedAt } = findVideo(request)
      const plainAddress = getStreamAddress(orderStream, false)
      // Keeps the path and swaps the origin, which works because the media listener mounts the
      // same routes at its root.
      const secureAddress = media.origin + new URL(plainAddress).pathname
      response.json({
        name: caption,
        long_description: description,
        published_at: publishedAt,
        sources: [plainAddress, secureAddress].map((src) => ({
          type: 'application/x-mpegURL',
          src,
        })),
      })
    },
  )

  return {
    videoAssetsAPI: assets.origin,
    f1tvMediaAPIKey: apiKey,
    clipPlaybackAPI: playback.origin,
    clipAccountId: ACCOUNT_ID,
    clipPolicyKey: policyKey,
    clipHosts: [playback, media].map(({ origin }) => new URL(origin).host),
  }
}

/** Newest first. */
function listVideos(programme: Programme, getPoster: ReturnType<typeof servePosters>) {
  // The current event is left out, as its key is not below itself.
  const events = programme.grandsPrix.filter(({ key }) => key < programme.current.key).toReversed()
  const startedTs = Date.now()
  // The cut comes before the videos are made, so `age` counts from 0 to 59 at most, across events
  // and topics alike.
  return events
    .flatMap((event) => TOPICS.map(([topic, getCaption]) => ({ event, topic, getCaption })))
    .slice(0, VIDEO_COUNT)
    .flatMap(({ event, topic, getCaption }, age) => {
      // Steps of three vary the driver from one video to the next: with twenty drivers, age 7
      // gives index 21 % 20 = 1.
      const driver = DRIVERS[(age * 3) % DRIVERS.length]
      if (!driver) return []
      // Newer videos get higher ids: age 0 gives 1837200511 and age 59 gives 1837200452.
      const videoId = String(FIRST_VIDEO_ID + VIDEO_COUNT - age)
      const caption = getCaption(`${driver.firstName} ${driver.lastName}`, event.name)
      // The square spreads the dates ever wider: ages 0, 1 and 10 were published 2, 3 and 102
      // hours before the start. Esports videos last over an hour, the others from 48 to 477
      // seconds.
      return {
        videoId,
        tag: `F1:Topic/${topic}`,
        caption,
        description: `From round ${event.round} of the ${event.season} season, the ${event.name}. On the simulated weekend, every video plays the recorded race.`,
        url: `/en/latest/video.${caption.toLowerCase().replace(/\W+/g, '-')}.${videoId}.html`,
        publishedAt: new Date(startedTs - (2 + age ** 2) * HOUR_MS).toISOString(),
        videoDurationInSeconds: topic === 'Esports' ? 3725 + age : 48 + ((age * 97) % 430),
        thumbnail: {
          title: topic,
          renditions: { '2col-retina': getPoster(topic.toUpperCase(), driver.team.colour) },
        },
      }
    })
}
