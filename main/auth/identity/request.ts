import type { Session } from 'electron'
import { errorMessage } from '../../../shared/errors.ts'
import type { IPCError } from '../../../shared/ipc/IPCError.ts'
import type { Remover } from '../../../shared/remover.ts'
import { globalConfig } from '../../config/store.ts'
import {
  type AccountReply,
  failureOfStatus,
  fetchAccountReply,
  UNEXPECTED_REPLY_MESSAGE,
  UNREACHABLE_MESSAGE,
  UnansweredError,
} from '../accountRequest.ts'

export const IDENTITY_FAILED = 'auth_f1_identity_failed'

export const ACCEPT_JSON = 'application/json, text/plain, */*'
export const ACCEPT_PAGE = 'text/html,application/xhtml+xml,application/xml;q=0.9,*/*;q=0.8'
export const FORM_CONTENT = 'application/x-www-form-urlencoded'

interface IdentityRequest {
  readonly method?: string
  readonly headers: Record<string, string>
  readonly body?: string
  /** The site whose page would make the request. */
  readonly origin?: string
}

/**
 * A request to the identity provider as its own pages would make it, cookies included. A partition
 * makes one at a time.
 */
export async function requestIdentity(
  partition: Session,
  url: string,
  { origin, ...init }: IdentityRequest,
): Promise<AccountReply> {
  const headers = { 'user-agent': globalConfig.userAgent, ...init.headers }
  const removeRule = origin ? sendFrom(origin, partition, url) : undefined
  try {
    return await fetchAccountReply(partition, url, { ...init, headers, credentials: 'include' })
  } catch (error) {
    throw unreachable('request failed', error)
  } finally {
    removeRule?.()
  }
}

/** Logs the cause and gives the failure that the user is shown. */
export function unreachable(what: string, cause: unknown): IPCError {
  console.warn(`[f1-identity] ${what}: ${errorMessage(cause)}`)
  return new UnansweredError(UNREACHABLE_MESSAGE, IDENTITY_FAILED)
}

/** Logs the reason and gives the failure that the user is shown. */
export function unexpectedReply(reason: string, status = 200): IPCError {
  console.warn(`[f1-identity] ${reason}`)
  return failureOfStatus(status, UNEXPECTED_REPLY_MESSAGE, IDENTITY_FAILED)
}

/** Sets the origin on the wire, since Electron may hold a `fetch` that names a foreign one to CORS. */
function sendFrom(origin: string, { webRequest }: Session, url: string): Remover {
  const filter = { urls: [url] }
  webRequest.onBeforeSendHeaders(filter, ({ requestHeaders }, answer) =>
    answer({ requestHeaders: { ...requestHeaders, Origin: origin } }),
  )
  return () => webRequest.onBeforeSendHeaders(filter, null)
}
