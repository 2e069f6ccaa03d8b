/*
 * Declares which deep links the application understands, as a table that pairs a host and a path
 * pattern with the handler to call. The router takes the first entry that fits and passes on the
 * link together with the pattern's match. Order therefore matters: `/troubleshooting` is anchored
 * at its start only, and would swallow the Discord links if it stood before them.
 */
import { TIMING_PANELS } from '../../shared/timingPanels.ts'
import { handleAddLiveTimingLayout, handlePatchConfig } from './configLinks.ts'
import { handleAuthenticationRequest } from './consentLink.ts'
import { handleOpenF1TVContent, handleOpenF1TVPage } from './f1tvLinks.ts'
import { handleResetWidevineAndRestart } from './resetLink.ts'
import {
  handleOpenDiscordTroubleshooting,
  handleOpenIndycarContent,
  handleOpenLivetimingDeprecated,
  handleOpenSettings,
  handleOpenTroubleshooting,
  handleOpenWhitelisted,
} from './screenLinks.ts'
import { handleF1TVSignInByCookie, handleF1TVSignInByHandshake } from './signInLinks.ts'
import { handleHostWatchParty, handleJoinWatchParty } from './watchPartyLinks.ts'

/**
 * Patterns must not carry the `g` flag. The router calls `test` and then `exec` on the same
 * object, and a global pattern would resume behind the first match, find nothing, and leave the
 * link without a route.
 */
export interface DeepLinkRoute {
  /** Compared exactly, letter case included. */
  readonly host: string
  /** Is matched against the path, without the query. */
  readonly match: RegExp
  /**
   * Handlers pick named groups such as `pageId` out of the match. The compiler doesn't tie the two
   * together, so a group renamed in the pattern alone arrives as undefined. The router awaits the
   * result and logs whatever is thrown.
   */
  readonly handler: (link: URL, match: RegExpExecArray) => void | Promise<void>
}

/**
 * These are pieces of one regular expression, not plain paths: joined by `|` and anchored at both
 * ends, each has to cover the whole path. `/live-timing/map` passes, `/live-timing/map/more`
 * doesn't. Special characters in a panel's route would count as syntax.
 */
const TIMING_PATHS = [
  '/live-timing/?',
  ...TIMING_PANELS.filter(({ opensByLink }) => opensByLink).map(({ route }) => route),
  '/live-timing/tire-chart',
  '/live-timing/map-editor',
  '/live-timing/replay/.*',
]

/** The routes of the page application that anybody's link may open in a window. */
const WHITELISTED_PATHS = [
  new RegExp(`^(${TIMING_PATHS.join('|')})$`, 'i'),
  /^\/fia\/documents\/\d{4}$/i,
  /^\/f1\/videos\/\d+$/i,
  /^\/twitch\/\w+$/i,
  /^\/youtube\/[\w-]+$/i,
  /^\/nascar\/live-timing\//i,
  /^\/(play|play-src|player|player-v2)\//i,
]

/** The first match wins. */
export const DEEP_LINK_ROUTES: readonly DeepLinkRoute[] = [
  route('auth', /^\/request\/subscriptions/i, handleAuthenticationRequest),
  route('f1tv', /^\/signin\/by-cookie/i, handleF1TVSignInByCookie),
  route('f1tv', /^\/signin\/by-handshake/i, handleF1TVSignInByHandshake),
  route('f1tv', /^\/page\/(?<pageId>\d+)/i, handleOpenF1TVPage),
  route('f1tv', /^\/detail\/(?<contentId>\d+)/i, handleOpenF1TVContent),

  route('indycar', /^(?<path>\/video\/(?<handle>.*))/i, handleOpenIndycarContent),
  route('indycar', /^(?<path>\/livestream\/(?<handle>.*))/i, handleOpenIndycarContent),

  route('app', /^\/troubleshooting\/discord\/(?<code>.*)/i, handleOpenDiscordTroubleshooting),
  route('app', /^\/troubleshooting/i, handleOpenTroubleshooting),
  route('app', /^\/config\/patch/i, handlePatchConfig),
  route('app', /^\/config\/add-live-timing-layout/i, handleAddLiveTimingLayout),
  route('app', /^\/reset-widevine/i, handleResetWidevineAndRestart),
  route('app', /^\/settings/i, handleOpenSettings),
  route('app', /^\/livetiming$/i, handleOpenLivetimingDeprecated),
  ...WHITELISTED_PATHS.map((path) => route('app', path, handleOpenWhitelisted)),

  route('watch-party', /^\/join\/(?<publicKey>.+)/i, handleJoinWatchParty),
  route('watch-party', /^\/host\/(?<publicKey>.+)\/(?<privateKey>.+)/i, handleHostWatchParty),
]

function route(host: string, match: RegExp, handler: DeepLinkRoute['handler']): DeepLinkRoute {
  return { host, match, handler }
}
