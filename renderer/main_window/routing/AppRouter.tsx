import { useLayoutEffect } from 'react'
import { HashRouter, NavigationType, useLocation, useNavigationType, useRoutes } from 'react-router'
import { useConfig } from '../kit/useConfig.tsx'
import { SettingsDialogHost } from '../settings/SettingsDialogHost.tsx'
import { AnalyticsTracker } from './AnalyticsTracker.tsx'
import { getRoutes } from './routes.ts'
import { ScreenBoundary } from './ScreenBoundary.tsx'

/** Shows the screen that the fragment of the window's address names. */
export function AppRouter() {
  return (
    <HashRouter>
      <SettingsDialogHost>
        <AnalyticsTracker />
        <ScreenBoundary>
          <CurrentScreen />
        </ScreenBoundary>
      </SettingsDialogHost>
    </HashRouter>
  )
}

function CurrentScreen() {
  const { config } = useConfig()
  const { pathname } = useLocation()
  const navigationType = useNavigationType()

  // A new screen starts at its top. Going back, the browser restores where the user was.
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new query on the same screen keeps its place
  useLayoutEffect(() => {
    if (navigationType !== NavigationType.Pop) window.scrollTo(0, 0)
  }, [pathname])

  return useRoutes(getRoutes(config).map(([path, Screen]) => ({ path, element: <Screen /> })))
}
