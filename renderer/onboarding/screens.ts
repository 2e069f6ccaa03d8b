export { OnboardingAccountSetup } from './OnboardingAccountSetup.tsx'
export { OnboardingAnalytics } from './OnboardingAnalytics.tsx'
export { OnboardingPrecheck } from './OnboardingPrecheck.tsx'
export { OnboardingTutorial } from './OnboardingTutorial.tsx'
