/*
 * Sorts the text of the search box into one intent, which the caller then carries out; nothing is
 * fetched or opened here. The checks run in a fixed order and the first match wins, with links to
 * videos and pages of the streaming service first and short links last. What remains is refused if
 * it contains a web address, and otherwise searched for.
 */
import { MIN_SEARCH_LENGTH } from '../../../shared/f1tv/catalogueRequests.ts'
import { encodePathSegment } from '../../../shared/pathSegment.ts'
import { services } from '../../../shared/services.ts'

export type SearchIntent =
  | { readonly type: 'home' }
  | { readonly type: 'search' }
  | { readonly type: 'video'; readonly contentId: string }
  | { readonly type: 'page'; readonly pageId: string }
  | { readonly type: 'websiteVideo'; readonly videoId: string }
  | { readonly type: 'window'; readonly route: string }
  | { readonly type: 'shortLink'; readonly address: string }
  | { readonly type: 'refusal'; readonly message: string }

const YOUTUBE_HOST = /^(?:(?:www|m)\.)?(?:youtube(?:-nocookie)?\.com|youtu\.be)$/
/** The site's own pages aren't ids of videos. */
const YOUTUBE_VIDEO_PATH =
  /^\/(?:(?:embed|live|shorts|v)\/)?(?!(?:playlist|results|watch)$)([\w-]+)\/?$/i
const TWITCH_LINK = /https?:\/\/(?:[\w-]+\.)?twitch\.tv\/(\w[^/?#\s]*)/i
const WEBSITE_VIDEO_PATH = /^.{1,4}\/latest\/video\..+\.(\d+)\.html/
const STREAM_ADDRESS = /^play\/(.+)/i

/** What the user means by the text in the search box, which is also where links are pasted. */
export function interpretSearch(text: string): SearchIntent {
  if (text === '') return { type: 'home' }
  if (text.length < MIN_SEARCH_LENGTH) {
    return { type: 'refusal', message: 'Search query must be at least 3 characters long' }
  }

  const contentId = findStreamingId(text, 'detail')
  if (contentId) return { type: 'video', contentId }

  const pageId = findStreamingId(text, 'page')
  if (pageId) return { type: 'page', pageId }

  // Trimmed because the patterns for streams and for the scheme are anchored to the start, where a
  // pasted space would defeat them.
  const route = findPlayerRoute(text.trim())
  if (route) return { type: 'window', route }

  const videoId = findWebsiteVideoId(text)
  if (videoId) return { type: 'websiteVideo', videoId }

  const address = readShortLink(text.trim())
  if (address) return { type: 'shortLink', address }

  return /https?:\/\//.test(text)
    ? { type: 'refusal', message: "Ravelton doesn't recognize this URL yet" }
    : { type: 'search' }
}

/** The number in a link to that part of the streaming service's web site. */
function findStreamingId(text: string, part: 'detail' | 'page'): string | undefined {
  // Lower-casing lets a host typed in capitals match, and can't harm an id made of digits. From
  // f1tv.formula1.com/detail/1000/race the rest is 1000/race, which gives 1000. Without the host,
  // the rest is empty and nothing is found.
  const [, rest = ''] = text.toLowerCase().split(`${new URL(services.streaming).host}/${part}/`)
  return /^(\d+)\//.exec(rest)?.[1]
}

function findWebsiteVideoId(text: string): string | undefined {
  const host = new URL(services.sportWebsite).host.replace(/^www\./, '')
  const [, path = ''] = text.split(`${host}/`)
  return WEBSITE_VIDEO_PATH.exec(path)?.[1]
}

function findPlayerRoute(text: string): string | undefined {
  const videoId = findYouTubeId(text)
  if (videoId) return `/youtube/${encodePathSegment(videoId)}`

  const channel = TWITCH_LINK.exec(text)?.[1]
  if (channel) return `/twitch/${encodePathSegment(channel)}`

  const stream = STREAM_ADDRESS.exec(text)?.[1]
  // btoa throws on characters above U+00FF, so the address is first turned into its UTF-8 bytes,
  // one character per byte.
  if (stream) return `/play/${btoa(String.fromCharCode(...new TextEncoder().encode(stream)))}`

  return undefined
}

function findYouTubeId(text: string): string | undefined {
  const link = URL.parse(text.replace(/^(?:(?:https?:)?\/\/)?/i, 'https://'))
  if (!link || !YOUTUBE_HOST.test(link.host) || /\s/.test(text)) return undefined
  // The v parameter goes first: playlist?list=PLa1&v=a1_B-c gives a1_B-c, whereas without v the
  // path is just playlist, which the pattern rules out.
  const id = link.searchParams.get('v') ?? YOUTUBE_VIDEO_PATH.exec(link.pathname)?.[1]
  return /^[\w-]+/.exec(id ?? '')?.[0]
}

/** The whole address, when the text is a link whose host is the maker's short-link service. */
function readShortLink(text: string): string | undefined {
  const service = new URL(services.makerShortLinks)
  const withoutScheme = text.replace(/^https?:\/\//i, '')
  const link = URL.parse(withoutScheme === text ? `${service.protocol}//${text}` : text)
  // The leading dots make the comparison stop at a whole label: .eu.go.ravelton.example ends with
  // .go.ravelton.example, but .logo.ravelton.example doesn't.
  const isOurs = link && `.${link.host}`.endsWith(`.${service.host}`)
  // A bare host without a slash names no link, and so ends up as a search.
  return isOurs && withoutScheme.includes('/') ? link.href : undefined
}
