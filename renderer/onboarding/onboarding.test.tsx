/*
 * Drives the onboarding pages through a router, with a given config, and checks where the user
 * ends up, what was stored and which events were queued. `openAt` mounts all the pages together,
 * so a redirect from one really renders the next, and a test can follow a chain of them.
 */
import { fireEvent, screen, waitFor } from '@testing-library/react'
import { Route, Routes } from 'react-router'
import { expect, test } from 'vitest'
import type { ConfigLayer } from '../../shared/config/config.ts'
import { AnalyticsConsent } from '../../shared/config/enumerations.ts'
import { F1TVAuthChannel } from '../../shared/ipc/f1tvAuth.ts'
import { ONBOARDED } from '../../test/support/onboarded.ts'
import {
  currentRoute,
  type PageOptions,
  pressKey,
  queuedEvents,
  renderPage,
} from '../../test/support/pages.tsx'
import { OnboardingPrecheck } from './OnboardingPrecheck.tsx'
import * as screens from './screens.ts'

/**
 * The home route renders nothing, since the tests only need to see that it was reached.
 */
function openAt(page: string, options?: PageOptions) {
  return renderPage(
    <Routes>
      <Route path="/onboarding/account-setup" element={<screens.OnboardingAccountSetup />} />
      <Route path="/onboarding/analytics" element={<screens.OnboardingAnalytics />} />
      <Route path="/onboarding/tutorial" element={<screens.OnboardingTutorial />} />
      <Route path="/onboarding/pre-check" element={<OnboardingPrecheck />} />
      <Route path="/home" element={null} />
    </Routes>,
    { ...options, route: `/onboarding/${page}` },
  )
}

// Both rows start at the account setup and pass through every page that is done. The first stops
// at the pre-check, the only part left open, and the second runs through to the home page.
test.each<[done: ConfigLayer, route: string]>([
  [{ ...ONBOARDED, onboardingPrecheckCompleted: false }, '/onboarding/pre-check'],
  [ONBOARDED, '/home'],
])('pages that are done move on by themselves (%#)', async (config, route) => {
  await openAt('account-setup', { config })
  await waitFor(() => expect(currentRoute()).toBe(route))
})

/**
 * A UUID has 32 hexadecimal digits and four hyphens, hence 36 characters.
 */
const NEW_ID = expect.stringMatching(/^[0-9a-f-]{36}$/)

// Sharing replaces the old id, refusing keeps it, and refusing without one still creates one.
test.each([
  ['Share with Ravelton', 'old', AnalyticsConsent.GRANTED, NEW_ID],
  ["Don't share", 'old', AnalyticsConsent.DENIED, 'old'],
  ["Don't share", undefined, AnalyticsConsent.DENIED, NEW_ID],
])('"%s" with the user id %s', async (choice, oldId, analyticsConsent, analyticsUserId) => {
  const { main } = await openAt('analytics', { config: { analyticsUserId: oldId } })
  fireEvent.click(screen.getByText(choice))

  await screen.findByText('Understanding Ravelton')
  await waitFor(() => expect(main.config).toMatchObject({ analyticsConsent, analyticsUserId }))
})

test('the arrow keys lead through tutorial and pre-check, and every step forward is counted', async () => {
  const { main } = await openAt('tutorial')
  // The first Left has no effect on step 1. Right leaves step 1, Left returns to it, and the six
  // Rights leave steps 1 to 6. Forward moves are therefore counted as 1, 1, 2, 3, 4, 5, 6, and
  // moves back not at all.
  for (const direction of ['Left', 'Right', 'Left', ...Array(6).fill('Right')]) {
    pressKey(`Arrow${direction}`)
  }
  // The next key must reach the pre-check's handler, so the test waits until that page is there.
  await screen.findByText('Pre-check')
  pressKey('ArrowRight')

  await waitFor(() => expect(main.config.onboardingPrecheckCompleted).toBe(true))
  expect(currentRoute()).toBe('/home')
  expect(queuedEvents('onboarding')).toEqual([
    ...[1, 1, 2, 3, 4, 5, 6].map((step) => ({ stage: 'tutorial', complete: step === 6, step })),
    { stage: 'precheck', complete: true },
  ])
})

test('skipping the tutorial skips the pre-check too', async () => {
  await openAt('tutorial')
  pressKey('KeyS', { shiftKey: true })
  // Arriving at '/home' shows that both flags were set. With only the tutorial's flag the route
  // would be the pre-check.
  await waitFor(() => expect(currentRoute()).toBe('/home'))
})

// The second value has a separator but names no product, and must count as no subscription.
test.each([
  ['F1 TV Pro Annual', false],
  [',', true],
])('with the products "%s" the pre-check warns: %s', async (SubscribedProduct, warns) => {
  await openAt('pre-check', {
    answers: {
      [F1TVAuthChannel.GET_TOKENS]: () => ({ subscriptionTokenPayload: { SubscribedProduct } }),
    },
  })
  expect(screen.queryByText('You have no active F1 TV subscription') !== null).toBe(warns)
})
