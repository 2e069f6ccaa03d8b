import { failureCode } from '../accountRequest.ts'
import { exchangeCredentials, isWorthRetrying } from './credentialMethods.ts'
import { INVALID_CREDENTIALS, SUBSCRIPTION_NOT_ACTIVE } from './failures.ts'
import { deleteF1TVCredentials, readF1TVCredentials } from './rememberedLogin.ts'
import { storeSignIn } from './storedSession.ts'

const RETRY_AFTER_MS = 60_000

/** The attempt under way; aborted when the user signs in or out by hand, which then wins. */
let running:
  | { readonly outcome: Promise<boolean>; readonly controller: AbortController }
  | undefined
let nextAttemptAt = 0

/** Whether the remembered login has just signed the user in. Never fails; callers share an attempt. */
export async function signInWithRememberedLogin(): Promise<boolean> {
  if (running) return running.outcome
  if (Date.now() < nextAttemptAt) return false

  const controller = new AbortController()
  const outcome = attemptSignIn(controller.signal).finally(() => {
    if (!controller.signal.aborted) running = undefined
  })
  running = { outcome, controller }
  return outcome
}

/** Forgets earlier attempts, and the result of one that is still on its way. */
export function resetAutomaticSignIn(): void {
  running?.controller.abort()
  running = undefined
  nextAttemptAt = 0
}

async function attemptSignIn(signal: AbortSignal): Promise<boolean> {
  try {
    const credentials = await readF1TVCredentials()
    if (!credentials) return false
    const { subscriptionToken, subscriber } = await exchangeCredentials(credentials)
    if (signal.aborted) return false
    await storeSignIn(subscriptionToken, subscriber)
    return true
  } catch (error) {
    if (signal.aborted) return false
    const code = failureCode(error)
    console.warn(`[f1tv-auth] the remembered login failed (${code})`)
    nextAttemptAt = isWorthRetrying(error) ? Date.now() + RETRY_AFTER_MS : Infinity
    if (code === INVALID_CREDENTIALS || code === SUBSCRIPTION_NOT_ACTIVE)
      await deleteF1TVCredentials()
    return false
  }
}
