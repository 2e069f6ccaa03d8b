import { defaultUserAgent } from '../config/userAgent.ts'
import { services } from '../services.ts'
import { mayReceiveSubscriptionToken } from './sources.ts'

/** The timing service expects requests to come from the sport's own web page. */
export function browserRequestHeaders(userAgent = defaultUserAgent): Record<string, string> {
  return {
    'User-Agent': userAgent,
    Accept: '*/*',
    'Accept-Language': 'en-US,en;q=0.9',
    'Sec-Fetch-Dest': 'empty',
    'Sec-Fetch-Mode': 'cors',
    'Sec-Fetch-Site': 'same-site',
    Origin: services.sportWebsite,
    Referer: `${services.sportWebsite}/`,
  }
}

/** The subscription token as a credential; empty for any address but the sport's timing hosts. */
export function archiveAuthHeaders(url: string, token: string | undefined): Record<string, string> {
  return token && mayReceiveSubscriptionToken(url) ? { Authorization: `Bearer ${token}` } : {}
}
