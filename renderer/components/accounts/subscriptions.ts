/*
 * Brings two sources of subscription data into one shape and words it for display. One reader
 * takes plan and period from a product name in the tokens, the other from a list of subscription
 * objects. The first knows no dates, so its line can tell only the period.
 */
import { getSubscribedProducts } from '../../../shared/f1tv/entitlements.ts'
import { ACTIVE_STATUS, type F1TVAuthTokens } from '../../../shared/f1tv/tokens.ts'
import type { StayLiveSubscription, StayLiveUser } from '../../../shared/ipc/stayLiveAuth.ts'

export enum BillingPeriod {
  ANNUAL = 'Annual',
  MONTHLY = 'Monthly',
}

export interface AccountSubscription {
  readonly planName: string
  readonly period: BillingPeriod | null
  readonly active: boolean
  /** When it renews, in milliseconds since 1970. */
  readonly currentPeriodEnd: number | null
  /** When a cancelled one ends. */
  readonly activeUntil: number | null
}

const PRODUCT_WITH_PERIOD = /^(.*) (annual|yearly|monthly)$/i

export function getF1TVSubscription(
  tokens: F1TVAuthTokens | undefined,
): AccountSubscription | null {
  const product = getSubscribedProducts(tokens).at(-1)
  if (!product) return null
  // Without a match the array is empty and the whole product becomes the plan name: "F1 TV Pro
  // Annual" splits into "F1 TV Pro" and "Annual", but "F1 TV VIP" stays whole with a null period.
  const [, planName = product, period] = PRODUCT_WITH_PERIOD.exec(product) ?? []
  return {
    planName: planName.trim(),
    period: readPeriod(period),
    active: tokens?.subscriptionTokenPayload?.SubscriptionStatus === ACTIVE_STATUS,
    currentPeriodEnd: null,
    activeUntil: null,
  }
}

export function getStayLiveSubscription(
  user: StayLiveUser | null | undefined,
): AccountSubscription | null {
  // When none is active, the first one still appears, with `active` false.
  const subscription = user?.subscriptions?.find(isActive) ?? user?.subscriptions?.[0]
  if (!subscription) return null
  // Date.parse gives NaN for a missing or unreadable date such as "never". Turning it into null
  // lets the formatter fall back from the end date to the renewal date.
  return {
    planName: subscription.name ?? '',
    period: readPeriod(subscription.billing_interval),
    active: isActive(subscription),
    currentPeriodEnd: Date.parse(subscription.current_period_end ?? '') || null,
    activeUntil: Date.parse(subscription.active_until ?? '') || null,
  }
}

/** Such as "Annual, renews 5 Jan 2027"; null when neither period nor date is known. */
export function getSubscriptionLine(
  { period, activeUntil, currentPeriodEnd }: AccountSubscription,
  locale: string,
): string | null {
  const date = activeUntil ?? currentPeriodEnd
  if (date === null) return period && `${period}, renews automatically`

  const verb = activeUntil === null ? 'Renews' : 'Ends'
  const day = new Date(date).toLocaleDateString(locale, {
    day: 'numeric',
    month: 'short',
    year: 'numeric',
  })
  return period ? `${period}, ${verb.toLowerCase()} ${day}` : `${verb} ${day}`
}

function readPeriod(word = ''): BillingPeriod | null {
  if (/^(year|yearly|annual)$/i.test(word)) return BillingPeriod.ANNUAL
  return /^month(ly)?$/i.test(word) ? BillingPeriod.MONTHLY : null
}

function isActive({ status, active }: StayLiveSubscription): boolean {
  return status?.toLowerCase() === 'active' || active === 1
}
