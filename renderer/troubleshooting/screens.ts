export { TroubleshootingPage } from './TroubleshootingPage.tsx'
export { DiscordTroubleshootingPage } from './ticket/DiscordTroubleshootingPage.tsx'
