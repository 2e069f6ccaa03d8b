/*
 * Signs in with a login and password by sending the requests that the provider's own page would
 * send. Five requests run in a fixed order, each fed by the ones before: the authorize page gives
 * the API root, policy and access token; the flow start gives the ids for the submit; the submit
 * gives a response and the address to post it to; that post redirects to an address with the code;
 * and the code is traded for the token. Cookies gather in one partition along the way, so runs
 * take turns and each starts with the partition cleared.
 */
import { net, type Session, session } from 'electron'
import { withDeadline } from '../../../shared/deadline.ts'
import { errorMessage } from '../../../shared/errors.ts'
import { IPCError } from '../../../shared/ipc/IPCError.ts'
import { encodePathSegment } from '../../../shared/pathSegment.ts'
import { createTaskQueue } from '../../../shared/taskQueue.ts'
import { globalConfig } from '../../config/store.ts'
import { ACCOUNT_REQUEST_TIMEOUT_MS, isOutage } from '../accountRequest.ts'
import { IDENTITY_REJECTED, invalidCredentialsFailure } from '../f1tv/failures.ts'
import {
  buildAuthorizeUrl,
  createPkcePair,
  exchangeF1IdentityCode,
  F1_IDENTITY,
  type PkcePair,
  parseResumeLocation,
} from './authorization.ts'
import {
  ACCEPT_JSON,
  ACCEPT_PAGE,
  FORM_CONTENT,
  requestIdentity,
  unexpectedReply,
  unreachable,
} from './request.ts'
import { type AuthorizePage, interpretSubmitResponse, parseAuthorizePage } from './signInPage.ts'

/**
 * This one list makes both the `Flow` type and the check in `startFlow`, so a name added here is
 * at once demanded of the reply.
 */
const FLOW_FIELDS = ['id', 'interactionId', 'connectionId', 'capabilityName'] as const
const FLOW_HEADERS = { accept: ACCEPT_JSON, 'content-type': 'application/json' }
type Flow = Readonly<Record<(typeof FLOW_FIELDS)[number], string>>

const UNSUPPORTED_STEP_MESSAGE =
  "F1's sign-in asked for an extra step Ravelton can't do yet. Sign in through the browser instead."

// Every run begins by clearing the partition that they share.
const inTurn = createTaskQueue()

/** Walks the provider's sign-in page without a window. Gives the subscription token, active or not. */
export function signInWithF1Identity(login: string, password: string): Promise<string> {
  // The task covers the token exchange too, so a second sign-in can't clear the cookies while the
  // first still needs them.
  return inTurn(async () => {
    // Without a `persist:` prefix, Electron keeps the partition in memory only.
    const partition = session.fromPartition('f1-identity-auth')
    await partition.clearStorageData()
    const pair = createPkcePair()

    const page = await loadAuthorizePage(partition, pair)
    const flow = await startFlow(partition, page)
    const { flowResponseUrl, dvResponse } = await submitForm(partition, page, flow, login, password)
    // Two different states are in play. `page.formState` is the provider's own, read from its
    // hidden form and handed back here; `pair.state` was made above and is checked against the
    // final address. Neither can stand in for the other.
    const address = await resume(partition, flowResponseUrl, { dvResponse, state: page.formState })

    const outcome = parseResumeLocation(address, pair.state)
    if (outcome.kind === 'error') throw unexpectedReply(`resume error ${outcome.error}`)
    if (outcome.kind !== 'code') throw unexpectedReply(`resume gave ${outcome.kind}`)
    return exchangeF1IdentityCode(partition, outcome.code, pair.verifier)
  })
}

async function loadAuthorizePage(partition: Session, pair: PkcePair): Promise<AuthorizePage> {
  const { ok, status, text } = await requestIdentity(partition, buildAuthorizeUrl(pair), {
    headers: { accept: ACCEPT_PAGE, 'accept-language': 'en-US,en;q=0.9' },
  })
  // Checked before parsing, or an error page would be logged as one that lacks its settings.
  if (!ok) throw unexpectedReply(`authorize returned ${status}`, status)
  return readReply(() => parseAuthorizePage(text))
}

async function startFlow(partition: Session, page: AuthorizePage): Promise<Flow> {
  // The policy id is the one that the page hands out, not `F1_IDENTITY.policyId`, which served
  // only to ask for the page.
  const url = `${page.apiRoot}/davinci/policy/${encodePathSegment(page.policyId)}/start`
  const { ok, status, body } = await requestIdentity(partition, url, {
    method: 'POST',
    headers: { ...FLOW_HEADERS, authorization: `Bearer ${page.accessToken}` },
    origin: F1_IDENTITY.issuer,
  })
  // A good status isn't enough: `submitForm` builds its address and body from these four fields,
  // so a reply that lacks one fails here.
  if (!ok || !FLOW_FIELDS.every((field) => body?.[field])) {
    throw unexpectedReply(`start returned ${status}`, status)
  }
  return body as Flow
}

async function submitForm(
  partition: Session,
  { apiRoot }: AuthorizePage,
  { id, interactionId, connectionId, capabilityName }: Flow,
  username: string,
  password: string,
) {
  const connection = `${apiRoot}/davinci/connections/${encodePathSegment(connectionId)}`
  const url = `${connection}/capabilities/${encodePathSegment(capabilityName)}`
  // `ok` is left aside because a 400 is a meaningful answer here: it is how a wrong password is
  // told.
  const { status, body } = await requestIdentity(partition, url, {
    method: 'POST',
    headers: { ...FLOW_HEADERS, interactionid: interactionId },
    origin: F1_IDENTITY.issuer,
    body: JSON.stringify({
      id,
      nextEvent: {
        constructType: 'skEvent',
        eventName: 'continue',
        params: [],
        eventType: 'post',
        postProcess: {},
      },
      parameters: { buttonType: 'form-submit', buttonValue: 'SIGNIN', username, password },
      eventName: 'continue',
      interactionId,
    }),
  })

  const outcome = readReply(() => interpretSubmitResponse(status, body))
  // Every case but success throws, so the caller can take `flowResponseUrl` and `dvResponse`
  // without a check.
  switch (outcome.kind) {
    case 'success':
      return outcome
    case 'invalid-credentials':
      throw invalidCredentialsFailure()
    case 'rejected':
      throw new IPCError(outcome.message, IDENTITY_REJECTED)
    case 'unsupported-screen':
      // A failing server's reply has no known form either and so lands in this case. Without this
      // check, the user would be told of an extra step that nobody asked for.
      if (isOutage(status)) throw unexpectedReply(`submit returned ${status}`, status)
      console.warn(
        `[f1-identity] unsupported step (status ${status}, screen "${outcome.nodeTitle ?? 'unknown'}")`,
      )
      throw new IPCError(UNSUPPORTED_STEP_MESSAGE, 'auth_f1_identity_unsupported_step')
  }
}

/** Posts the page's hidden form, and gives the address that the answer redirects to. */
async function resume(
  partition: Session,
  url: string,
  form: Record<string, string>,
): Promise<string> {
  const outcome = await withDeadline(ACCOUNT_REQUEST_TIMEOUT_MS, (signal) =>
    postWithoutRedirect(partition, url, form, signal),
  ).catch((error) => {
    throw unreachable('resume failed', error)
  })
  // An answer that isn't a redirect has no location. A plain page with status 200, say, is logged
  // as "resume returned 200".
  if (!outcome.location) throw unexpectedReply(`resume returned ${outcome.status}`, outcome.status)
  return outcome.location
}

// Electron's `fetch` can't tell where a redirect leads without following it.
function postWithoutRedirect(
  partition: Session,
  url: string,
  form: Record<string, string>,
  signal: AbortSignal,
): Promise<{ status: number; location?: string }> {
  return new Promise((resolve, reject) => {
    const request = net.request({
      url,
      method: 'POST',
      session: partition,
      credentials: 'include',
      redirect: 'manual',
      headers: {
        'user-agent': globalConfig.userAgent,
        'content-type': FORM_CONTENT,
        origin: F1_IDENTITY.issuer,
        accept: ACCEPT_PAGE,
      },
    })
    // Resolving comes before aborting, so that an error which the abort might raise finds the
    // promise already settled. The abort drops the rest of the exchange, as only the status and
    // location are wanted.
    function settle(status: number, location?: string): void {
      resolve({ status, location })
      request.abort()
    }
    // With `redirect: 'manual'`, Electron reports the target and goes there only if
    // `followRedirect` is called. The code in that address is thus read without loading the page.
    request.on('redirect', (status, _method, location) => settle(status, location))
    request.on('response', ({ statusCode }) => settle(statusCode))
    request.on('error', reject)
    signal.addEventListener('abort', () => request.abort())
    request.end(new URLSearchParams(form).toString())
  })
}

/** Why a reply can't be read is for the log; the user can do nothing with it. */
function readReply<Result>(read: () => Result): Result {
  // `read` must do its work synchronously: a promise that it returned would reject outside this
  // `try`.
  try {
    return read()
  } catch (error) {
    throw unexpectedReply(errorMessage(error))
  }
}
