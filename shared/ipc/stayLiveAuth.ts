/** The two series on the same video platform; each value is the prefix of its channels. */
export enum StayLiveAuthProvider {
  FIAWEC_PLUS = 'fiawecplus:auth',
  INDYCAR = 'indycar:auth',
}

export enum StayLiveAuthAction {
  GET_TOKENS = 'get-tokens',
  GET_USER = 'get-user',
  RENEW_TOKENS = 'renew-tokens',
  SIGN_IN = 'sign-in',
  SIGN_OUT = 'sign-out',
  /** An event inside the main process, not a request. */
  SIGNED_IN = 'signed-in',
}

export interface StayLiveTokens {
  /** The OAuth token response as the platform sent it. */
  readonly body: {
    readonly access_token?: string
    readonly refresh_token?: string
    /** Seconds. */
    readonly expires_in?: number
  }
  /** The access token's expiry, in seconds since 1970. */
  readonly expiresAt: number
}

export interface StayLiveSubscription {
  readonly name?: string
  readonly status?: string
  readonly active?: number
  readonly billing_interval?: string
  readonly current_period_end?: string | null
  readonly active_until?: string | null
}

export interface StayLiveUser {
  readonly email?: string
  readonly subscriptions?: readonly StayLiveSubscription[]
}

export interface StayLiveUserResult {
  readonly user: StayLiveUser | null
  /** The tokens were renewed on the way. */
  readonly renewed?: boolean
  /** The platform no longer accepts the tokens, so they were removed. */
  readonly signedOut?: true
}

interface StayLiveAuthActions {
  [StayLiveAuthAction.GET_TOKENS]: () => StayLiveTokens | null
  [StayLiveAuthAction.GET_USER]: (refresh: boolean) => StayLiveUserResult
  /** Nothing when the platform refused, which signs the user out. */
  [StayLiveAuthAction.RENEW_TOKENS]: (force: boolean) => StayLiveTokens | undefined
  [StayLiveAuthAction.SIGN_IN]: () => boolean
  [StayLiveAuthAction.SIGN_OUT]: () => void
}

export type StayLiveAuthRequests = {
  [Action in keyof StayLiveAuthActions as `${StayLiveAuthProvider}:${Action}`]: StayLiveAuthActions[Action]
}

export function stayLiveAuthChannel<Action extends StayLiveAuthAction>(
  provider: StayLiveAuthProvider,
  action: Action,
) {
  return `${provider}:${action}` as const
}
