/*
 * Caches the signed-in person's email and names as one JSON text in the secret store, so that they
 * can be read without asking the account service.
 */
import type { F1TVProfile } from '../../../shared/f1tv/tokens.ts'
import { parseJson } from '../../../shared/records.ts'
import { deleteSecret, getSecret, setSecret } from '../secretStore.ts'
import type { Subscriber } from './accountService.ts'

const SECRET_KEY = 'f1tv-profile'

/** A record that says nothing about the person leaves the cached profile as it is. */
export async function saveF1TVProfileFromSubscriber(
  subscriber: Subscriber | undefined,
): Promise<void> {
  // `||` turns empty strings into null too: an empty Email with Login "a" gives "a".
  const profile: F1TVProfile = {
    email: subscriber?.Email || subscriber?.Login || null,
    firstName: subscriber?.FirstName || null,
    lastName: subscriber?.LastName || null,
  }
  if (Object.values(profile).every((value) => value === null)) return
  try {
    await setSecret(SECRET_KEY, JSON.stringify(profile))
  } catch (error) {
    // Only logged, so a sign-in or renewal goes on without the cache.
    console.warn('[f1tv-auth] Failed to cache F1 TV profile', error)
  }
}

export async function readF1TVProfile(): Promise<F1TVProfile | undefined> {
  return parseJson((await getSecret(SECRET_KEY)) ?? '') as F1TVProfile | undefined
}

export function clearF1TVProfile(): Promise<void> {
  return deleteSecret(SECRET_KEY)
}
