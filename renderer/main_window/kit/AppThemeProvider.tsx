import { ThemeProvider } from '@mui/material/styles'
import type { PropsWithChildren } from 'react'
import { ColorTheme } from '../../../shared/config/enumerations.ts'
import { getTheme } from './theme.ts'
import { useConfig } from './useConfig.tsx'

/** The user's theme, or `forceTheme` for a subtree that has only one look. */
export function AppThemeProvider({
  children,
  forceTheme,
}: PropsWithChildren<{ forceTheme?: ColorTheme }>) {
  const { config } = useConfig()
  const isDark = (forceTheme ?? config.colorTheme) === ColorTheme.DARK
  return <ThemeProvider theme={getTheme(isDark ? 'dark' : 'light')}>{children}</ThemeProvider>
}
