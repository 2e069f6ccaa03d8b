/*
 * Judges whether a subscription and a session suit the country the user is in. Country codes
 * arrive in both ISO forms and are compared as alpha-2, so the three-letter claims are converted
 * first. The details are put together before the first test, which lets the failures carry them
 * into the report too. The coverage rules then go from the most specific case to the most general:
 * a local partner, the home country, and last a country abroad.
 */
import type { F1TVAuthTokens } from '../../../shared/f1tv/tokens.ts'
import { EU_MEMBER_STATES, isoAlpha3ToAlpha2 } from '../../components/countries/isoCountryCodes.ts'
import { failure, info, type Outcome, success, warning } from '../framework/outcome.ts'
import { findProductProblem, getRankedProducts, NO_TOKEN } from './accountOutcomes.ts'
import { type CountryAvailability, countryAvailability } from './countryAvailability.ts'
import {
  describePartners,
  getPartnerCodes,
  getSyndicationProvider,
} from './syndicationProviders.ts'

/** The country in which the sport's geolocation service sees the user. */
export interface Whereabouts {
  /**
   * This is the code that the judges compare with.
   */
  readonly countryCodeAlpha2?: string
  /**
   * This one goes into the details and decides nothing.
   */
  readonly countryCodeAlpha3?: string
}

const NO_LOCATION = 'Failed to determine your current location'
const VISITED_CONTENT = "you'll have access to the content of the country you're visiting"

/**
 * The tests run from the most basic gap to the most specific, so a user who is signed out reads
 * about the token and not about a country. `userLocation` has no influence on the outcome.
 */
export function judgeCountryCompatibility(
  tokens: F1TVAuthTokens | undefined,
  whereabouts: Whereabouts | undefined,
  userLocation?: unknown,
): Outcome {
  const homeClaim = tokens?.subscriptionTokenPayload?.ExternalAuthorizationsContextData
  const current = whereabouts?.countryCodeAlpha2
  const details = {
    homeCountryCodeRaw: homeClaim ?? 'unknown',
    ...describeCountries(tokens, whereabouts),
    subscriptions: getRankedProducts(tokens),
    syns: getPartnerCodes(tokens),
    userLocation,
  }

  if (!tokens) return failure(NO_TOKEN, details)
  if (!current) return failure(NO_LOCATION, details)
  const problem = findProductProblem(details.subscriptions)
  if (problem) return failure(problem, details)
  if (!homeClaim) return failure("Can't check home country code", details)

  // The claim is a list separated by commas, with the country first. 'NLD,x' gives 'NLD' and then
  // 'NL', while 'GB' is taken as it is. 'NED' has three letters but isn't an ISO code, so it ends
  // in the failure below.
  const [firstPart = ''] = homeClaim.split(',')
  const home = firstPart.length === 3 ? isoAlpha3ToAlpha2(firstPart) : firstPart
  if (!home) {
    return failure('Failed to determine home country', {
      ...details,
      homeCountryCodeParsed: firstPart,
      homeCountryCode: home,
    })
  }
  return { ...explainCoverage(home, current, details.syns), details }
}

export function judgeSessionCountry(
  tokens: F1TVAuthTokens | undefined,
  whereabouts: Whereabouts | undefined,
): Outcome {
  const current = whereabouts?.countryCodeAlpha2
  const sessionClaim = tokens?.sessionTokenPayload?.co
  const details = {
    homeCountryCode:
      tokens?.subscriptionTokenPayload?.ExternalAuthorizationsContextData ?? 'unknown',
    ...describeCountries(tokens, whereabouts),
  }

  if (!tokens) return failure(NO_TOKEN, details)
  if (!current || !sessionClaim) return failure(NO_LOCATION, details)
  // The session claim is an alpha-3 code and the location an alpha-2 one, so comparing them
  // directly would never match.
  const sessionCountry = isoAlpha3ToAlpha2(sessionClaim)
  if (!sessionCountry) return failure('Failed to determine session country', details)
  return sessionCountry === current
    ? success('Your current location matches your session location', details)
    : failure(
        "Your current location doesn't match your session location. Signing out and back in might fix this",
        details,
      )
}

/**
 * Both codes are given in their three-letter form, so they can be compared by eye in a report.
 */
function describeCountries(
  tokens: F1TVAuthTokens | undefined,
  whereabouts: Whereabouts | undefined,
) {
  return {
    whereamiCountryCode: whereabouts?.countryCodeAlpha3 ?? 'unknown',
    sessionCountryCode: tokens?.sessionTokenPayload?.co ?? 'unknown',
  }
}

/** Says what a subscription from `home` gives in `current`. Both are alpha-2 codes. */
function explainCoverage(home: string, current: string, partnerCodes: readonly string[]): Outcome {
  // Undefined means that F1 TV isn't sold in the current country.
  const offer = countryAvailability.find(({ isoCode }) => isoCode === current)
  const localPartners = partnerCodes.filter(
    (code) => getSyndicationProvider(code)?.countryCode === current,
  )

  // A partner matters only where Pro can't be bought directly. A Foxtel subscriber in AU gets this
  // message, while a Viaplay subscriber in NL goes on to the normal rules, because NL offers Pro.
  if (localPartners.length > 0 && !offer?.pro) {
    return info(
      `Your F1 TV subscription is provided through ${describePartners(localPartners)}, which covers your current location (${current})`,
    )
  }
  if (home === current) {
    return offer
      ? explainAtHome(offer)
      : failure(`Your current location (${current}) is not supported`)
  }
  return offer
    ? explainAbroad(home, offer)
    : failure(`F1 TV isn't available in your current country (${current})`)
}

function explainAtHome({ isoCode, pro, access }: CountryAvailability): Outcome {
  const verb = (isOffered: boolean) => (isOffered ? 'supports' : 'does not support')
  const message = `You are in your subscription's home country (${isoCode}), which ${verb(pro)} F1 TV Pro/Premium, and ${verb(access)} F1 TV Access`
  if (pro) return success(message)
  return access ? warning(message) : failure(message)
}

/**
 * The caller has already ruled out the home country and a country without a row.
 */
function explainAbroad(
  home: string,
  { isoCode, premium, pro, access }: CountryAvailability,
): Outcome {
  const hasLiveTier = pro || premium
  if (!hasLiveTier && !access)
    return failure("Unable to determine your subscription's compatibility")

  const isFromEU = EU_MEMBER_STATES.has(home)
  const subscription = `With ${isFromEU ? 'an EU' : 'a non-EU'} subscription (${home})`
  // This comes before the tiers are compared. A Dutch subscription in DE gets the same content as
  // at home, although DE itself sells just Access; further down it would get the Access-only
  // warning.
  if (EU_MEMBER_STATES.has(isoCode)) {
    const content = isFromEU
      ? "you'll have access to the same content as your home country"
      : VISITED_CONTENT
    return info(`${subscription}, in an EU country (${isoCode}) with F1 TV, ${content}`)
  }

  const situation = `${subscription}, in a non-EU country (${isoCode}) with F1 TV`
  if (hasLiveTier) {
    const message = `${situation} Pro/Premium, ${VISITED_CONTENT}`
    // In JO, a Dutch subscription gives an info. In BR, an American one gives a warning with the
    // same promise.
    return isFromEU ? info(message) : warning(message)
  }
  // The Access-only countries outside the EU end here: a Dutch subscription in US keeps the
  // visited country's content, and an American one in JP is limited to Access.
  const content = isFromEU
    ? VISITED_CONTENT
    : "you'll have access to F1 TV Access content only. The content you can access will match the country you're visiting"
  return warning(`${situation} Access-only, ${content}`)
}
