// A browser hands its sign-in over in two requests, after a deep link has brought the nonce.

import type { RequestHandler } from 'express'
import { services } from '../../../shared/services.ts'
import {
  DeliveryError,
  getNonce,
  readDeliveredToken,
  signInWithDeliveredToken,
} from '../../auth/f1tv/deliveredSignIn.ts'
import { APIError, jsonRoute } from './answers.ts'

/**
 * The last entry is how a socket that serves both IPv4 and IPv6 reports an IPv4 loopback caller.
 */
const LOOPBACK_ADDRESSES: readonly unknown[] = ['127.0.0.1', '::1', '::ffff:127.0.0.1']
const EXTENSION_ORIGIN = /^[a-z-]+-extension:\/\//

/**
 * Has to run ahead of the handshake's handlers, which don't check the caller themselves. A request
 * without an Origin header, as programs other than browsers send, passes the second test.
 */
export const refuseForeignCallers: RequestHandler = ({ socket, headers }, _response, next) => {
  if (!LOOPBACK_ADDRESSES.includes(socket.remoteAddress)) {
    throw new APIError('The handshake only answers programs on this computer', 403)
  }
  if (headers.origin !== undefined && !isTrustedOrigin(headers.origin)) {
    throw new APIError("The handshake doesn't answer this web site", 403)
  }
  next()
}

export const f1tvAuthInit = jsonRoute(() => ({ nonce: getNonce() }))

export const f1tvAuthComplete: RequestHandler = async ({ body }, response) => {
  function refuse(status: number, error: string): void {
    console.error(`[f1tv-auth] ${error}`)
    response.status(status).json({ error })
  }

  // Express 5 leaves body undefined when nothing was parsed; the request then fails the nonce
  // test.
  const { nonce, cookie } = body ?? {}
  // The first test matters while no nonce is set: a missing nonce could otherwise equal the unset
  // one.
  if (!getNonce() || nonce !== getNonce()) return refuse(403, 'Invalid nonce')
  if (!cookie || typeof cookie !== 'string') return refuse(400, 'No cookies provided')
  try {
    await signInWithDeliveredToken(readDeliveredToken(cookie))
    response.json({ success: true })
  } catch (error) {
    // Other errors are thrown on, and Express 5 passes the rejection to its error handler.
    if (!(error instanceof DeliveryError)) throw error
    error.show()
    refuse(error.status, error.message)
  }
}

/** Any site can open the link that sets a nonce. "null", which a sandboxed frame sends, is refused too. */
function isTrustedOrigin(origin: string): boolean {
  // URL.parse gives null for an unusable address instead of throwing, so that site simply matches
  // no origin.
  const { accountSite, streaming, sportWebsite } = services
  return (
    EXTENSION_ORIGIN.test(origin) ||
    [accountSite, streaming, sportWebsite].some((site) => URL.parse(site)?.origin === origin)
  )
}
