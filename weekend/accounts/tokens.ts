/*
 * Issues and checks JWTs signed with HMAC-SHA256, and holds the accounts they speak for. Tokens
 * nest: an access token carries a subscription token, which in turn carries a session token. The
 * kind selects both the lifetime and the signing key, so issuing and checking must name the same
 * kind.
 */
import { createHmac, randomUUID } from 'node:crypto'
import type { Secrets } from '../frame/secrets.ts'
import { ACCOUNTS, type Account, type AccountName } from './accounts.ts'

const DAY_S = 86_400

/**
 * In seconds, as `iat` and `exp` are. The keys also define TokenKind and go into the name of the
 * signing key.
 */
const LIFETIMES_S = {
  subscription: 4 * DAY_S,
  session: 30 * DAY_S,
  entitlement: 7 * DAY_S,
  /** The identity provider's, which carries a subscription token. */
  access: 3600,
}

export type TokenKind = keyof typeof LIFETIMES_S

/** Issues the sport's tokens and tells whose they are. */
export class Tokens {
  readonly #secrets: Secrets
  /**
   * A copy, so that `changeAccount` replaces entries here and not in the shared ACCOUNTS.
   */
  readonly #accounts: Record<AccountName, Account> = { ...ACCOUNTS }

  constructor(secrets: Secrets) {
    this.#secrets = secrets
  }

  getAccount(name: AccountName): Account {
    return this.#accounts[name]
  }

  checkPassword(login: string, password: string): Account | undefined {
    // Only the typed login is lowercased, so the stored logins must be in lower case to match.
    return Object.values(this.#accounts).find(
      (account) => account.login === login.toLowerCase() && account.password === password,
    )
  }

  changeAccount(name: AccountName, change: Partial<Account>): void {
    this.#accounts[name] = { ...this.#accounts[name], ...change }
  }

  issue(kind: TokenKind, account: Account, ageMs = 0): string {
    // An age moves both times back: a subscription token with an age of five days expired a day
    // ago, as it lives for four.
    const iat = Math.floor((Date.now() - ageMs) / 1000)
    const claims = {
      ...this.#getClaims(kind, account, ageMs),
      SubscriberId: account.subscriberId,
      iat,
      exp: iat + LIFETIMES_S[kind],
      jti: randomUUID(),
    }
    const content = `${encode({ alg: 'HS256', typ: 'JWT' })}.${encode(claims)}`
    return `${content}.${this.#sign(kind, content)}`
  }

  /** The account of a token that is genuine, of this kind and not expired; otherwise nothing. */
  check(kind: TokenKind, token: unknown): Account | undefined {
    if (typeof token !== 'string') return undefined
    const [header, payload = ''] = token.split('.')
    const content = `${header}.${payload}`
    // The signature is compared before the payload is parsed, so `JSON.parse` sees only content
    // that was signed here. Comparing the whole token also refuses one with extra parts.
    if (token !== `${content}.${this.#sign(kind, content)}`) return undefined

    const claims = JSON.parse(Buffer.from(payload, 'base64url').toString())
    if (claims.exp * 1000 <= Date.now()) return undefined
    // Looks the account up afresh, so the caller gets its present state and not the one at issue.
    return Object.values(this.#accounts).find((one) => one.subscriberId === claims.SubscriberId)
  }

  #getClaims(kind: TokenKind, account: Account, ageMs: number): object {
    // The set merges duplicates: an account of tier REG gets one entry, any other gets its tier
    // first and then REG.
    const ents = [...new Set([account.tier, 'REG'])].map((ent) => ({
      ent,
      syn: ent === 'REG' ? '' : (account.partner ?? ''),
    }))
    switch (kind) {
      case 'subscription':
        return {
          SubscriptionStatus: account.status,
          SubscribedProduct: account.product,
          ents,
          SessionId: this.issue('session', account, ageMs),
          ExternalAuthorizationsContextData: account.country,
          FirstName: account.firstName,
          LastName: account.lastName,
        }
      case 'session':
        return { co: account.country }
      case 'entitlement':
        return { ents }
      case 'access':
        return { subscriptionToken: this.issue('subscription', account, ageMs) }
    }
  }

  #sign(kind: TokenKind, content: string): string {
    const key = this.#secrets.derive(`${kind} token`)
    return createHmac('sha256', key).update(content).digest('base64url')
  }
}

function encode(value: object): string {
  return Buffer.from(JSON.stringify(value)).toString('base64url')
}
