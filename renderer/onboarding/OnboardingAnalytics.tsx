/*
 * Stores whether the user shares usage data and moves on to the tutorial. The two buttons and the
 * effect for an earlier decision all go through `decide`, which writes the consent and the user id
 * in one update.
 */
import ArrowForward from '@mui/icons-material/ArrowForward'
import Insights from '@mui/icons-material/InsightsTwoTone'
import Button from '@mui/material/Button'
import Stack from '@mui/material/Stack'
import Typography from '@mui/material/Typography'
import { useEffect, useEffectEvent } from 'react'
import { useNavigate } from 'react-router'
import { AnalyticsConsent } from '../../shared/config/enumerations.ts'
import { ExternalLink } from '../main_window/kit/ExternalLink.tsx'
import { websiteLink } from '../main_window/kit/makerLinks.ts'
import { useConfig } from '../main_window/kit/useConfig.tsx'
import { OnboardingPage } from './OnboardingPage.tsx'

export function OnboardingAnalytics() {
  const { config, updateConfig } = useConfig()
  const navigate = useNavigate()

  // Without a second argument the stored id is kept. Sharing passes a fresh one, so consent never
  // continues under an id from before.
  function decide(analyticsConsent: AnalyticsConsent, userId = config.analyticsUserId): void {
    // `||` also replaces an empty id, which `??` would keep. With the stored id 'old', refusing
    // leaves 'old'; with none, it creates one.
    void updateConfig({ analyticsConsent, analyticsUserId: userId || crypto.randomUUID() })
    void navigate('/onboarding/tutorial', { replace: true })
  }

  const isDecided = config.analyticsConsent !== AnalyticsConsent.PENDING
  // An effect event sees the latest config without being a dependency, so the effect below runs
  // again only when `isDecided` changes. Going through `decide` also gives an id to a user who
  // decided but has none.
  const keepDecision = useEffectEvent(() => decide(config.analyticsConsent))
  useEffect(() => {
    if (isDecided) keepDecision()
  }, [isDecided])
  // This return has to stay below the hooks, which must run on every render. It keeps the question
  // from showing while the effect navigates away.
  if (isDecided) return null

  return (
    <OnboardingPage
      Icon={Insights}
      heading="App Analytics"
      subheading="Help Ravelton improve by sharing anonymous usage data. You can change your decision later in settings."
    >
      <Typography color="textSecondary" align="center">
        All data is collected using privacy preserving techniques and is not associated with you or
        your account.{' '}
        <ExternalLink href={websiteLink('/docs/privacy/app-analytics')}>
          Learn more about how Ravelton collects data
        </ExternalLink>
        .
      </Typography>
      <Stack spacing={2} sx={{ my: 5 }}>
        <Button
          variant="contained"
          size="large"
          endIcon={<ArrowForward />}
          onClick={() => decide(AnalyticsConsent.GRANTED, crypto.randomUUID())}
          sx={{ fontWeight: 700 }}
        >
          Share with Ravelton
        </Button>
        <Button onClick={() => decide(AnalyticsConsent.DENIED)} sx={{ fontWeight: 700 }}>
          Don't share
        </Button>
      </Stack>
    </OnboardingPage>
  )
}
