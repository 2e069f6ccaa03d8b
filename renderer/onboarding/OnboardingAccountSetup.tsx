/*
 * Asks for the first sign-in, and is passed over once `accountSetupCompleted` is set. Signing in
 * doesn't navigate: it only writes that flag, and the render with the changed config then
 * redirects to the analytics page.
 */
import AccountCircle from '@mui/icons-material/AccountCircleTwoTone'
import Card from '@mui/material/Card'
import Typography from '@mui/material/Typography'
import { Navigate } from 'react-router'
import { SignInProviderList } from '../components/accounts/SignInProviderList.tsx'
import { CommunityLinks } from '../components/community/CommunityLinks.tsx'
import { useConfig } from '../main_window/kit/useConfig.tsx'
import { OnboardingPage } from './OnboardingPage.tsx'

export function OnboardingAccountSetup() {
  const { config, updateConfig } = useConfig()
  // `replace` keeps this page out of the history. Otherwise going back would land here and be sent
  // forward again.
  if (config.accountSetupCompleted) return <Navigate to="/onboarding/analytics" replace />

  return (
    <OnboardingPage
      Icon={AccountCircle}
      heading="Account setup"
      subheading="Choose the streaming service that you want to start with"
    >
      <Typography variant="body2" color="textSecondary">
        After the initial setup, you can add your other streaming accounts.
      </Typography>
      <Card sx={{ width: '100%', mt: 2 }}>
        <SignInProviderList onSignedIn={() => updateConfig({ accountSetupCompleted: true })} />
      </Card>
      <CommunityLinks hideGithub />
    </OnboardingPage>
  )
}
