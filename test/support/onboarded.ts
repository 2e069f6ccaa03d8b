import type { ConfigLayer } from '../../shared/config/config.ts'
import { AnalyticsConsent } from '../../shared/config/enumerations.ts'

/** The settings of a user who has been through the onboarding. */
export const ONBOARDED = {
  accountSetupCompleted: true,
  analyticsConsent: AnalyticsConsent.DENIED,
  onboardingTutorialCompleted: true,
  onboardingPrecheckCompleted: true,
} satisfies ConfigLayer
