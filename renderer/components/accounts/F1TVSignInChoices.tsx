/*
 * Lists the browser ways to sign in to F1 TV: a link to the companion extension, the embedded
 * window and Google Chrome. The last two go through signIn, which calls onSignedIn only after a
 * successful attempt. Their errors are handled per row: the embedded window's are logged, Chrome's
 * are shown to the user.
 */
import ExtensionOutlined from '@mui/icons-material/ExtensionOutlined'
import WebAssetOutlined from '@mui/icons-material/WebAssetOutlined'
import { errorMessage } from '../../../shared/errors.ts'
import { shortLink } from '../../main_window/kit/makerLinks.ts'
import { logFailure } from './logFailure.ts'
import { ChromeIcon, SignInChoice } from './SignInChoice.tsx'
import { type BrowserWay, useAccountActions } from './useAccountActions.ts'

/** The three ways to sign in to F1 TV through a browser, as rows of a list. */
export function F1TVSignInChoices({ onSignedIn }: { onSignedIn?: () => unknown }) {
  const { signInToF1TV } = useAccountActions()

  // An attempt that resolves to false ends quietly. Errors are left to the caller's catch, and
  // that includes errors from onSignedIn, since it is awaited here.
  async function signIn(way: BrowserWay): Promise<void> {
    if (await signInToF1TV(way)) await onSignedIn?.()
  }

  return (
    <>
      <SignInChoice
        icon={<ExtensionOutlined />}
        title="Sign in using Ravelton companion extension"
        subtitle="Install the companion browser extension to sign in, and use your existing browser (via Google Chrome Webstore and Mozilla addons)"
        href={shortLink('/extension')}
      />
      <SignInChoice
        icon={<WebAssetOutlined />}
        title="Sign in using Ravelton"
        subtitle="Use Ravelton's embedded browser to sign in with your F1 TV account"
        onClick={() => signIn('signIn').catch(logFailure('the sign-in window failed'))}
      />
      <SignInChoice
        icon={<ChromeIcon />}
        title="Sign in using Google Chrome"
        subtitle="If the embedded browser doesn't work, you can sign in using Google Chrome"
        onClick={() => signIn('signInWithBrowser').catch(showSignInFailure)}
      />
    </>
  )
}

/**
 * Shared with SignInProviderList. The alert blocks the window until the user dismisses it.
 */
export function showSignInFailure(error: unknown): void {
  window.alert(`Error while signing in: ${errorMessage(error)}`)
}
