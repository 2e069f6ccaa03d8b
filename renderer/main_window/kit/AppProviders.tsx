import type { PropsWithChildren } from 'react'
import { AppThemeProvider } from './AppThemeProvider.tsx'
import { LocaleProvider } from './LocaleProvider.tsx'
import { NotificationQueue } from './notifications.tsx'
import { ConfigProvider, FailedSaveNotice } from './useConfig.tsx'
import { WatchPartyProvider } from './useWatchPartyKeys.tsx'

/** What every screen relies on. Nothing shows until the main process has answered the outer two. */
export function AppProviders({ children }: PropsWithChildren) {
  return (
    <ConfigProvider>
      <WatchPartyProvider>
        <LocaleProvider>
          <AppThemeProvider>
            <NotificationQueue>
              <FailedSaveNotice />
              {children}
            </NotificationQueue>
          </AppThemeProvider>
        </LocaleProvider>
      </WatchPartyProvider>
    </ConfigProvider>
  )
}
