import type { F1TVAuthTokens } from '../../../shared/f1tv/tokens.ts'
import type { CredentialsSignInResult } from '../../../shared/ipc/f1tvAuth.ts'
import { IPCError } from '../../../shared/ipc/IPCError.ts'
import { resetAutomaticSignIn, signInWithRememberedLogin } from './automaticSignIn.ts'
import { exchangeCredentials } from './credentialMethods.ts'
import { deleteF1TVCredentials, writeF1TVCredentials } from './rememberedLogin.ts'
import { maybeRenewSubscriptionToken } from './renewal.ts'
import { clearSession, storeSignIn } from './storedSession.ts'
import { requireActiveToken } from './subscriptionToken.ts'
import { getAuthTokens } from './tokens.ts'

/** The user's tokens; when there are none, a remembered login gets new ones. Never fails. */
export async function getTokens(): Promise<F1TVAuthTokens> {
  const tokens = await getAuthTokens()
  if (tokens.subscriptionToken) return tokens
  return (await signInWithRememberedLogin()) ? getAuthTokens() : tokens
}

export async function renewTokens(force = false): Promise<string | false> {
  return (await maybeRenewSubscriptionToken(force)) ?? false
}

export async function signInWithCredentials(
  login: string,
  password: string,
  remember = false,
): Promise<CredentialsSignInResult> {
  try {
    const { subscriptionToken, subscriber } = await exchangeCredentials({ login, password })
    resetAutomaticSignIn()
    await storeSignIn(subscriptionToken, subscriber)
    const isRemembered = remember && (await writeF1TVCredentials({ login, password }))
    if (!isRemembered) await deleteF1TVCredentials()
    return { success: true }
  } catch (error) {
    if (!(error instanceof IPCError)) throw error
    return { success: false, message: error.message, code: error.code }
  }
}

export async function signInWithToken(subscriptionToken: string): Promise<true> {
  requireActiveToken(subscriptionToken)
  resetAutomaticSignIn()
  await storeSignIn(subscriptionToken)
  return true
}

export async function signOut(): Promise<true> {
  // The login goes first, or a page that reads the tokens meanwhile would sign in again with it.
  await deleteF1TVCredentials()
  resetAutomaticSignIn()
  await clearSession()
  return true
}
