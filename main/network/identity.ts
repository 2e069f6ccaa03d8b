import { app } from 'electron'

/** How the application names itself to the maker's services. */
export function getIdentityHeaders(): Record<string, string> {
  return {
    'user-agent': `rv/v${app.getVersion()} platform/${process.platform}`,
    'x-requested-with': 'com.ravelton.app',
  }
}
