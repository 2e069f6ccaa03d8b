import type { Frame } from '../frame/frame.ts'
import { startAccountService, type UserLocation } from './accountService.ts'
import { startAccountSite } from './accountSite.ts'
import type { Account, AccountName } from './accounts.ts'
import { startIdentityProvider } from './identityProvider.ts'
import type { TokenKind, Tokens } from './tokens.ts'

interface TokenOrder {
  /** "premium" unless given. */
  readonly account?: AccountName
  readonly ageMs?: number
  /** "subscription" unless given: the token that a signed-in user holds. */
  readonly kind?: TokenKind
}

export async function startAccounts(frame: Frame, tokens: Tokens) {
  const site = await startAccountSite(frame, tokens)
  const location: UserLocation = { countryCodeAlpha2: 'NL', countryCodeAlpha3: 'NLD' }
  return {
    location,
    services: {
      sportWebDomain: 'localhost',
      ...site,
      ...(await startAccountService(frame, tokens, location)),
      ...(await startIdentityProvider(frame, tokens, site)),
    },
    calls: {
      issueToken: ({ account = 'premium', ageMs, kind = 'subscription' }: TokenOrder = {}) =>
        tokens.issue(kind, tokens.getAccount(account), ageMs),
      /** Such as `{ status: 'inactive' }`; tokens issued afterwards say so. */
      changeAccount: (name: AccountName, change: Partial<Account>) =>
        tokens.changeAccount(name, change),
      /** The user travels to another country; accounts and sessions keep theirs. */
      setLocation(countryCodeAlpha2: string, countryCodeAlpha3: string) {
        Object.assign(location, { countryCodeAlpha2, countryCodeAlpha3 })
      },
    },
  }
}
