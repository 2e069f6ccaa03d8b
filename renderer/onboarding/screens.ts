export { OnboardingAccountSetup } from './OnboardingAccountSetup.tsx'
export { OnboardingAnalytics } from './OnboardingAnalytics.tsx'
export { OnboardingTutorial } from './OnboardingTutorial.tsx'
