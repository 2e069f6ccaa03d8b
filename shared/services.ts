/**
 * Every outside address, and the keys and ids that outside services hand out.
 *
 * Addresses have no trailing slash unless their comment says so. A field without a value belongs to
 * a service that isn't set up; `requireService` turns that into a failure that names it.
 */
export interface Services {
  // The maker's services. The first five are the defaults of the settings of the same names.
  readonly f1rvAPIEndpoint: string
  readonly authoritativeHostnames: readonly string[]
  /** Ends with "/". */
  readonly diagnosticsBaseURL: string
  readonly liveTimingRelayBaseURL: string
  /** Ends with "/static/". */
  readonly f1LivetimingProxyBaseURL: string
  readonly makerWebsite: string
  readonly makerShortLinks: string
  readonly mockTimingHub: string
  /** Hosts to which pages' requests name the application. Written like `videoHosts`. */
  readonly makerHosts: readonly string[]
  /** Public keys that may sign the remote configuration. A packaged build ignores them. */
  readonly devOtaKeys?: Readonly<Record<'ml-dsa-65' | 'ed25519', readonly SigningKey[]>>

  // The sport's sites and accounts.
  /** The domain of the sign-in cookies: a host name, without scheme or port. */
  readonly sportWebDomain: string
  readonly sportWebsite: string
  readonly sportAPI: string
  readonly accountSite: string
  readonly accountSessionService?: string
  readonly accountAPIKey?: string
  readonly accountSystemId?: string
  readonly accountDistributionChannel?: string
  readonly consentService?: string
  readonly identityIssuer?: string
  readonly identityClientId?: string
  readonly identityPolicyId?: string

  // Timing and video.
  /** Origin of the timing hub and the timing archive. */
  readonly liveTiming: string
  /** Base address of the provider of FIA WEC timing: its REST API and its hub. */
  readonly fiawecTimingAPI?: string
  /** Base address of IndyCar's mobile CDN, which names its realtime service and its onboards. */
  readonly indycarMobileCDN?: string
  /** Origin of the streaming service's web site and of its content API. */
  readonly streaming: string
  /** Hosts, with their ports, that deliver video; "*." stands for every host of a domain. */
  readonly videoHosts: readonly string[]
  /** How the names of the streaming service's own video hosts begin. */
  readonly videoHostPrefix?: string
  /** By the name of a delivery network, a piece of the addresses that it serves. */
  readonly videoCdnMarkers?: Readonly<Partial<Record<CdnType, string>>>
  readonly f1tvMediaAPIKey?: string
  /** The staff's local proxy, which is given a stream's address behind this one. Ends with "/". */
  readonly developmentProxy?: string
  /** A Driver of the Day poll service that speaks the protocol of docs/radio-and-poll.md. */
  readonly dotdAPI?: string
  /** The radio station's stream (the default of the setting of that name), station list and logo. */
  readonly gpRadioStreamUrl?: string
  readonly gpRadioStationList?: string
  readonly gpRadioLogo?: string
  /** Pages of this host and its subdomains open inside the application, for signing in to chat. */
  readonly twitchWebsite: string
  readonly twitchEmbedScript: string
  readonly youtubeEmbedScript: string

  // The videos of the sport's website, and the official documents.
  /** Lists and describes the videos. It wants the setting `f1tvMediaAPIKey`. */
  readonly videoAssetsAPI?: string
  /** Names each video's streams. Its host also belongs in `clipHosts`. */
  readonly clipPlaybackAPI?: string
  readonly clipAccountId?: string
  readonly clipPolicyKey?: string
  /** The origin that serves each document of `fiaWebsite` under the same path and query. */
  readonly fiaDocumentMirror: string

  // Sites and media hosts whose requests need headers of their own. Lists are written like `videoHosts`.
  /** Serves the governing body's documents. */
  readonly fiaWebsite?: string
  /** The platform of the sport's video clips: its playback API, manifest host and media host. */
  readonly clipHosts?: readonly string[]
  /** Every host of that platform's manifest domain. */
  readonly clipManifestHosts?: readonly string[]
  /** A video platform that wants neither referrer nor cookies. */
  readonly anonymousVideoHosts?: readonly string[]
  readonly nascarWebsite?: string
  readonly nascarDataCDN?: string
  readonly nascarHosts?: readonly string[]
  readonly rallyWebsite?: string
  readonly rallyVideoCDN?: string

  // Pages that the navigation links to.
  readonly chromeDownloadPage: string
  readonly fiawecOfficialTiming: string
  /** A public live DASH stream for trying the player. */
  readonly dashTestStream: string

  // The other series' video sites, and the platform that both run on.
  readonly indycarVideoSite?: string
  readonly fiawecVideoSite?: string
  readonly stayLiveAPI?: string
  readonly stayLiveOAuth?: string

  // Usage events.
  readonly analyticsTagLoader: string
  readonly analyticsMeasurementId?: string
}

export type CdnType = 'cloudfront' | 'cloudfront-fer' | 'fastly' | 'fastly-fer' | 'akamai'

export interface SigningKey {
  readonly keyid: string
  /** Base64. */
  readonly publicKey: string
}

/**
 * Holds the JSON text of the fields that replace the built-in ones: an environment variable in the
 * main process and the engine, a global that the local server writes into the document in pages.
 */
export const SERVICES_VARIABLE = 'RV_SERVICES'
/** Names, as a JSON list, the command that started the application together with its services. */
export const START_COMMAND_VARIABLE = 'RV_START_COMMAND'

/** Where `npm run weekend` plays the maker's service while that port is free. */
export const LOCAL_MAKER_PORT = 10100

const BUILT_IN_SERVICES: Services = {
  f1rvAPIEndpoint: 'https://api.ravelton.example',
  authoritativeHostnames: [
    'https://api.ravelton.example',
    'https://api.eu.ravelton.example',
    'https://api.us.ravelton.example',
    'https://api.asia.ravelton.example',
    'https://api.fallback.ravelton.example',
    'https://api.reserve.ravelton.example',
    `http://localhost:${LOCAL_MAKER_PORT}`,
  ],
  diagnosticsBaseURL: 'https://diagnostics.ravelton.example/',
  liveTimingRelayBaseURL: 'https://relay.ravelton.example',
  f1LivetimingProxyBaseURL: 'https://mirror.ravelton.example/static/',
  makerWebsite: 'https://ravelton.example',
  makerShortLinks: 'https://go.ravelton.example',
  mockTimingHub: 'https://timing.dev.ravelton.example',
  makerHosts: [
    '*.eu.ravelton.example',
    '*.us.ravelton.example',
    '*.asia.ravelton.example',
    '*.dev.ravelton.example',
  ],

  sportWebDomain: 'formula1.com',
  sportWebsite: 'https://www.formula1.com',
  sportAPI: 'https://api.formula1.com',
  accountSite: 'https://account.formula1.com',

  liveTiming: 'https://livetiming.formula1.com',
  streaming: 'https://f1tv.formula1.com',
  videoHosts: ['*.akamaized.net'],
  videoHostPrefix: 'ott-video',
  videoCdnMarkers: { akamai: 'akamaized.net' },
  developmentProxy: 'http://localhost:3030/',
  twitchWebsite: 'https://twitch.tv',
  twitchEmbedScript: 'https://embed.twitch.tv/embed/v1.js',
  youtubeEmbedScript: 'https://www.youtube.com/iframe_api',

  fiaDocumentMirror: 'https://documents.ravelton.example',

  fiaWebsite: 'https://www.fia.com',
  nascarWebsite: 'https://www.nascar.com',
  nascarDataCDN: 'https://cf.nascar.com',
  nascarHosts: ['*.nascar.com'],
  rallyWebsite: 'https://www.wrc.com',

  chromeDownloadPage: 'https://www.google.com/chrome',
  fiawecOfficialTiming: 'https://live.fiawec.com',
  dashTestStream: 'https://livesim2.dashif.org/livesim2/testpic_2s/Manifest.mpd',

  analyticsTagLoader: 'https://www.googletagmanager.com/gtag/js',
}

export const services: Services = { ...BUILT_IN_SERVICES, ...readReplacements() }

/** The value of a field that may be unset, or a failure that says what to set. */
export function requireService<Name extends keyof Services>(
  name: Name,
): NonNullable<Services[Name]> {
  const value = services[name]
  if (!value)
    throw new Error(`"${name}" isn't set up on this installation (see ${SERVICES_VARIABLE}).`)
  return value
}

function readReplacements(): Partial<Services> {
  type Holder = { [SERVICES_VARIABLE]?: string }
  const scope = globalThis as Holder & { process?: { env?: Holder } }
  const text = scope[SERVICES_VARIABLE] ?? scope.process?.env?.[SERVICES_VARIABLE]
  return text ? JSON.parse(text) : {}
}
