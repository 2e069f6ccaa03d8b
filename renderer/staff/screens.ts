export { DevPage } from './DevPage.tsx'
export { AdminSessionsPage } from './session-offsets/AdminSessionsPage.tsx'
