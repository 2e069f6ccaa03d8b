import { createTaskQueue } from '../../../shared/taskQueue.ts'
import type { Subscriber } from './accountService.ts'
import {
  findSubscriptionToken,
  getF1TVSession,
  removeEntitlementTokenCookie,
  setLoginSessionCookie,
} from './cookies.ts'
import { clearF1TVProfile, saveF1TVProfileFromSubscriber } from './profile.ts'

// A session is two cookies and a file. Changes take turns, so that it never mixes two accounts.
const inTurn = createTaskQueue()

export function storeSignIn(subscriptionToken: string, subscriber?: Subscriber): Promise<void> {
  return replaceSession(async () => {
    await setLoginSessionCookie(subscriptionToken)
    await saveF1TVProfileFromSubscriber(subscriber)
  })
}

/** Drops what belonged to the previous account, then lets `store` write the new one's cookies. */
export function replaceSession(store: () => Promise<void>): Promise<void> {
  return inTurn(async () => {
    await removeEntitlementTokenCookie()
    await clearF1TVProfile()
    await store()
  })
}

/**
 * Stores what was fetched with `subscriptionToken`, and says whether it did: a sign-out or another
 * sign-in while the answer was on its way wins.
 */
export function storeWhileCurrent(
  subscriptionToken: string,
  store: () => Promise<void>,
): Promise<boolean> {
  return inTurn(async () => {
    if ((await findSubscriptionToken()) !== subscriptionToken) return false
    await store()
    return true
  })
}

export function clearSession(): Promise<void> {
  return inTurn(async () => {
    await getF1TVSession().clearStorageData()
    await clearF1TVProfile()
  })
}
