/*
 * Adds the user's signed subscription claims to the schema. The tiers come from the shared enum,
 * so the schema follows it when a tier is added, and the claims come from getF1TVSubscriptions.
 */
import { SubscriptionType } from '../../../shared/localInterface.ts'
import { services } from '../../../shared/services.ts'
import { getF1TVSubscriptions } from '../subscriptionClaims.ts'

/**
 * Written into the schema's description of `signature`, so that callers find the key's address by
 * introspection.
 */
const PUBLIC_KEY_ADDRESS = `${services.makerWebsite}/.well-known/subscription-verification-public-key.pub`

// GraphQL takes a type named "Subscription" for the root of subscription operations. None are served.
export const typeDefs = /* GraphQL */ `
  "A tier of the streaming service"
  enum SubscriptionType { ${Object.values(SubscriptionType).join(' ')} }

  "A signed claim that the user holds a subscription"
  type Subscription {
    "The tier"
    subscriptionType: SubscriptionType!
    "The expiry of the user's subscription token, in seconds since the epoch"
    expiresAt: Int
    "The claim as a JSON Web Token. To verify it, fetch the public key from ${PUBLIC_KEY_ADDRESS} and check the token with the algorithm RS256 and the expected issuer"
    signature: String!
  }

  extend type Query {
    "The user's paid tiers, the lowest first; empty when signed out"
    activeSubscriptions: [Subscription!]!
  }
`

/**
 * An error in one claim's required field voids the whole list, as both the list and its items are
 * non-null.
 */
export const resolvers = { Query: { activeSubscriptions: getF1TVSubscriptions } }
