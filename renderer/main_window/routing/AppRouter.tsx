import { HashRouter, useRoutes } from 'react-router'
import { useConfig } from '../kit/useConfig.tsx'
import { SettingsDialogHost } from '../settings/SettingsDialogHost.tsx'
import { AnalyticsTracker } from './AnalyticsTracker.tsx'
import { getRoutes } from './routes.ts'

/** Shows the screen that the fragment of the window's address names. */
export function AppRouter() {
  return (
    <HashRouter>
      <SettingsDialogHost>
        <AnalyticsTracker />
        <CurrentScreen />
      </SettingsDialogHost>
    </HashRouter>
  )
}

function CurrentScreen() {
  const { config } = useConfig()
  return useRoutes(getRoutes(config).map(([path, Screen]) => ({ path, element: <Screen /> })))
}
