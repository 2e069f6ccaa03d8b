import type { Config } from '../../../shared/config/config.ts'
import { AnalyticsConsent } from '../../../shared/config/enumerations.ts'

/** The first step of the onboarding that the user hasn't taken, or the home screen. */
export function getRouteAfterSignIn(config: Config): string {
  if (config.analyticsConsent === AnalyticsConsent.PENDING) return '/onboarding/analytics'
  if (!config.onboardingTutorialCompleted) return '/onboarding/tutorial'
  if (!config.onboardingPrecheckCompleted) return '/onboarding/pre-check'
  return '/home'
}
