import CssBaseline from '@mui/material/CssBaseline'
import { useEffect } from 'react'
import { AppProviders } from './AppProviders.tsx'
import { followClockOffset } from './followClockOffset.ts'
import { GlobalPageStyles, ScrollbarStyles } from './kit/pageStyles.tsx'
import { AppRouter } from './routing/AppRouter.tsx'

/** The one page application that every window shows. */
export function AppRoot() {
  useEffect(followClockOffset, [])

  return (
    <AppProviders>
      {window.f1rv.platform !== 'darwin' && <ScrollbarStyles />}
      <GlobalPageStyles />
      <CssBaseline />
      <AppRouter />
    </AppProviders>
  )
}
