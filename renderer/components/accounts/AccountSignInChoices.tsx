/*
 * Offers the ways to sign in to one service: a single button for the other series, or the
 * credentials form with three alternatives for F1 TV. Apart from the extension link, each way ends
 * in follow, which tracks the attempt as busy, calls onSignedIn on success and passes an error to
 * a handler. The sign-in itself is done by useAccountActions or, for credentials, by the form.
 */
import ExtensionOutlined from '@mui/icons-material/ExtensionOutlined'
import WebAssetOutlined from '@mui/icons-material/WebAssetOutlined'
import Box from '@mui/material/Box'
import Button from '@mui/material/Button'
import Stack from '@mui/material/Stack'
import { errorMessage } from '../../../shared/errors.ts'
import { shortLink } from '../../main_window/kit/makerLinks.ts'
import { useNotifications } from '../../main_window/kit/notifications.tsx'
import { useBusy } from '../../main_window/kit/useBusy.ts'
import { AccountProvider } from './accountDescriptors.ts'
import { F1TVCredentialsForm } from './F1TVCredentialsForm.tsx'
import { logFailure } from './logFailure.ts'
import { AlternativesDivider, ChromeIcon, SignInChoice } from './SignInChoice.tsx'
import { useAccountActions } from './useAccountActions.ts'

interface AccountSignInChoicesProps {
  provider: AccountProvider
  onSignedIn?: () => void
}

/** One service's ways to sign in. */
export function AccountSignInChoices({ provider, onSignedIn }: AccountSignInChoicesProps) {
  const { completeF1TVSignIn, signInToF1TV, signInToOtherSeries } = useAccountActions()
  const { enqueue } = useNotifications()
  const [isBusy, run] = useBusy()

  function showFailure(error: unknown): void {
    enqueue(`Couldn't sign in: ${errorMessage(error)}`, { variant: 'error' })
  }

  // The attempt has already been started by the caller; run gets a function that waits for it. If
  // it resolves to false, nothing happens: no callback and no message. A rejection goes to
  // onFailure, which is the notification unless the caller passes another handler.
  function follow(attempt: Promise<boolean>, onFailure = showFailure): Promise<void> {
    return run(async () => (await attempt) && onSignedIn?.(), onFailure)
  }

  // This early return also narrows the provider's type, so signInToOtherSeries can't be given F1
  // TV.
  if (provider !== AccountProvider.F1TV) {
    return (
      <Button
        variant="contained"
        color="secondary"
        loading={isBusy}
        onClick={() => follow(signInToOtherSeries(provider))}
      >
        Sign in
      </Button>
    )
  }

  // The form signs in by itself and then waits for the promise that follow returns, so its own
  // busy time includes completeF1TVSignIn. The two browser rows are disabled by isBusy here.
  return (
    <Stack sx={{ gap: 1 }}>
      <F1TVCredentialsForm disableGutters onSignedIn={() => follow(completeF1TVSignIn())} />
      <AlternativesDivider />
      <Box sx={{ mx: -2, mt: -1 }}>
        <SignInChoice
          dense
          icon={<ExtensionOutlined />}
          title="Companion extension"
          subtitle="Sign in from your own browser"
          href={shortLink('/extension')}
        />
        <SignInChoice
          dense
          icon={<WebAssetOutlined />}
          title="Embedded browser"
          subtitle="Sign in inside Ravelton"
          disabled={isBusy}
          onClick={() => follow(signInToF1TV('signIn'), logFailure('the sign-in window failed'))}
        />
        <SignInChoice
          dense
          icon={<ChromeIcon />}
          title="Google Chrome"
          subtitle="Use Chrome if the embedded browser fails"
          disabled={isBusy}
          onClick={() => follow(signInToF1TV('signInWithBrowser'))}
        />
      </Box>
    </Stack>
  )
}
