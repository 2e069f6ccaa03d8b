import { IPCError } from '../../../shared/ipc/IPCError.ts'

// The failures that are about the account itself. Callers tell them from the others by their codes.
export const INVALID_CREDENTIALS = 'auth_create_session_invalid_credentials'
export const SUBSCRIPTION_NOT_ACTIVE = 'subscription_not_active'
export const IDENTITY_REJECTED = 'auth_f1_identity_rejected'

export function invalidCredentialsFailure(): IPCError {
  return new IPCError('Invalid login or password', INVALID_CREDENTIALS)
}

export function notActiveFailure(): IPCError {
  return new IPCError('Subscription not active', SUBSCRIPTION_NOT_ACTIVE)
}
