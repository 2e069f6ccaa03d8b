// A sign-in that the user's own browser hands over, through the local API or inside a deep link.

import { ACTIVE_STATUS, type SubscriptionTokenPayload } from '../../../shared/f1tv/tokens.ts'
import type { Remover } from '../../../shared/remover.ts'
import { showError, showMessageBox } from '../../windows/messageBox.ts'
import { signInWithToken } from './account.ts'
import { findSubscriptionToken, getSubscriptionTokenFromCookie, LOGIN_SESSION } from './cookies.ts'
import { maybeRenewSubscriptionToken } from './renewal.ts'
import { decodeSubscriptionToken } from './subscriptionToken.ts'
import { NOT_ACTIVE_DIALOG } from './windowSignIn.ts'

/** A refused sign-in. `status` and the message are for the caller, and `show` tells the user. */
export class DeliveryError extends Error {
  override readonly name = 'DeliveryError'
  readonly status: number
  readonly show: () => void

  constructor(status: number, message: string, show: () => void) {
    super(message)
    this.status = status
    this.show = show
  }
}

const listeners = new Set<() => void>()
let pendingNonce: string | undefined

/** Only the latest handshake can complete. Its nonce stays valid until the next replaces it. */
export function setNonce(nonce: string): void {
  pendingNonce = nonce
}

export function getNonce(): string | undefined {
  return pendingNonce
}

export function onDeliveredSignIn(listener: () => void): Remover {
  listeners.add(listener)
  return () => void listeners.delete(listener)
}

export function showSignInFailure(reason: string): void {
  showError('Failed to sign in', `Failed to sign in using your F1TV® account: ${reason}`)
}

/** The token in the text of a Cookie header, if it is fit to replace the stored one. */
export function readDeliveredToken(cookieText: string): string {
  const pairs = cookieText.split(';').map((pair) => pair.trim().split('='))
  const [name, value = ''] = pairs.find(([name]) => name === LOGIN_SESSION) ?? []
  if (!name) {
    throw new DeliveryError(400, 'No login-session cookie found', () =>
      showSignInFailure('no login session cookie found'),
    )
  }

  const token = readCookieValue(value)
  const payload = tryToDecode(token)
  if (!token || !payload) {
    throw new DeliveryError(400, 'No subscriptionToken found in login-session cookie', () =>
      showSignInFailure(
        "no subscriptionToken found, make sure you're signed in before executing this command",
      ),
    )
  }
  if (payload.SubscriptionStatus !== ACTIVE_STATUS) {
    throw new DeliveryError(
      400,
      'Subscription not active',
      () => void showMessageBox(NOT_ACTIVE_DIALOG),
    )
  }
  return token
}

/** Whether signing in with that token would sign another subscriber out. */
export async function isAnotherSubscriberSignedIn(token: string): Promise<boolean> {
  const stored = tryToDecode(await findSubscriptionToken())
  if (!stored) return false
  return !stored.SubscriberId || stored.SubscriberId !== tryToDecode(token)?.SubscriberId
}

/** Stores the token and renews it if it is a day old. It stays stored when the renewal fails. */
export async function signInWithDeliveredToken(token: string): Promise<void> {
  await signInWithToken(token)
  // Another renewal may be running, which leaves this token alone: the next reader will renew it.
  await maybeRenewSubscriptionToken()
  if (!(await findSubscriptionToken()) || (await isAnotherSubscriberSignedIn(token))) {
    throw new DeliveryError(500, 'Failed to renew token', () =>
      showSignInFailure('failed to renew token'),
    )
  }
  for (const listener of listeners) listener()
}

function readCookieValue(value: string): string | undefined {
  try {
    return getSubscriptionTokenFromCookie({ name: LOGIN_SESSION, value })
  } catch {
    // The parser's own message quotes the cookie, which mustn't reach the log.
    throw new Error("The login-session cookie isn't percent-encoded JSON with a data object")
  }
}

function tryToDecode(token: string | undefined): SubscriptionTokenPayload | undefined {
  try {
    return token ? decodeSubscriptionToken(token) : undefined
  } catch {
    return undefined
  }
}
