import type { ConfigLayer } from '../../shared/config/config.ts'
import type { AnalyticsConsent } from '../../shared/config/enumerations.ts'

/** The settings of a user who has been through the onboarding. */
export const ONBOARDED = {
  accountSetupCompleted: true,
  // Benchmarks run on plain Node, which can't load an enumeration.
  analyticsConsent: 'denied' as AnalyticsConsent,
  onboardingTutorialCompleted: true,
  onboardingPrecheckCompleted: true,
} satisfies ConfigLayer
