/*
 * Checks the backfill request, the fuse statistics and the analytics fields of the relay.
 */
import { expect, test } from 'vitest'
import { F1TVEntitlement } from '../f1tv/entitlements.ts'
import {
  type RelayFuseEvent,
  type RelayFuseOutcome,
  relayBackfillURL,
  relayFuseEventToGtagParams,
  relaySubscriptionTierFor,
  summarizeRelayFuseEvents,
} from './relay.ts'

/**
 * Only the outcome varies, and `ok` follows from it.
 */
const eventOf = (outcome: RelayFuseOutcome): RelayFuseEvent => ({
  outcome,
  ok: outcome === 'fused',
  at: 7,
  sessionPath: 'race',
  requestedDelayMs: 34_600,
  armToFireMs: 2100,
  bufferedOwnEvents: 12,
})

// 20,000 ms stays at 20 while 20,001 ms asks for 40, so a delay is rounded up and not to the
// nearest step. A missing entitlement counts like REG.
test.each([
  [0, F1TVEntitlement.PRO, 'delay=0&sub=pro'],
  [20_000, F1TVEntitlement.REG, 'delay=20&sub=none'],
  [20_001, undefined, 'delay=40&sub=none'],
])('a delay of %i ms and the entitlement %s ask for %s', (delayMs, entitlement, query) => {
  const tier = relaySubscriptionTierFor(entitlement)
  expect(relayBackfillURL({ baseURL: 'https://r', sessionPath: '2024/x y/', delayMs, tier })).toBe(
    `https://r/api/v1/backfill?path=2024%2Fx%20y%2F&${query}`,
  )
})

// The rate is taken over attempts: one fused out of two gives 0.5, where all three events would
// give a third.
test('a fuse that never fired is no attempt', () => {
  const outcomes = ['fused', 'never-fired', 'http-error'] as const
  expect(summarizeRelayFuseEvents(outcomes.map(eventOf))).toEqual({
    total: 3,
    attempts: 2,
    fused: 1,
    neverFired: 1,
    fuseRate: 0.5,
    byOutcome: { fused: 1, 'never-fired': 1, 'http-error': 1 },
  })
  // With no attempts there is nothing to divide by, so the rate is null and not NaN.
  expect(summarizeRelayFuseEvents([]).fuseRate).toBeNull()
})

test('analytics get neither the path nor the error text', () => {
  // `toStrictEqual` also fails on an extra key whose value is undefined. The `fetchMs` of 0 shows
  // that a zero is sent and not dropped as empty.
  expect(
    relayFuseEventToGtagParams({ ...eventOf('unreachable'), error: 'x', fetchMs: 0 }),
  ).toStrictEqual({
    outcome: 'unreachable',
    ok: false,
    requested_delay_ms: 34_600,
    arm_to_fire_ms: 2100,
    buffered_own_events: 12,
    fetch_ms: 0,
  })
})
