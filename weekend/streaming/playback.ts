/*
 * Answers the calls around playing a video: its details, the steering call and the play request.
 * Details name the steering path, steering takes an entitlement token, and a play request trades a
 * subscription token for a stream and a fresh entitlement token. Each check throws or returns
 * before the next one runs, so their order decides which refusal a client sees. The play handler
 * and the returned `blockPlayback` share one variable, through which playback is refused from
 * outside.
 */
import express, { type Router } from 'express'
import type { Account } from '../accounts/accounts.ts'
import type { Tokens } from '../accounts/tokens.ts'
import { requireFields, requireHeaders } from '../frame/checks.ts'
import { Refusal } from '../frame/listen.ts'
import type { Session } from '../session/calendar.ts'
import { findFeed, MAIN_CHANNEL_ID } from '../video/feeds.ts'
import type { GetStream } from '../video/video.ts'
import { DEVICE_INFO, failure, requireAccount, requireVideo, success } from './answers.ts'
import type { Catalogue, Video } from './catalogue.ts'
import { toDetailedItem } from './items.ts'

interface Surroundings {
  readonly tokens: Tokens
  readonly catalogue: Catalogue
  readonly getStream: GetStream
  /** Their play answers can name all feeds in a manifest, in place of one address. */
  readonly withFeedManifest: readonly Session[]
}

/** The service's words for why a region doesn't get a video. */
const REGION_MESSAGES = {
  embargo: () => 'F1_FER technical package is available in your region after Midnight',
  package: (video: Video) => `${getPackageName(video)} technical package not available`,
  region: (video: Video) => `ContentId - ${video.contentId} not available in region - 2`,
}

/**
 * 'vpn' stands apart from the table because it is refused with its own status. Once it is thrown,
 * the type of `block` narrows to the table's keys, so the lookup further down compiles.
 */
type Block = keyof typeof REGION_MESSAGES | 'vpn'

const STEERING_PATH = '/1.0/R/ENG/WEB_HLS/ALL/CONTENT/STEERING'

export function servePlayback(routes: Router, surroundings: Surroundings) {
  const { tokens, catalogue, getStream, withFeedManifest } = surroundings
  // Holds for all accounts and videos on these routes. The play handler reads it afresh on each
  // request.
  let block: Block | undefined

  routes.get(
    '/4.0/R/ENG/:format/ALL/CONTENT/VIDEO/:contentId/:entitlement/:groupId',
    ({ params, query }, response) => {
      // The id and entitlement stand in both path and query, as in
      // `VIDEO/5/PRO/2?contentId=5&entitlement=PRO`.
      requireFields(query, { contentId: params.contentId, entitlement: params.entitlement })
      const video = requireVideo(catalogue, params.contentId)
      const advice = { uri: STEERING_PATH, httpMethod: 'POST', body: params.contentId }
      // Following the advice takes a token, so those without an account get none.
      const isSteered = video.feeds.length > 0 && params.entitlement !== 'ANONYMOUS'
      const steering = isSteered ? advice : undefined
      response.json(success({ total: 1, containers: [toDetailedItem(video)], steering }))
    },
  )

  // The body is the bare content id, just as the advice above gives it, hence the text parser.
  routes.post(STEERING_PATH, express.text(), (request, response) => {
    requireAccount(request, tokens, 'entitlement')
    requireHeaders(request, DEVICE_INFO)
    requireVideo(catalogue, request.body)
    response.json(success({ players: ['player_bm', 'player_tm'] }))
  })

  routes.get('/3.0/R/ENG/:format/ALL/CONTENT/PLAY', (request, response) => {
    // Comes before the token check, so callers without an account get the 451 too.
    if (block === 'vpn') throw new Refusal(451, failure('ACN_5001', 'VPN or proxy detected'))
    const account = requireAccount(request, tokens, 'subscription')
    const { query, params } = request
    requireHeaders(request, DEVICE_INFO)
    requireFields(query, { contentId: /^\d+$/, player: /^player_(bm|tm|tm_single)$/ })
    const video = requireVideo(catalogue, query.contentId)
    const feed = findFeed(String(query.channelId ?? MAIN_CHANNEL_ID))
    // The main channel passes for any video, even one without feeds. Others must be among the
    // video's own, compared by identity, so `findFeed` and the catalogue have to share the same
    // feed objects.
    if (!feed || (feed.channelId !== MAIN_CHANNEL_ID && !video.feeds.includes(feed))) {
      throw new Refusal(404, failure('ACN_3061', `ChannelId - ${query.channelId} not found`))
    }

    // A question of rights is answered with status 200 and a message.
    const objection = block ? REGION_MESSAGES[block](video) : findObjection(account, video)
    // Returning here keeps a refused account from getting a stream address or an entitlement
    // token.
    if (objection) return response.json(failure('ACN_4001', objection))

    const format = params.format.endsWith('_DASH') ? 'dash' : 'hls'
    // The address is taken out of the rest, since a feed manifest may replace it.
    const { url, ...stream } = getStream(video.source, feed, format, 1)
    const common = {
      ...stream,
      channelId: feed.channelId,
      entitlementToken: tokens.issue('entitlement', account),
    }
    const hasManifest = withFeedManifest.some(({ key }) => key === video.broadcast?.key)
    // Only `player_tm` gets the manifest. The other two players get a single address, also for a
    // race.
    if (!hasManifest || query.player !== 'player_tm') {
      return response.json(success({ ...common, url }))
    }
    const feeds = video.feeds.map((one) => ({
      metadata: { channel_id: one.channelId, title: one.title },
      url: getStream(video.source, one, format, 2).url,
    }))
    const tme = { channel: 'MAIN', metadata: { content_id: video.contentId }, feeds }
    return response.json(success({ ...common, tme }))
  })

  return {
    /** Every play request is refused for this reason, until it is called without one. */
    blockPlayback(reason?: Block) {
      block = reason
    },
  }
}

/**
 * An active ACCESS account may see a video of tier 'Access' but no other, and REG sees none. The
 * package is judged before the start time, so an account without rights hears about the package
 * even if the session is still upcoming.
 */
function findObjection({ status, tier }: Account, video: Video): string | undefined {
  const isEntitled =
    status === 'active' && tier !== 'REG' && (tier !== 'ACCESS' || video.tier === 'Access')
  if (!isEntitled) return REGION_MESSAGES.package(video)
  if (video.broadcast?.state === 'upcoming') return `ContentId - ${video.contentId} hasn't started`
  return undefined
}

/**
 * An upcoming session counts as F1_LIVE, like a running one.
 */
function getPackageName({ broadcast }: Video): string {
  if (!broadcast) return 'VOD'
  return broadcast.state === 'recorded' ? 'F1_FER' : 'F1_LIVE'
}
