/*
 * Finds the address at which an item can be played. The tokens come first, then the content
 * details, whose video type and steering answer shape the play request. An answer without a TME
 * manifest is returned as it came; otherwise the manifest may be swapped for a cached one, and the
 * address of one of its feeds is put into the answer. A bad status, an unusable manifest or a
 * manifest without feeds ends in an `F1TVApiError`.
 */
import type { Config } from '../config/config.ts'
import { invariant } from '../invariant.ts'
import { redactValue } from '../redaction/redactValue.ts'
import { type ContentDetailsQuery, getContentDetails } from './contentDetails.ts'
import { type ContentClientHost, F1TVApiError, sendContentRequest } from './contentRequest.ts'
import { F1TVPlayer } from './enumerations.ts'
import type {
  ContentPlayResponse,
  ContentPlayResult,
  F1TVPlaybackResult,
  SteeringResponse,
  TMEManifest,
} from './playbackModel.ts'
import type { ContentRequestOptions } from './requestOverrides.ts'

const PLAYBACK_TEMPLATE = '/3.0/R/ENG/:format/ALL/CONTENT/PLAY'
const INTERNATIONAL_CHANNEL_ID = '1025'

export interface PlaybackQuery extends ContentDetailsQuery {
  /** By default, the main feed is played. */
  readonly channelId?: string | number
  readonly playbackFormat: string
  readonly playerOverride?: F1TVPlayer
  readonly playbackOpts?: ContentRequestOptions
}

export async function fetchPlaybackURLAndContentDetails(
  host: ContentClientHost,
  query: PlaybackQuery,
): Promise<F1TVPlaybackResult> {
  const { subscriptionToken } = await host.getTokens()
  // Stops a signed-out call before the content details are asked for.
  invariant(subscriptionToken, 'Missing subscriptionToken')
  const { contentDetails, steering } = await getContentDetails(host, query)
  const videoType = contentDetails?.metadata?.videoType
  const playback = await fetchPlaybackUrl(host, query, { subscriptionToken, videoType, steering })
  return { contentDetails, ...playback }
}

async function fetchPlaybackUrl(
  host: ContentClientHost,
  { contentId, channelId, playbackFormat, playerOverride, playbackOpts }: PlaybackQuery,
  known: { subscriptionToken: string; videoType?: string; steering?: SteeringResponse },
): Promise<Omit<F1TVPlaybackResult, 'contentDetails'>> {
  const config = await host.getConfig()
  // An item without a video type gets the headers configured under 'unknown'. They are spread last
  // into `opts`, so they win over the caller's headers of the same name.
  const videoTypeHeaders = config.f1tvPlayApiOverrideHeaders?.[known.videoType ?? 'unknown']
  const { response, text } = await sendContentRequest(host, {
    template: PLAYBACK_TEMPLATE,
    params: { format: playbackFormat },
    query: { contentId, channelId, player: choosePlayer(config, known.steering, playerOverride) },
    headers: { ascendontoken: known.subscriptionToken, 'X-F1-Device-Info': config.f1tvDeviceInfo },
    opts: { ...playbackOpts, headers: { ...playbackOpts?.headers, ...videoTypeHeaders } },
  })
  // The reply holds playback tokens, and people paste these messages into reports.
  const failure = (what: string) =>
    new F1TVApiError(`${what} ${contentId} and channel ${channelId}`, {
      response,
      text: String(redactValue(text)),
    })
  if (response.status !== 200) throw failure('Failed to get playbackUrl for content')

  const answer: ContentPlayResponse = JSON.parse(text)
  if (!answer.resultObj?.tme) return { playbackData: answer, manifestV2: false }

  // Undefined comes back when the manifest has no content id or the answer no stream type.
  const manifest = await handleTMEManifest(host, config, answer.resultObj, known.videoType)
  if (!manifest) throw failure('Failed to get TME manifest for content')

  // The caller's channel wins over the configured one; with neither, '1025' is wanted.
  const wanted = String(
    channelId ?? config.f1tvTMEManifestDefaultChannelId ?? INTERNATIONAL_CHANNEL_ID,
  )
  const feeds = manifest.feeds ?? []
  // Ids are compared as text, because the manifest has numbers and a query may have either. A
  // channel that isn't listed falls back to the first feed: with feeds 1025 and 1033, a wanted
  // '1040' plays 1025.
  const feed = feeds.find(({ metadata }) => String(metadata?.channel_id) === wanted) ?? feeds[0]
  if (!feed) throw failure("Can't find channel in TME manifest for")

  // Only `url` is replaced, so the licence fields stay those of this answer even when the feed
  // comes from a cached manifest.
  const resultObj = { ...answer.resultObj, url: feed.url }
  return { playbackData: { ...answer, resultObj }, manifestV2: true }
}

function choosePlayer(
  config: Config,
  steering: SteeringResponse | undefined,
  override: F1TVPlayer | undefined,
): F1TVPlayer {
  const { PLAYER_BM, PLAYER_TM } = F1TVPlayer
  const offered = steering?.resultObj?.players ?? [PLAYER_TM]
  // PLAYER_TM is steered to only when it is offered without PLAYER_BM. Both together give
  // 'player_bm', and so does an empty list, while a missing steering answer counts as an offer of
  // PLAYER_TM alone.
  const steered =
    offered.includes(PLAYER_TM) && !offered.includes(PLAYER_BM) ? PLAYER_TM : PLAYER_BM
  // An override beats the steering, which counts only when the configuration turns it on.
  const player = override ?? (config.f1tvPlayerSteeringEnabled ? steered : PLAYER_TM)
  console.info('[f1tv] Using player', player, offered)
  return player
}

/** The first manifest received for a session, so that all its feeds play from the same source. */
async function handleTMEManifest(
  { manifestCache }: ContentClientHost,
  config: Config,
  { tme, streamType }: ContentPlayResult,
  videoType: string | undefined,
): Promise<TMEManifest | undefined> {
  const contentId = tme?.metadata?.content_id?.toString()
  if (!tme || !contentId || !streamType) return undefined

  const subject = `TME manifest for contentId ${contentId} and streamType ${streamType}`
  // Only an explicit false turns the cache off; an unset option leaves it on.
  if (config.f1tvTMEManifestCacheEnabled === false || tme.channel === 'SWITCHER') {
    console.info(`[f1tv] Not caching ${subject} channel ${tme.channel}`)
    return tme
  }
  const cached = await manifestCache.getCache(contentId, streamType, videoType)
  console.info(`[f1tv] ${cached ? 'Using cached' : 'No cached'} ${subject}`)
  if (cached) return cached
  await manifestCache.setCache(contentId, streamType, tme, videoType)
  return tme
}
