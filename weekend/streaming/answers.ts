/*
 * Builds the envelopes in which the streaming routes answer, and makes the checks that a handler
 * runs before it does any work. Each check either returns what the handler needs or throws a
 * `Refusal` that carries a failure envelope, so callers need no test for a missing value.
 */
import type { Request } from 'express'
import type { Account } from '../accounts/accounts.ts'
import type { Tokens } from '../accounts/tokens.ts'
import { Refusal } from '../frame/listen.ts'
import type { Catalogue, Video } from './catalogue.ts'

export function success(resultObj: object) {
  return { resultCode: 'OK', message: '200', errorDescription: '', resultObj }
}

export function failure(errorDescription: string, message: string) {
  return { resultCode: 'KO', message, errorDescription, resultObj: {} }
}

const TOKEN_HEADERS = { subscription: 'ascendontoken', entitlement: 'entitlementtoken' }

export function requireAccount(
  request: Request,
  tokens: Tokens,
  kind: keyof typeof TOKEN_HEADERS,
): Account {
  const header = TOKEN_HEADERS[kind]
  const account = tokens.check(kind, request.get(header))
  if (!account) throw new Refusal(401, failure('ACN_2001', `Missing, wrong or expired ${header}`))
  return account
}

export function requireVideo({ videos }: Catalogue, id: unknown): Video {
  // Both ids are compared as text, so 1000009233 is found whether it arrives as a JSON number or
  // as a string.
  const video = videos.find(({ contentId }) => String(contentId) === String(id))
  if (!video) throw new Refusal(404, failure('ACN_3060', `ContentId - ${id} not found`))
  return video
}

/** What "x-f1-device-info" must begin with. */
export const DEVICE_INFO = { 'x-f1-device-info': /^device=\w+;/ }
