/*
 * Checks how the raw subscription data of both kinds of service ends up as a plan name and a line
 * of text. Each case runs through a reader and then the formatter, so the two are tested together.
 */
import { expect, test } from 'vitest'
import type { StayLiveSubscription } from '../../../shared/ipc/stayLiveAuth.ts'
import {
  type AccountSubscription,
  getF1TVSubscription,
  getStayLiveSubscription,
  getSubscriptionLine,
} from './subscriptions.ts'

const inWords = (subscription: AccountSubscription | null) =>
  subscription && [subscription.planName, getSubscriptionLine(subscription, 'en-GB')]

test.each([
  ['F1 TV Access Monthly, F1 TV Pro Annual,', ['F1 TV Pro', 'Annual, renews automatically']],
  ['F1 TV VIP', ['F1 TV VIP', null]],
  [' , ', null],
])('the products %j read %j', (SubscribedProduct, words) => {
  expect(inWords(getF1TVSubscription({ subscriptionTokenPayload: { SubscribedProduct } }))).toEqual(
    words,
  )
})

/**
 * Without a zone these are parsed as local time, and the line is formatted in local time too, so
 * the day is the same wherever the tests run.
 */
const [JANUARY, MARCH] = ['2027-01-05T12:00:00', '2027-03-09T12:00:00']

test.each<[StayLiveSubscription, string | null]>([
  [
    { billing_interval: 'month', current_period_end: JANUARY, active_until: MARCH },
    'Monthly, ends 9 Mar 2027',
  ],
  [
    { billing_interval: 'YEAR', current_period_end: JANUARY, active_until: 'never' },
    'Annual, renews 5 Jan 2027',
  ],
  [{ billing_interval: 'week', current_period_end: JANUARY }, 'Renews 5 Jan 2027'],
  [{}, null],
])('the active one of the platform subscriptions, %j, reads %j', (subscription, line) => {
  // The active one comes second, so simply taking the first would fail.
  const subscriptions = [
    { name: 'Last season' },
    { name: 'Season pass', active: 1, ...subscription },
  ]
  expect(inWords(getStayLiveSubscription({ subscriptions }))).toEqual(['Season pass', line])
})
