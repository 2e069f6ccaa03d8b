import express from 'express'
import type { Tokens } from '../accounts/tokens.ts'
import type { Frame } from '../frame/frame.ts'
import { Refusal } from '../frame/listen.ts'
import { deriveApiKey } from '../frame/secrets.ts'
import type { ContentKey } from './media/encryption.ts'

/** What a play answer says about a protected stream, in its own names. */
export interface Protection {
  readonly drmType: 'widevine'
  readonly laURL: string
  readonly drmToken: string
}

/**
 * Stands at the address of a Widevine server but speaks the clear-key protocol, the only one that
 * is open: a player reaches it by mapping the one key system to the other.
 */
export async function startLicenceServer(
  frame: Frame,
  tokens: Tokens,
  key: ContentKey,
): Promise<Protection> {
  const { origin, routes } = await frame.listen('licence', { cors: true })
  const drmToken = deriveApiKey(frame.secrets, 'licence custom data')
  const kid = key.id.toString('base64url')

  routes.post('/widevine', express.raw({ type: () => true }), (request, response) => {
    const subscriber = tokens.check('subscription', request.get('ascendontoken'))
    const entitled = tokens.check('entitlement', request.get('entitlementtoken'))
    if (subscriber?.status !== 'active') throw new Refusal(403, 'No valid "ascendontoken"')
    if (entitled?.subscriberId !== subscriber.subscriberId) {
      throw new Refusal(403, 'No valid "entitlementtoken" of this subscriber')
    }
    if (request.get('customdata') !== drmToken) throw new Refusal(403, 'No valid "customdata"')
    if (!String(request.body).includes(`"${kid}"`)) {
      throw new Refusal(400, "Not a clear-key request for this feed's key")
    }
    response.json({
      type: 'temporary',
      keys: [{ kty: 'oct', kid, k: key.value.toString('base64url') }],
    })
  })

  return { drmType: 'widevine', laURL: `${origin}/widevine`, drmToken }
}
