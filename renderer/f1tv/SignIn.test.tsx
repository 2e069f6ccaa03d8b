/*
 * Goes through the sign-in page with faked answers from the main process, and checks where each
 * choice leads, what it stores and how often it asks. The route after a sign-in depends on the
 * series chosen and on how much of the onboarding the configuration marks as done.
 */
import { act, fireEvent, screen } from '@testing-library/react'
import { Route, Routes } from 'react-router'
import { expect, test } from 'vitest'
import { AnalyticsConsent } from '../../shared/config/enumerations.ts'
import { F1TVAuthChannel } from '../../shared/ipc/f1tvAuth.ts'
import { currentRoute, type PageOptions, renderPage } from '../../test/support/pages.tsx'
import { useSubscriptionToken } from '../main_window/kit/accountTokens.ts'
import { SignIn } from './SignIn.tsx'

/**
 * With these steps done, only the pre-check can still come between signing in and the home page.
 */
const ALMOST_ONBOARDED = {
  analyticsConsent: AnalyticsConsent.DENIED,
  onboardingTutorialCompleted: true,
}

/** The page beside a reader of the cached tokens, which first finds none. */
function openSignIn({ config, answers }: PageOptions = {}) {
  let subscriptionToken: string | undefined
  // Stores the token as a side effect and passes the answer through, since the two sign-in
  // channels answer in different shapes.
  function succeed<Answer>(answer: Answer): Answer {
    subscriptionToken = 'token'
    return answer
  }
  // The reader sits outside the routes, so it stays mounted across navigation and has cached the
  // missing token before the sign-in. Its text changes only if the cache is renewed.
  const page = (
    <>
      <CachedToken />
      <Routes>
        <Route path="/f1tv/sign_in" element={<SignIn />} />
        <Route path="*" element={null} />
      </Routes>
    </>
  )
  return renderPage(page, {
    route: '/f1tv/sign_in',
    config,
    answers: {
      // Reads the variable at each call, so a request after the sign-in finds the token. Answers
      // of a single test come last and replace these.
      [F1TVAuthChannel.GET_TOKENS]: () => ({ subscriptionToken }),
      [F1TVAuthChannel.IS_REMEMBER_ME_AVAILABLE]: () => false,
      [F1TVAuthChannel.SIGN_IN_WITH_CREDENTIALS]: () => succeed({ success: true }),
      [F1TVAuthChannel.SIGN_IN]: () => succeed(true),
      ...answers,
    },
  })
}

function CachedToken() {
  // An `output` element has the role `status`, by which the test finds it.
  return <output>{useSubscriptionToken().data?.subscriptionToken}</output>
}

async function click(...texts: string[]): Promise<void> {
  for (const text of texts) {
    // The selector passes over the same words in headings and other elements.
    const element = await screen.findByText(text, { selector: 'button, span' })
    await act(async () => fireEvent.click(element))
  }
}

// Both ways of signing in must renew the cache, but only the second marks the account setup as
// completed.
test.each([
  ['Sign In', false],
  ['Sign in using Ravelton', true],
])(
  'after "%s" the next page finds the new token in the cache',
  async (choice, isSetupCompleted) => {
    const { main } = await openSignIn()
    await click('F1 TV', choice)

    await expect.poll(currentRoute).toBe('/onboarding/analytics')
    expect(screen.getByRole('status').textContent).toBe('token')
    expect(main.config.accountSetupCompleted).toBe(isSetupCompleted)
  },
)

test('a user who is signed in already is sent on', async () => {
  const answers = { [F1TVAuthChannel.GET_TOKENS]: () => ({ subscriptionToken: 'token' }) }
  await openSignIn({ config: ALMOST_ONBOARDED, answers })
  await expect.poll(currentRoute).toBe('/onboarding/pre-check')
})

// The first answer reports success but its body holds no token, so the page must go by the token.
// The free series then skips the pre-check and leads straight home.
test('a sign-in without a token changes nothing; a free series leads past the pre-check', async () => {
  const { main } = await openSignIn({
    config: { ...ALMOST_ONBOARDED, experimentalNascarEnabled: true },
    answers: {
      'fiawecplus:auth:sign-in': () => true,
      'fiawecplus:auth:get-tokens': () => ({ body: {}, expiresAt: 0 }),
    },
  })
  await click('FIAWEC+ (beta)')
  expect([currentRoute(), main.config.accountSetupCompleted]).toEqual(['/f1tv/sign_in', false])

  await click('NASCAR (beta)')
  await expect.poll(currentRoute).toBe('/home')
})

// The sign-in would answer false here, so reaching the home page shows that the stored token was
// enough.
test('an account of another series that is still signed in leads on without a second sign-in', async () => {
  const { main } = await openSignIn({
    config: ALMOST_ONBOARDED,
    answers: {
      'fiawecplus:auth:sign-in': () => false,
      'fiawecplus:auth:get-tokens': () => ({ body: { access_token: 'token' }, expiresAt: 1 }),
    },
  })
  await click('FIAWEC+ (beta)')
  await expect.poll(currentRoute).toBe('/home')
  expect(main.requests('fiawecplus:auth:sign-in')).toEqual([])
})

test('a double click starts one sign-in', async () => {
  const { main } = await openSignIn({ answers: { [F1TVAuthChannel.SIGN_IN]: () => false } })
  await click('F1 TV')
  const choice = screen.getByText('Sign in using Ravelton')
  // `detail` is the browser's count of clicks in a row, 2 for the second half of a double click.
  // The sign-in answers false, so the first click doesn't lead away from the page.
  for (const detail of [1, 2]) await act(async () => fireEvent.click(choice, { detail }))
  expect(main.requests(F1TVAuthChannel.SIGN_IN)).toHaveLength(1)
})
