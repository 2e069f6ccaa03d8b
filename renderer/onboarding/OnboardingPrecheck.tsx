/*
 * Shows the pre-check list and lets the user continue whatever it reports. `useCheckRun` supplies
 * the callback through which the checks report, the results for the debug view and the number of
 * the run. The button and the right arrow key share one way out, which records the event, stores
 * the completion and opens the home page.
 */
import ArrowForward from '@mui/icons-material/ArrowForward'
import FactCheck from '@mui/icons-material/FactCheckTwoTone'
import Button from '@mui/material/Button'
import Stack from '@mui/material/Stack'
import { Navigate, useNavigate } from 'react-router'
import { CommunityHelpNotice } from '../components/community/CommunityHelpNotice.tsx'
import { F1TVSubscriptionNotice } from '../components/content/F1TVSubscriptionNotice.tsx'
import { trackEvent } from '../main_window/kit/analytics.ts'
import { DebugTree } from '../main_window/kit/DebugTree.tsx'
import { useConfig } from '../main_window/kit/useConfig.tsx'
import { usePageKeys } from '../main_window/kit/usePageKeys.ts'
import { PrecheckChecks } from '../troubleshooting/checkLists.tsx'
import { useCheckRun } from '../troubleshooting/framework/useCheckRun.ts'
import { OnboardingPage } from './OnboardingPage.tsx'

/** Shows what could stand in the way of watching. Nothing that it finds holds the user back. */
export function OnboardingPrecheck() {
  const { config, updateConfig } = useConfig()
  const navigate = useNavigate()
  // `runNumber` is the key of the stack below. A new number mounts the notices and checks afresh,
  // so that none keeps its state from the run before.
  const { results, onStateChange, runNumber, showsDebugView } = useCheckRun()

  // Neither the config update nor the navigation is awaited, so a slow write doesn't hold the user
  // on the page.
  function continueToApp(): void {
    trackEvent('onboarding', { stage: 'precheck', complete: true })
    void updateConfig({ onboardingPrecheckCompleted: true })
    void navigate('/home', { replace: true })
  }
  usePageKeys('right', continueToApp)

  // Covers a visit after the pre-check was completed. It stands below the hooks because they must
  // be called in the same order on every render.
  if (config.onboardingPrecheckCompleted) return <Navigate to="/home" replace />

  return (
    <OnboardingPage
      isWide
      Icon={FactCheck}
      heading="Pre-check"
      subheading="Let's make sure everything is in order"
    >
      <Stack key={runNumber} spacing={2} sx={{ width: '100%', my: 2 }}>
        <CommunityHelpNotice />
        <F1TVSubscriptionNotice disableGutters />
        <PrecheckChecks onStateChange={onStateChange} />
        {showsDebugView && <DebugTree data={results} />}
      </Stack>
      <Button
        variant="contained"
        size="large"
        endIcon={<ArrowForward />}
        onClick={continueToApp}
        sx={{ mt: 2, py: 2, fontWeight: 700 }}
      >
        Continue to app
      </Button>
    </OnboardingPage>
  )
}
