export { FIAWECPlusIndexPage } from './FIAWECPlusIndexPage.tsx'
export { IndycarIndexPage } from './IndycarIndexPage.tsx'
export { IndycarOnboardsPage } from './IndycarOnboardsPage.tsx'
