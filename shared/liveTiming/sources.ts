import { services } from '../services.ts'

export interface LiveTimingSource {
  readonly label: string
  readonly value: string
}

const { protocol, host } = new URL(services.liveTiming)

/** The sport's timing host, with its port if it has one. */
export const LIVETIMING_DEFAULT_DOMAIN = host

export const DEFAULT_LIVE_TIMING_SOURCE = `${timingOrigin()}/signalr`

export const LIVE_TIMING_SOURCES: readonly LiveTimingSource[] = [
  { label: 'Production', value: DEFAULT_LIVE_TIMING_SOURCE },
  { label: 'UAT', value: `${timingOrigin(`uat-${host}`)}/signalr` },
  { label: 'Development', value: `${timingOrigin(`dev-${host}`)}/signalr` },
  { label: 'Mock server', value: `${services.mockTimingHub}/signalr` },
]

export function timingOrigin(domain = LIVETIMING_DEFAULT_DOMAIN): string {
  return `${protocol}//${domain}`
}

/** The timing host and its pre-production variants. */
export const F1_LIVE_TIMING_HOSTS = ['', 'uat-', 'dev-', 'devaws-'].map((prefix) => prefix + host)

/** `candidate` is a URL's `host`: the port counts. */
export function isF1LiveTimingHost(candidate: string): boolean {
  return F1_LIVE_TIMING_HOSTS.includes(candidate.toLowerCase())
}

/** Whether the subscription token may be sent to an address: the sport's own, and not downgraded. */
export function mayReceiveSubscriptionToken(url: string): boolean {
  const parsed = URL.parse(url)
  return parsed?.protocol === protocol && isF1LiveTimingHost(parsed.host)
}

/** The host that keeps the archive of a hub. */
export function staticHostFromFeedSource(source: string | undefined): string | undefined {
  return URL.parse(source ?? '')?.host || undefined
}
