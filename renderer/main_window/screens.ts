export { SearchResultsPage } from '../content/SearchResultsPage.tsx'
export { HomePage } from './home/HomePage.tsx'
export { SettingsRoute } from './settings/SettingsRoute.tsx'
export { StartGate } from './start/StartGate.tsx'
