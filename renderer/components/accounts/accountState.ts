/*
 * Reduces what is known about one account to a single status and gives each status its text.
 * Several statuses can fit at once, so the order of the checks decides which one wins.
 */
import { type AccountDescriptor, AccountKind } from './accountDescriptors.ts'
import type { AccountSubscription } from './subscriptions.ts'

export enum AccountStatus {
  SIGNED_IN = 'signed-in',
  FREE = 'free',
  LOADING = 'loading',
  NOT_CONNECTED = 'not-connected',
  COMING_SOON = 'coming-soon',
}

export interface AccountInfo {
  readonly connected: boolean
  readonly email?: string | null
  readonly subscription?: AccountSubscription | null
  /** Milliseconds since 1970. */
  readonly tokenExpiresAt?: number | null
}

export interface AccountState {
  readonly descriptor: AccountDescriptor
  readonly info: AccountInfo
  readonly enabled: boolean
  readonly isLoading: boolean
}

export const STATUS_TEXTS: Readonly<Record<AccountStatus, string>> = {
  [AccountStatus.SIGNED_IN]: 'Signed in',
  [AccountStatus.FREE]: 'No account needed',
  [AccountStatus.LOADING]: 'Checking...',
  [AccountStatus.NOT_CONNECTED]: 'Not connected',
  [AccountStatus.COMING_SOON]: 'Coming soon',
}

/** An account stays signed in, and can be signed out of, when its series is switched off. */
export function getAccountStatus({
  descriptor,
  info,
  enabled,
  isLoading,
}: AccountState): AccountStatus {
  // The kind is tested too, because useAccounts reports an enabled free service as connected, and
  // that must still read "No account needed".
  if (descriptor.kind === AccountKind.ACCOUNT && info.connected) return AccountStatus.SIGNED_IN
  // Comes before the last two checks, so a switched-off free service reads "Coming soon".
  if (!enabled) return AccountStatus.COMING_SOON
  if (descriptor.kind === AccountKind.FREE) return AccountStatus.FREE
  return isLoading ? AccountStatus.LOADING : AccountStatus.NOT_CONNECTED
}
