import Extension from '@mui/icons-material/ExtensionOutlined'
import Public from '@mui/icons-material/Public'
import ListItemButton from '@mui/material/ListItemButton'
import ListItemIcon from '@mui/material/ListItemIcon'
import ListItemText from '@mui/material/ListItemText'
import { errorMessage } from '../../../shared/errors.ts'
import { AppMark } from '../../main_window/kit/AppMark.tsx'
import { TokenKey, useRefreshTokens } from '../../main_window/kit/accountTokens.ts'
import { opensOutside } from '../../main_window/kit/ExternalLink.tsx'
import { shortLink } from '../../main_window/kit/makerLinks.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'

/** The three ways to sign in to F1 TV through a browser, as rows of a list. */
export function F1TVSignInChoices({ onSignedIn }: { onSignedIn?: () => unknown }) {
  const { updateConfig } = useConfig()
  const refreshTokens = useRefreshTokens()
  const { f1tvAuth } = window.f1rv

  async function signInWith(signIn: () => Promise<boolean>): Promise<void> {
    if (!(await signIn()) || !(await f1tvAuth.getTokens()).subscriptionToken) return
    await refreshTokens(TokenKey.F1TV)
    await updateConfig({ accountSetupCompleted: true })
    await onSignedIn?.()
  }

  // The sign-in window tells the user about its own failures; Chrome can't.
  const signInWithWindow = () =>
    signInWith(f1tvAuth.signIn).catch((error) => console.warn('[auth] sign-in failed:', error))
  const signInWithChrome = () =>
    signInWith(f1tvAuth.signInWithBrowser).catch((error) =>
      window.alert(`Error while signing in: ${errorMessage(error)}`),
    )

  return (
    <>
      <ListItemButton href={shortLink('/extension')} {...opensOutside}>
        <ListItemIcon>
          <Extension />
        </ListItemIcon>
        <ListItemText
          primary="Sign in using Ravelton companion extension"
          secondary="Install the companion browser extension to sign in, and use your existing browser (via Google Chrome Webstore and Mozilla addons)"
        />
      </ListItemButton>
      <ListItemButton onClick={signInWithWindow}>
        <ListItemIcon>
          <AppMark width={24} aria-hidden />
        </ListItemIcon>
        <ListItemText
          primary="Sign in using Ravelton"
          secondary="Use Ravelton's embedded browser to sign in with your F1 TV account"
        />
      </ListItemButton>
      <ListItemButton onClick={signInWithChrome}>
        <ListItemIcon>
          <Public />
        </ListItemIcon>
        <ListItemText
          primary="Sign in using Google Chrome"
          secondary="If the embedded browser doesn't work, you can sign in using Google Chrome"
        />
      </ListItemButton>
    </>
  )
}
