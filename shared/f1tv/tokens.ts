/** The claims that we read of the token that proves an F1 TV subscription. */
export interface SubscriptionTokenPayload {
  /** "active" when the subscription may be used. */
  readonly SubscriptionStatus?: string
  /** Product names, separated by commas; empty for an account without a subscription. */
  readonly SubscribedProduct?: string
  /** `syn` is the partner through which the tier was bought, empty for a direct subscription. */
  readonly ents?: readonly { readonly ent: string; readonly syn?: string }[]
  /** Seconds since 1970. */
  readonly exp?: number
  /** Seconds since 1970. */
  readonly iat?: number
  /** The session token. */
  readonly SessionId?: string
  readonly SubscriberId?: string
  /** Separated by commas; the first part is the account's home country. */
  readonly ExternalAuthorizationsContextData?: string
}

export interface SessionTokenPayload {
  readonly exp?: number
  /** The country of the session. */
  readonly co?: string
}

export interface EntitlementTokenPayload {
  readonly exp?: number
}

/** Without a `subscriptionToken` the user is signed out. */
export interface F1TVAuthTokens {
  readonly subscriptionToken?: string
  readonly subscriptionTokenPayload?: SubscriptionTokenPayload
  readonly sessionToken?: string
  readonly sessionTokenPayload?: SessionTokenPayload
  readonly entitlementToken?: string
  readonly entitlementTokenPayload?: EntitlementTokenPayload
}

export interface F1TVProfile {
  readonly email: string | null
  readonly firstName: string | null
  readonly lastName: string | null
}

/** The only status with which a token is accepted by a sign-in or a renewal. */
export const ACTIVE_STATUS = 'active'
