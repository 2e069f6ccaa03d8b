import { net } from 'electron'
import { errorMessage } from '../../../shared/errors.ts'
import { IPCError } from '../../../shared/ipc/IPCError.ts'
import { isRecord } from '../../../shared/records.ts'
import { redactValue } from '../../../shared/redaction/redactValue.ts'
import { services } from '../../../shared/services.ts'
import {
  failureOfStatus,
  fetchAccountReply,
  requireAccountSetting,
  UNEXPECTED_REPLY_MESSAGE,
  UNREACHABLE_MESSAGE,
  UnansweredError,
} from '../accountRequest.ts'
import { invalidCredentialsFailure } from './failures.ts'

export interface Subscriber {
  readonly Email?: string
  readonly Login?: string
  readonly FirstName?: string
  readonly LastName?: string
}

export interface SubscriberReply {
  readonly data?: { readonly subscriptionToken?: string; readonly subscriptionStatus?: string }
  readonly Subscriber?: Subscriber
}

const INVALID_CREDENTIALS_FAULT = 117

/** Read when a request is made, since an installation may lack some and still start. */
const F1_AUTH_CONSTANTS = {
  get CSGApi() {
    return requireAccountSetting('accountSessionService')
  },
  get apiURL() {
    return `${services.sportAPI}/v1/account`
  },
  get apikey() {
    return requireAccountSetting('accountAPIKey')
  },
  get systemId() {
    return requireAccountSetting('accountSystemId')
  },
  get distributionChannel() {
    return requireAccountSetting('accountDistributionChannel')
  },
}

export async function createSession(login: string, password: string): Promise<SubscriberReply> {
  const reply = await post(
    `${F1_AUTH_CONSTANTS.CSGApi}/Subscriber/CreateSession`,
    { headers: sessionHeaders(), body: JSON.stringify({ Login: login, Password: password }) },
    { message: 'Failed to create session', code: 'auth_create_session_failed' },
  )
  if (isRecord(reply.Fault) && reply.Fault.Code === INVALID_CREDENTIALS_FAULT) {
    throw invalidCredentialsFailure()
  }
  if (!reply.SessionId) {
    throw new IPCError(
      'Failed to create session, no session id',
      'auth_create_session_no_sessionid',
    )
  }
  return retrieveSubscriber(String(reply.SessionId))
}

export async function refreshSession(sessionToken: string): Promise<SubscriberReply> {
  const reply = await post(
    `${F1_AUTH_CONSTANTS.CSGApi}/Subscriber/RefreshSession`,
    {
      headers: { ...sessionHeaders(), 'cd-sessionid': sessionToken },
      body: JSON.stringify({ RequireAuthenticatedSession: true }),
    },
    { message: 'Failed to refresh session', code: 'auth_token_refresh_failed' },
  )
  if (!reply.SessionId) {
    throw new IPCError(
      'Failed to refresh session, no session id',
      'auth_token_refresh_no_sessionid',
    )
  }
  return retrieveSubscriber(String(reply.SessionId))
}

function retrieveSubscriber(sessionToken: string): Promise<SubscriberReply> {
  const headers = {
    ...commonHeaders(),
    'cd-sessionid': sessionToken,
    apikey: F1_AUTH_CONSTANTS.apikey,
    ordersubmitted: 'true',
    'content-type': 'application/json',
  }
  return post(
    `${F1_AUTH_CONSTANTS.apiURL}/Subscriber/RetrieveSubscriber`,
    { headers },
    { message: 'Failed to retrieve subscriber', code: 'auth_token_retrieve_failed' },
  )
}

async function post(
  url: string,
  init: RequestInit,
  failure: { message: string; code: string },
): Promise<Record<string, unknown>> {
  const { status, text, body } = await fetchAccountReply(net, url, {
    ...init,
    method: 'POST',
  }).catch((error) => {
    console.warn(`[f1tv-auth] ${failure.message}: ${errorMessage(error)}`)
    throw new UnansweredError(UNREACHABLE_MESSAGE, failure.code)
  })
  if (status !== 200) {
    const message = `${failure.message}, status ${status}: ${redactValue(text.trim())}`
    throw failureOfStatus(status, message, failure.code)
  }
  // A hotel's network answers every request with its own page.
  if (!body) throw new UnansweredError(UNEXPECTED_REPLY_MESSAGE, failure.code)
  return body
}

function commonHeaders(): Record<string, string> {
  return {
    accept: 'application/json, text/javascript, */*; q=0.01',
    'accept-language': 'en-US,en;q=0.9',
    'cache-control': 'no-cache',
    pragma: 'no-cache',
    'cd-language': 'en-GB',
    'cd-systemid': F1_AUTH_CONSTANTS.systemId,
  }
}

function sessionHeaders(): Record<string, string> {
  return {
    ...commonHeaders(),
    'cd-devicetype': '2',
    'cd-distributionchannel': F1_AUTH_CONSTANTS.distributionChannel,
    'content-type': 'application/json; charset=UTF-8',
  }
}
