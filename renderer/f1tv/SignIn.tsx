/*
 * Shows the sign-in form and moves on to the onboarding route once the user is signed in. Two
 * paths set the signed-in flag: the token check that runs in the effect, and the provider list's
 * callback after a sign-in on this screen. Until the first check has ended, a loading indicator
 * takes the form's place, so a user who already has a token doesn't see the form flash by.
 */
import Box from '@mui/material/Box'
import Card from '@mui/material/Card'
import Stack from '@mui/material/Stack'
import Typography from '@mui/material/Typography'
import { useEffect, useState } from 'react'
import { Navigate } from 'react-router'
import { SignInProviderList } from '../components/accounts/SignInProviderList.tsx'
import { CommunityLinks } from '../components/community/CommunityLinks.tsx'
import { Disclaimer } from '../components/community/Disclaimer.tsx'
import { TokenKey, useRefreshTokens } from '../main_window/kit/accountTokens.ts'
import { LoadingIndicator } from '../main_window/kit/LoadingIndicator.tsx'
import { getRouteAfterSignIn } from '../main_window/kit/onboardingRoute.ts'
import { DISPLAY_FONT, displayHeading } from '../main_window/kit/theme.ts'
import { useConfig } from '../main_window/kit/useConfig.tsx'
import { SeriesTypingBanner } from './SeriesTypingBanner.tsx'

/** Where a user without an account arrives. Moves on as soon as there is one. */
export function SignIn() {
  const target = getRouteAfterSignIn(useConfig().config)
  const refreshTokens = useRefreshTokens()
  const [isLoading, setIsLoading] = useState(true)
  const [isSignedIn, setIsSignedIn] = useState(false)

  // A new target means that another window went on, perhaps signed in.
  useEffect(() => {
    async function checkTokens(): Promise<void> {
      // Without a subscription token the check ends here, and the form appears as soon as loading
      // is cleared.
      if (!(await window.f1rv.f1tvAuth.getTokens()).subscriptionToken) return
      // Awaited before the flag is set, so the redirect waits for the refresh. If the refresh
      // rejects, the flag stays false and the form is shown.
      await refreshTokens(TokenKey.F1TV)
      setIsSignedIn(true)
    }
    // A failure is logged and nothing more. Loading ends either way, otherwise the indicator would
    // stay for good.
    checkTokens()
      .catch((error) => console.warn('[accounts] could not read the tokens', error))
      .finally(() => setIsLoading(false))
  }, [target, refreshTokens])

  // Tested before isLoading, because the check sets this flag while loading is still true. With
  // replace, going back in the history doesn't lead to this screen again.
  if (isSignedIn) return <Navigate to={target} replace />
  if (isLoading) return <LoadingIndicator sx={{ height: '100vh' }} />
  return (
    <>
      <Stack
        component="main"
        sx={{ minHeight: '100vh', alignItems: 'center', justifyContent: 'center', px: 2, pt: 4 }}
      >
        <Typography variant="h1" align="center" sx={displayHeading}>
          <Light>Welcome to</Light> Ravelton <Light>for</Light> <SeriesTypingBanner />
        </Typography>
        <Typography
          component="p"
          variant="h5"
          color="textSecondary"
          sx={{ fontFamily: DISPLAY_FONT, mt: 1, mb: 3 }}
        >
          To get started, sign in with your account:
        </Typography>
        <Card
          sx={{ width: '100%', maxWidth: 'sm', border: 1, borderColor: 'divider', borderRadius: 2 }}
        >
          <SignInProviderList onSignedIn={() => setIsSignedIn(true)} />
        </Card>
        <Typography
          variant="body2"
          color="textSecondary"
          align="center"
          sx={{ maxWidth: '50%', mt: 2, textWrap: 'balance' }}
        >
          Your credentials are never shared with anyone. Your session tokens are saved just like in
          your browser, as cookies written to disk. If you choose “Remember me”, your login is also
          stored in your device’s secure storage so you stay signed in.
        </Typography>
        <CommunityLinks title="Need help?" hideGithub />
      </Stack>
      <Disclaimer />
    </>
  )
}

function Light({ children }: { children: string }) {
  return (
    <Box component="span" sx={{ fontWeight: 500 }}>
      {children}
    </Box>
  )
}
