/*
 * Serves sign-in sessions on one origin and subscriber data on another. A login yields a session
 * id, which the client sends as a header to renew the session or to trade it for the subscriber
 * and a subscription token. The keys that the routes demand are derived from the weekend's secrets
 * and returned with the origins, so a client has to be configured with that result.
 */
import express, { type Request } from 'express'
import { JSON_TYPE, requireFields, requireHeaders } from '../frame/checks.ts'
import type { Frame } from '../frame/frame.ts'
import { Refusal } from '../frame/listen.ts'
import { deriveApiKey, deriveUuid } from '../frame/secrets.ts'
import type { Account } from './accounts.ts'
import type { Tokens } from './tokens.ts'

const INVALID_CREDENTIALS = { Fault: { Code: 117, Message: 'Invalid login or password.' } }
const INVALID_SESSION = { Fault: { Code: 5, Message: 'The session is not valid or has expired.' } }

/** The country in which the sport's services see the user. */
export interface UserLocation {
  countryCodeAlpha2: string
  countryCodeAlpha3: string
}

/** Sessions from a login and a password, their renewal, and the subscriber behind a session. */
export async function startAccountService(frame: Frame, tokens: Tokens, location: UserLocation) {
  const sessions = await frame.listen('accountSession', { tls: true })
  const api = await frame.listen('sportAPI', { tls: true, cors: true })

  const apiKey = deriveApiKey(frame.secrets, 'account API key')
  const systemId = deriveUuid(frame.secrets, 'account system id')
  const channel = deriveUuid(frame.secrets, 'account distribution channel')
  const headers = { 'content-type': JSON_TYPE, 'cd-systemid': systemId, 'cd-language': 'en-GB' }
  // The session routes ask for these two on top of the common headers; the subscriber route
  // doesn't.
  const sessionHeaders = { ...headers, 'cd-devicetype': '2', 'cd-distributionchannel': channel }

  // Checks for a token of the kind `session`, so a subscription token in this header is refused
  // with 401 as well.
  function requireSession(request: Request): Account {
    const account = tokens.check('session', request.get('cd-sessionid'))
    if (!account) throw new Refusal(401, INVALID_SESSION)
    return account
  }

  sessions.routes.post('/Subscriber/CreateSession', express.json(), (request, response) => {
    requireHeaders(request, sessionHeaders)
    // The pattern matches any text, so no format is demanded; whether the pair is right is decided
    // below.
    requireFields(request.body, { Login: /^/, Password: /^/ })
    const account = tokens.checkPassword(request.body.Login, request.body.Password)
    // A wrong password is a fault inside a successful answer.
    response.json(account ? { SessionId: tokens.issue('session', account) } : INVALID_CREDENTIALS)
  })

  sessions.routes.post('/Subscriber/RefreshSession', express.json(), (request, response) => {
    requireHeaders(request, sessionHeaders)
    // Only the boolean `true` passes: an absent body, an absent field or the text "true" gives
    // 400, before the session is looked at.
    if (request.body?.RequireAuthenticatedSession !== true) {
      throw new Refusal(400, { error: 'Only authenticated sessions can be refreshed' })
    }
    response.json({ SessionId: tokens.issue('session', requireSession(request)) })
  })

  api.routes.post('/v1/account/Subscriber/RetrieveSubscriber', (request, response) => {
    // The key comes first and has its own status, so a request with a wrong key and missing
    // headers gets 401.
    requireHeaders(request, { apikey: apiKey }, 401)
    requireHeaders(request, { ...headers, ordersubmitted: 'true' })
    const account = requireSession(request)
    response.json({
      Subscriber: {
        Id: Number(account.subscriberId),
        Email: account.login,
        Login: account.login,
        FirstName: account.firstName,
        LastName: account.lastName,
        HomeCountry: account.country,
      },
      data: {
        subscriptionStatus: account.status,
        subscriptionToken: tokens.issue('subscription', account),
      },
    })
  })

  // The object is read at each request, so a change that the caller makes to it shows in the next
  // answer.
  api.routes.get('/whereami', (_request, response) => response.json(location))

  return {
    sportAPI: api.origin,
    accountSessionService: sessions.origin,
    accountAPIKey: apiKey,
    accountSystemId: systemId,
    accountDistributionChannel: channel,
  }
}
