import type { Services } from '../shared/services.ts'
import type { Frame } from './frame/frame.ts'

/** Answers 404 for what the weekend doesn't play, so that no request leaves this machine. */
export async function startUnplayed(frame: Frame): Promise<Services> {
  const { origin } = await frame.listen('unplayed', { cors: true })
  return {
    f1rvAPIEndpoint: origin,
    authoritativeHostnames: [origin],
    diagnosticsBaseURL: `${origin}/diagnostics/`,
    liveTimingRelayBaseURL: `${origin}/relay`,
    f1LivetimingProxyBaseURL: `${origin}/static/`,
    makerWebsite: origin,
    makerShortLinks: origin,
    mockTimingHub: origin,
    sportWebDomain: 'localhost',
    sportWebsite: origin,
    sportAPI: origin,
    accountSite: origin,
    liveTiming: origin,
    streaming: origin,
    videoHosts: [],
    analyticsTagLoader: `${origin}/analytics`,
  }
}
