import type { F1TVAuthTokens } from './tokens.ts'

/** The subscription tiers. */
export enum F1TVEntitlement {
  OPS = 'OPS',
  VIP = 'VIP',
  PREMIUM = 'PREMIUM',
  PRO = 'PRO',
  ACCESS = 'ACCESS',
  REG = 'REG',
  ANONYMOUS = 'ANONYMOUS',
}

type Tiers = readonly F1TVEntitlement[]
const { OPS, VIP, PREMIUM, PRO, ACCESS, REG, ANONYMOUS } = F1TVEntitlement

/** Highest first. */
export const entitlementPriorityMap: Tiers = [OPS, VIP, PREMIUM, PRO, ACCESS, REG, ANONYMOUS]
export const paidEntitlements: Tiers = [OPS, VIP, PREMIUM, PRO, ACCESS]
export const premiumEntitlements: Tiers = [PREMIUM, VIP, OPS]
export const proEntitlements: Tiers = [PRO]
export const accessEntitlements: Tiers = [ACCESS]
export const registeredEntitlements: Tiers = [REG]

export const entitlementProductNames: Readonly<Record<F1TVEntitlement, string>> = {
  ANONYMOUS: 'Anonymous',
  REG: 'F1 Unlocked',
  ACCESS: 'F1 TV Access',
  PRO: 'F1 TV Pro',
  PREMIUM: 'F1 TV Premium',
  VIP: 'F1 TV VIP',
  OPS: 'F1 TV OPS',
}

/** The products that don't include live sessions, as the `SubscribedProduct` claim names them. */
export const accessSubscriptions: readonly string[] = [
  'F1 TV Access Annual',
  'F1 TV Access Monthly',
  'F1 Access Monthly',
  'F1 Access Annual',
]

/** Every known product; a later one outranks an earlier one. */
export const f1tvSubscriptions: readonly string[] = [
  ...accessSubscriptions,
  'F1 TV OPS',
  'F1 TV Pro Annual',
  'F1 TV Pro Monthly',
  'F1 TV Premium Annual',
  'F1 TV Premium Monthly',
  'F1 TV VIP',
  'F1 TV VIP Annual',
  'F1 TV VIP Monthly',
]

/** The highest tier that the tokens hold. */
export function getF1TVEntitlement(tokens: F1TVAuthTokens | undefined): F1TVEntitlement {
  const held = tokens?.subscriptionTokenPayload?.ents ?? []
  return entitlementPriorityMap.find((tier) => held.some(({ ent }) => ent === tier)) ?? ANONYMOUS
}

/** The names of the subscribed products, in the order of the token. */
export function getSubscribedProducts(tokens: F1TVAuthTokens | undefined): string[] {
  const claim = tokens?.subscriptionTokenPayload?.SubscribedProduct ?? ''
  return claim
    .split(',')
    .map((product) => product.trim())
    .filter(Boolean)
}
