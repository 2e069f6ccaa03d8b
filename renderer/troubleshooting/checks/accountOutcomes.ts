/*
 * Turns the F1 TV tokens and the result of the archive check into outcomes: a status, a message
 * for the user and details for the report. The judges read nothing themselves and get the current
 * time as an argument, so fixed data gives a fixed answer. Each token judge deals with a missing
 * token first. The helpers for ranking and checking products also serve the country checks.
 */
import {
  accessSubscriptions,
  f1tvSubscriptions,
  getSubscribedProducts,
} from '../../../shared/f1tv/entitlements.ts'
import { ACTIVE_STATUS, type F1TVAuthTokens } from '../../../shared/f1tv/tokens.ts'
import {
  ArchiveAccessOutcome,
  type ArchiveAccessResult,
} from '../../../shared/liveTiming/archiveAccess.ts'
import { failure, info, type Outcome, success, unknown, warning } from '../framework/outcome.ts'
import type { Read } from '../framework/useReads.ts'
import { describePartners, getPartnerCodes } from './syndicationProviders.ts'

export const NO_TOKEN = 'No subscription token found'

/**
 * 43,200 seconds, the same unit as the `exp` claim.
 */
const MIN_TOKEN_LIFETIME_SECONDS = 12 * 3600

export function judgeAccountStatus(tokens: F1TVAuthTokens | undefined): Outcome {
  if (!tokens) return failure(NO_TOKEN)

  const subscriptions = getRankedProducts(tokens)
  const details = { ...tokens, subscriptions }
  const status = tokens.subscriptionTokenPayload?.SubscriptionStatus

  // The products are checked before the status, so a user without any product reads that no
  // subscription was found, even if the status isn't active either.
  const problem = findProductProblem(subscriptions)
  if (problem) return failure(problem, details)
  if (status !== ACTIVE_STATUS) {
    return failure(`Subscription is not active: ${JSON.stringify(status)}`, details)
  }
  // `every` is true for an empty list, but `findProductProblem` has already returned for that
  // case. One product outside the Access list is enough to skip this warning.
  if (subscriptions.every((product) => accessSubscriptions.includes(product))) {
    return warning(
      "You have a valid F1 TV Access subscription, but you can't watch live races/sessions with this subscription",
      details,
    )
  }
  return success(
    `Your account is active and has a valid ${subscriptions.join(', ')} subscription(s)`,
    details,
  )
}

export function judgeSyndicationProvider(tokens: F1TVAuthTokens | undefined): Outcome {
  // Tests the token itself and not just the object, because an empty object also stands for a user
  // who is signed out.
  if (!tokens?.subscriptionToken) return unknown(NO_TOKEN)

  const syns = getPartnerCodes(tokens)
  return syns.length > 0
    ? info(`Your F1 TV subscription is provided through ${describePartners(syns)}`, { syns })
    : success('You have a direct F1 TV subscription (not linked through a syndication partner)', {
        syns,
      })
}

export function judgeTokenLifetime(tokens: F1TVAuthTokens | undefined, nowTs: number): Outcome {
  if (!tokens) return failure(NO_TOKEN)

  const expirySeconds = tokens.subscriptionTokenPayload?.exp
  // `nowTs` is in milliseconds and `exp` in seconds. Rounding the current time up means the
  // lifetime is never overstated: with an expiry of 1,700,043,200, a time of 1,700,000,000,000
  // leaves 43,200 seconds, and one millisecond later leaves 43,199, which is too short. A missing
  // or past expiry gives 0.
  const lifetimeSeconds = Math.max(0, (expirySeconds ?? 0) - Math.ceil(nowTs / 1000))
  const details = {
    subscriptionTokenLifetime: lifetimeSeconds,
    subscriptionTokenExpiration: expirySeconds,
    sessionTokenExpiration: tokens.sessionTokenPayload?.exp,
  }
  // A missing expiry fails the second test too, but the first one lets TypeScript treat it as a
  // number below.
  if (!expirySeconds || lifetimeSeconds < MIN_TOKEN_LIFETIME_SECONDS) {
    return failure('Your tokens expire within 12 hours', details)
  }
  const day = new Date(expirySeconds * 1000).toLocaleDateString('en-US', { dateStyle: 'medium' })
  return success(`Your tokens are valid until ${day}`, details)
}

export function judgeArchiveAccess({ data, error }: Read<ArchiveAccessResult>): Outcome {
  // The error is tested first, so it wins even if the read still holds data from an earlier
  // attempt.
  if (error) return failure("Couldn't run the timing data check.", {})
  if (!data) return unknown('Checking that F1 accepts your sign-in for timing data...', {})
  return { ...explainArchiveAccess(data), details: data }
}

/** The subscribed products, the best first and unknown ones last. */
export function getRankedProducts(tokens: F1TVAuthTokens | undefined): string[] {
  // `indexOf` gives -1 for an unknown name, which puts it behind the known ones. Unknown names
  // keep their order among themselves, because the sort is stable.
  return getSubscribedProducts(tokens).sort(
    (a, b) => f1tvSubscriptions.indexOf(b) - f1tvSubscriptions.indexOf(a),
  )
}

/** Returns the error message for a product list that is empty or has unknown names. */
export function findProductProblem(products: readonly string[]): string | undefined {
  if (products.length === 0)
    return 'No subscription found. You need a subscription for Ravelton to work'
  const unrecognized = products.filter((product) => !f1tvSubscriptions.includes(product))
  if (unrecognized.length > 0)
    return `Unrecognized subscription(s): ${JSON.stringify(unrecognized)}`
  return undefined
}

/**
 * There is no default case, so with strict null checks a new ArchiveAccessOutcome without a
 * message here fails to compile.
 */
function explainArchiveAccess({ outcome, httpStatus }: ArchiveAccessResult): Outcome {
  switch (outcome) {
    case ArchiveAccessOutcome.OK:
      return success('F1 accepted your sign-in and sent a test timing file.')
    case ArchiveAccessOutcome.SIGNED_OUT:
      return failure(
        "You're not signed in to F1 TV, and F1 only sends replay timing data to a signed-in account. Sign in to F1 TV to load replays.",
      )
    case ArchiveAccessOutcome.TOKEN_REJECTED:
      return failure(
        "F1 didn't accept your F1 TV sign-in for timing data (HTTP 401). Your sign-in has probably expired. Renew the token in your F1 TV account, or sign out and back in.",
      )
    case ArchiveAccessOutcome.BLOCKED:
      return failure(
        `F1's timing server blocked the request (HTTP ${httpStatus ?? 403}). This usually means you're on a VPN, a proxy or a hosted server. If you're using one, switch it off.`,
      )
    case ArchiveAccessOutcome.HTTP_ERROR:
      return warning(
        `F1's timing server answered with HTTP ${httpStatus} instead of the test file. If it keeps happening, try again later.`,
      )
    case ArchiveAccessOutcome.NETWORK_ERROR:
      return failure("Couldn't reach F1's timing server. Make sure you're online.")
  }
}
