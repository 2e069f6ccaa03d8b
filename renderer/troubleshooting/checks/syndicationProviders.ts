import type { F1TVAuthTokens } from '../../../shared/f1tv/tokens.ts'

/** A partner through which an F1 TV subscription can be bought. */
export interface SyndicationProvider {
  readonly name: string
  readonly country: string
  /** ISO 3166-1 alpha-2. */
  readonly countryCode: string
}

const syndicationProviders = new Map<string, SyndicationProvider>([
  ['apple_us', { name: 'Apple', country: 'United States', countryCode: 'US' }],
  ['telcel_mx', { name: 'Telcel', country: 'Mexico', countryCode: 'MX' }],
  ['telmex_mx', { name: 'Telmex', country: 'Mexico', countryCode: 'MX' }],
  ['claro_brazil', { name: 'Claro', country: 'Brazil', countryCode: 'BR' }],
  ['viaplay_nl', { name: 'Viaplay', country: 'Netherlands', countryCode: 'NL' }],
  ['foxtel_au', { name: 'Foxtel', country: 'Australia', countryCode: 'AU' }],
  ['canalplus_fr', { name: 'Canal+', country: 'France', countryCode: 'FR' }],
  ['fancode_in', { name: 'FanCode', country: 'India', countryCode: 'IN' }],
])

export function getSyndicationProvider(code: string): SyndicationProvider | undefined {
  return syndicationProviders.get(code.toLowerCase())
}

/** Returns an empty list for a subscription that was bought directly. */
export function getPartnerCodes(tokens: F1TVAuthTokens | undefined): string[] {
  const entitlements = tokens?.subscriptionTokenPayload?.ents ?? []
  return [...new Set(entitlements.flatMap(({ syn }) => syn || []))]
}

/** Such as "Foxtel (Australia) and an external partner (xyz)". */
export function describePartners(codes: readonly string[]): string {
  return codes
    .map((code) => {
      const partner = getSyndicationProvider(code)
      return partner ? `${partner.name} (${partner.country})` : `an external partner (${code})`
    })
    .join(' and ')
}
