/*
 * Puts the maker's service together: it opens the hosts, has each part add its routes to one
 * shared router, and gathers the addresses and control calls that the parts return. Transcriptions
 * come first because their upgrade handler is needed when the main host opens, and the short links
 * come before the releases, which need the web site's origin.
 */
import type { Frame } from '../frame/frame.ts'
import { deriveApiKey } from '../frame/secrets.ts'
import type { Programme } from '../programme.ts'
import type { Stage } from '../session/stage.ts'
import type { ImportedRecording } from '../timing/importedRecording.ts'
import { serveCircuits } from './circuits.ts'
import { startDiagnostics } from './diagnostics.ts'
import { serveMeetings } from './meetings.ts'
import { serveReleases } from './releases.ts'
import { serveRemoteConfig } from './remoteConfig.ts'
import { startShortLinks } from './shortLinks.ts'
import { serveTime } from './time.ts'
import { createTranscriptions } from './transcriptions.ts'
import { serveWatchParties } from './watchParties.ts'

/** Ravelton's own service, on a main host and a reserve host that can fail apart. */
export async function startMaker(
  frame: Frame,
  stage: Stage,
  programme: Programme,
  preferredPort?: number,
  imported?: ImportedRecording,
) {
  const { onUpgrade, calls: transcriptionCalls } = createTranscriptions(stage)
  const { origin, routes } = await frame.listen('maker', { cors: true, preferredPort, onUpgrade })
  const reserve = await frame.listen('makerReserve', { cors: true })
  // Both hosts run the same handlers on the same state. Routes added to the router later count
  // here too, since Express looks them up for each request.
  reserve.routes.use(routes)

  const sites = await startShortLinks(frame)
  const diagnostics = await startDiagnostics(frame)
  const remoteConfig = serveRemoteConfig(routes, frame.secrets)
  const staffSecret = deriveApiKey(frame.secrets, 'staff secret')
  serveCircuits(routes, programme, imported)

  // serveReleases and serveMeetings add their routes while this object is being built, so their
  // calls are more than a collection of results.
  return {
    routes,
    services: {
      ...sites,
      ...diagnostics.services,
      f1rvAPIEndpoint: origin,
      authoritativeHostnames: [reserve.origin],
      makerHosts: [new URL(reserve.origin).host],
      devOtaKeys: remoteConfig.devOtaKeys,
    },
    calls: {
      ...remoteConfig.calls,
      ...diagnostics.calls,
      ...serveTime(routes),
      ...transcriptionCalls,
      ...serveWatchParties(routes),
      ...serveReleases(routes, sites.makerWebsite),
      ...serveMeetings(routes, programme, staffSecret),
      /** The value of the setting `f1rvAPISecret` with which sync offsets can be saved. */
      getStaffSecret: () => staffSecret,
    },
  }
}
