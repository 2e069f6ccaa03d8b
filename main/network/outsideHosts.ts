import { hostSet, originSet } from '../../shared/hostSet.ts'
import { F1_LIVE_TIMING_HOSTS } from '../../shared/liveTiming/sources.ts'
import { services } from '../../shared/services.ts'

const WEB = ['http', 'https']
const SECURE = ['https', 'wss']

// A name without a dot is this machine, whose other ports serve our own pages.
const sportDomains = services.sportWebDomain.includes('.') ? [`*.${services.sportWebDomain}`] : []

/** The hosts whose requests or answers are rewritten. Sets overlap: the rules say which comes first. */
export const outsideHosts = {
  timing: hostSet(SECURE, F1_LIVE_TIMING_HOSTS),
  video: hostSet(WEB, services.videoHosts),
  streaming: originSet(services.streaming),
  sportAPI: originSet(services.sportAPI),
  sport: hostSet(SECURE, sportDomains),
  documents: originSet(services.fiaWebsite),
  maker: hostSet([...WEB, 'ws', 'wss'], services.makerHosts),
  clips: hostSet(WEB, services.clipHosts),
  clipManifests: hostSet(WEB, services.clipManifestHosts),
  anonymousVideo: hostSet(['https'], services.anonymousVideoHosts),
  fiawecTiming: originSet(services.fiawecTimingAPI),
  nascarData: originSet(services.nascarDataCDN),
  nascar: hostSet(['https'], services.nascarHosts),
  rallyVideo: originSet(services.rallyVideoCDN),
}
