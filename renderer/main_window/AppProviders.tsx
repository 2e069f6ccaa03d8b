import type { PropsWithChildren } from 'react'
import { AppThemeProvider } from './kit/AppThemeProvider.tsx'
import { LocaleProvider } from './kit/LocaleProvider.tsx'
import { NotificationQueue } from './kit/notifications.tsx'
import { ConfigProvider } from './kit/useConfig.tsx'
import { WatchPartyProvider } from './kit/useWatchPartyKeys.tsx'

/** What every screen relies on. Nothing shows until the main process has answered the outer two. */
export function AppProviders({ children }: PropsWithChildren) {
  return (
    <ConfigProvider>
      <WatchPartyProvider>
        <LocaleProvider>
          <AppThemeProvider>
            <NotificationQueue>{children}</NotificationQueue>
          </AppThemeProvider>
        </LocaleProvider>
      </WatchPartyProvider>
    </ConfigProvider>
  )
}
