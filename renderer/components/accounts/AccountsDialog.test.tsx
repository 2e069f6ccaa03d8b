/*
 * Tests the accounts dialog as a user sees it, against a main process played by a table of answers
 * per channel. openDialog keeps the signed-in email in a closure, so signing in, reading tokens
 * and signing out affect one another as in a real session. Each test replaces just the answers
 * that it is about and then works through visible texts and labels.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react'
import { expect, test } from 'vitest'
import type { F1TVAuthTokens } from '../../../shared/f1tv/tokens.ts'
import { F1TVAuthChannel } from '../../../shared/ipc/f1tvAuth.ts'
import type { StayLiveTokens } from '../../../shared/ipc/stayLiveAuth.ts'
import { type PageOptions, renderPage } from '../../../test/support/pages.tsx'
import { AccountsDialog } from './AccountsDialog.tsx'
import { AccountProvider } from './accountDescriptors.ts'

const PLATFORM_TOKENS: StayLiveTokens = { body: { access_token: 'token' }, expiresAt: 1 }

/** The dialog before a main process that signs in whoever gives the password "right". */
function openDialog({ config, answers }: PageOptions = {}, provider?: AccountProvider) {
  // The whole session of the fake main process: a right password sets it, signing out clears it,
  // and the tokens and the refreshed profile are derived from it.
  let email: string | undefined
  // Read as seconds, as is usual for exp in a token, 4_000_000_000 falls in the year 2096, so the
  // token is far from expiring.
  const subscriptionTokenPayload = { SubscribedProduct: 'F1 TV Pro Annual', exp: 4_000_000_000 }
  const getTokens = (): F1TVAuthTokens =>
    email ? { subscriptionToken: 'token', subscriptionTokenPayload } : {}

  // The caller's answers are spread last, so they win over the defaults for the same channel.
  return renderPage(<AccountsDialog open onClose={() => {}} defaultProvider={provider} />, {
    config,
    answers: {
      [F1TVAuthChannel.GET_TOKENS]: getTokens,
      // Without this the form has no "Remember me" checkbox for the sign-in test to click.
      [F1TVAuthChannel.IS_REMEMBER_ME_AVAILABLE]: () => true,
      [F1TVAuthChannel.GET_PROFILE]: () => undefined,
      [F1TVAuthChannel.REFRESH_PROFILE]: () => ({
        email: email ?? null,
        firstName: null,
        lastName: null,
      }),
      [F1TVAuthChannel.RENEW_TOKENS]: () => 'token',
      [F1TVAuthChannel.SIGN_IN_WITH_CREDENTIALS]: (login, password) => {
        // The empty message makes the form fall back to its own "Unknown error".
        if (password !== 'right') return { success: false, message: '', code: '' }
        email = login
        return { success: true }
      },
      [F1TVAuthChannel.SIGN_OUT]: () => {
        email = undefined
        return true
      },
      'indycar:auth:get-tokens': () => null,
      'fiawecplus:auth:get-tokens': () => null,
      ...answers,
    },
  })
}

/**
 * Waits for the text to appear, then clicks inside an async act so that updates started by the
 * click are applied before the test goes on.
 */
const click = async (text: string) => {
  const element = await screen.findByText(text)
  await act(async () => fireEvent.click(element))
}

/**
 * Only the first field needs waiting for: the form may still be on its way in, for instance after
 * a sign-out, but its fields appear together.
 */
async function signInAs(email: string, password: string): Promise<void> {
  fireEvent.change(await screen.findByLabelText('Email'), { target: { value: email } })
  fireEvent.change(screen.getByLabelText('Password'), { target: { value: password } })
  await click('Sign In')
}

// Statuses are in tab order. "Coming soon" is left out of the total, so four tabs make "of 3". In
// the second row, "Signed in" and "No account needed" both count as connected, which gives 2.
test.each<[header: string, statuses: string[], options: PageOptions]>([
  ['0 of 3', ['Not connected', 'Not connected', 'Coming soon', 'Not connected'], {}],
  [
    '2 of 3',
    ['Not connected', 'Signed in', 'No account needed', 'Coming soon'],
    {
      config: {
        experimentalNascarEnabled: true,
        experimentalIndycarEnabled: false,
        experimentalWECEnabled: false,
      },
      answers: {
        'indycar:auth:get-tokens': () => PLATFORM_TOKENS,
        'indycar:auth:get-user': () => ({ user: null }),
      },
    },
  ],
])('%s are connected: %j', async (header, statuses, options) => {
  await openDialog(options)
  await screen.findByText(`${header} connected`)
  await expect
    .poll(() => screen.getAllByRole('tab').map((tab) => tab.textContent))
    .toEqual(statuses.map((status) => expect.stringContaining(status)))
})

test('signing in, renewing, and signing in as somebody else', async () => {
  const { main } = await openDialog()
  await signInAs('first@example.org', 'wrong')
  expect((await screen.findByRole('alert')).textContent).toBe('Error: Unknown error')

  // Clicked between the two attempts, so the requests checked below must carry false first and
  // then true.
  await click('Remember me')
  await signInAs('first@example.org', 'right')
  await screen.findByText('first@example.org')
  await expect.poll(() => main.config.accountSetupCompleted).toBe(true)
  // Skips the email and password of each request and keeps the third argument.
  expect(
    main.requests(F1TVAuthChannel.SIGN_IN_WITH_CREDENTIALS).map(([, , remember]) => remember),
  ).toEqual([false, true])

  await click('Renew token')
  await screen.findByText('Token renewed just now')

  // The second sign-in uses another email, so details left over from the first account would make
  // the test fail.
  await click('Sign out')
  await signInAs('second@example.org', 'right')
  await screen.findByText('second@example.org')
})

test("a renewal that didn't take place isn't reported as done", async () => {
  await openDialog({ answers: { [F1TVAuthChannel.RENEW_TOKENS]: () => false } })
  await signInAs('first@example.org', 'right')
  await click('Renew token')

  // The button is enabled again only when the renewal has ended. Looking for the notice earlier
  // would pass even if it were about to appear.
  await waitFor(() => expect(screen.getByText('Renew token')).toHaveProperty('disabled', false))
  expect(screen.queryByText('Token renewed just now')).toBeNull()
})

test('an account that the platform has signed out shows as such', async () => {
  // Tokens exist at first, so the account looks signed in until its user is asked for; that answer
  // drops the tokens and reports the sign-out.
  let tokens: StayLiveTokens | null = PLATFORM_TOKENS
  const answers: PageOptions['answers'] = {
    'indycar:auth:get-tokens': () => tokens,
    'indycar:auth:get-user': () => {
      tokens = null
      return { user: null, signedOut: true }
    },
  }
  await openDialog({ answers }, AccountProvider.INDYCAR)
  await screen.findByText('Not signed in')
})

test("a failure of Chrome's sign-in is shown, and the choices work again", async () => {
  const failToFindChrome = () => Promise.reject(new Error('Failed to find Chrome executable'))
  await openDialog({ answers: { [F1TVAuthChannel.SIGN_IN_WITH_CHROME]: failToFindChrome } })
  await click('Google Chrome')

  await screen.findByText("Couldn't sign in: Failed to find Chrome executable")
  // The text sits inside the row's button, and the disabled look is a class on that button, hence
  // closest.
  expect(screen.getByText('Embedded browser').closest('button')?.className).not.toContain(
    'Mui-disabled',
  )
})
