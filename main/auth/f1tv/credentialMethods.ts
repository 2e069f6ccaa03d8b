import { ACTIVE_STATUS } from '../../../shared/f1tv/tokens.ts'
import { IPCError } from '../../../shared/ipc/IPCError.ts'
import { globalConfig } from '../../config/store.ts'
import { failureCode, UnansweredError } from '../accountRequest.ts'
import { signInWithF1Identity } from '../identity/credentialsFlow.ts'
import { createSession, type Subscriber } from './accountService.ts'
import {
  IDENTITY_REJECTED,
  INVALID_CREDENTIALS,
  notActiveFailure,
  SUBSCRIPTION_NOT_ACTIVE,
} from './failures.ts'
import type { Credentials } from './rememberedLogin.ts'
import { requireActiveToken } from './subscriptionToken.ts'

interface Grant {
  readonly subscriptionToken: string
  readonly subscriber?: Subscriber
}

const METHODS = { legacy: askSessionService, 'f1-identity': askIdentityProvider }

/** The other method would say the same, and a second wrong password counts towards a lock-out. */
const FINAL_FAILURES = [INVALID_CREDENTIALS, SUBSCRIPTION_NOT_ACTIVE, IDENTITY_REJECTED]

/**
 * An active token for a login, by the configured method or else the other. Stores nothing.
 * When both fail, the first one's failure is raised, with the other's as its `cause`.
 */
export async function exchangeCredentials(credentials: Credentials): Promise<Grant> {
  const [method, fallback] =
    globalConfig.f1tvCredentialSignInMethod === 'f1-identity'
      ? (['f1-identity', 'legacy'] as const)
      : (['legacy', 'f1-identity'] as const)

  console.info(`[f1tv-auth] signing in with ${method}`)
  try {
    return await METHODS[method](credentials)
  } catch (error) {
    if (isAboutAccount(error)) throw error
    console.warn(`[f1tv-auth] ${method} sign-in failed (${failureCode(error)}), trying ${fallback}`)
    return METHODS[fallback](credentials).catch((fallbackError) => {
      console.warn(`[f1tv-auth] ${fallback} sign-in failed too (${failureCode(fallbackError)})`)
      if (error instanceof Error) error.cause = fallbackError
      throw error
    })
  }
}

/** For a failure of `exchangeCredentials`: one service was away, and the other had nothing against the account. */
export function isWorthRetrying(error: unknown): boolean {
  return error instanceof UnansweredError && !isAboutAccount(error.cause)
}

function isAboutAccount(error: unknown): boolean {
  return FINAL_FAILURES.includes(failureCode(error))
}

async function askSessionService({ login, password }: Credentials): Promise<Grant> {
  const { data, Subscriber } = await createSession(login, password)
  if (data?.subscriptionStatus !== ACTIVE_STATUS) throw notActiveFailure()
  if (!data.subscriptionToken) {
    throw new IPCError('No subscription token received', 'no_subscription_token')
  }
  return { subscriptionToken: data.subscriptionToken, subscriber: Subscriber }
}

async function askIdentityProvider({ login, password }: Credentials): Promise<Grant> {
  return { subscriptionToken: requireActiveToken(await signInWithF1Identity(login, password)) }
}
