/*
 * Lists all services for signing in. The F1 TV row only opens and closes a section with the
 * credentials form and the browser ways, while a row of another series starts its sign-in at once.
 * Whichever way succeeds, onSignedIn is called afterwards.
 */
import Box from '@mui/material/Box'
import Collapse from '@mui/material/Collapse'
import Divider from '@mui/material/Divider'
import { useState } from 'react'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { AccountLogo } from './AccountLogo.tsx'
import {
  ACCOUNT_DESCRIPTORS,
  AccountKind,
  AccountProvider,
  isAccountEnabled,
} from './accountDescriptors.ts'
import { F1TVCredentialsForm } from './F1TVCredentialsForm.tsx'
import { F1TVSignInChoices, showSignInFailure } from './F1TVSignInChoices.tsx'
import { AlternativesDivider, SignInChoice } from './SignInChoice.tsx'
import { useAccountActions } from './useAccountActions.ts'

/**
 * Also the order of the rows. As const keeps the element type to these three, so signInTo doesn't
 * accept F1 TV, which has its own section.
 */
const OTHER_SERIES = [
  AccountProvider.INDYCAR,
  AccountProvider.NASCAR,
  AccountProvider.FIAWEC_PLUS,
] as const

/** Every service's ways to sign in, for a user who has none yet. */
export function SignInProviderList({ onSignedIn }: { onSignedIn?: () => unknown }) {
  const { config } = useConfig()
  const { refreshAccount, signInToOtherSeries } = useAccountActions()
  const [isF1TVOpen, setIsF1TVOpen] = useState(false)

  async function signInTo(provider: (typeof OTHER_SERIES)[number]): Promise<void> {
    if (await signInToOtherSeries(provider)) await onSignedIn?.()
  }

  // The form has already signed in by now, so what remains is to refresh the account. This is
  // awaited first, so onSignedIn isn't called if the refresh fails; the form then shows the error.
  async function completeCredentialsSignIn(): Promise<void> {
    await refreshAccount(AccountProvider.F1TV)
    await onSignedIn?.()
  }

  // The section is unmounted when closed, so a typed email or password is gone when it is opened
  // again.
  return (
    <Box sx={{ py: 1 }}>
      <SignInChoice
        icon={<AccountLogo provider={AccountProvider.F1TV} />}
        title="F1 TV"
        subtitle="Sign in with your F1 TV account"
        expanded={isF1TVOpen}
        onClick={() => setIsF1TVOpen(!isF1TVOpen)}
      />
      <Collapse in={isF1TVOpen} unmountOnExit>
        <F1TVCredentialsForm onSignedIn={completeCredentialsSignIn} />
        <AlternativesDivider />
        <F1TVSignInChoices onSignedIn={onSignedIn} />
        <Divider sx={{ my: 1 }} />
      </Collapse>

      {OTHER_SERIES.map((provider) => {
        const descriptor = ACCOUNT_DESCRIPTORS[provider]
        const { name, kind } = descriptor
        // Decides both the title's suffix and whether the row can be clicked, so a row marked
        // "(coming soon)" is always disabled.
        const isEnabled = isAccountEnabled(descriptor, config)
        return (
          <SignInChoice
            key={provider}
            icon={<AccountLogo provider={provider} />}
            title={`${name} ${isEnabled ? '(beta)' : '(coming soon)'}`}
            subtitle={
              kind === AccountKind.FREE
                ? `Continue with ${name} (no account required)`
                : `Sign in with your ${name} account`
            }
            disabled={!isEnabled}
            onClick={() => signInTo(provider).catch(showSignInFailure)}
          />
        )
      })}
    </Box>
  )
}
