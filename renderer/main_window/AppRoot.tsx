import CssBaseline from '@mui/material/CssBaseline'
import { useEffect } from 'react'
import type { Remover } from '../../shared/remover.ts'
import { followClockOffset } from './followClockOffset.ts'
import { AppProviders } from './kit/AppProviders.tsx'
import { GlobalPageStyles, ScrollbarStyles } from './kit/pageStyles.tsx'
import { AppRouter } from './routing/AppRouter.tsx'

/** The one page application that every window shows. */
export function AppRoot() {
  useEffect(followClockOffset, [])
  useEffect(openLinksOnce, [])

  return (
    <AppProviders>
      {window.f1rv.platform !== 'darwin' && <ScrollbarStyles />}
      <GlobalPageStyles />
      <CssBaseline />
      <AppRouter />
    </AppProviders>
  )
}

/** The second click of a double click on a link would open a second window, such as another player of the same feed. */
function openLinksOnce(): Remover {
  function ignoreSecondClick(event: MouseEvent): void {
    const isOnLink = event.target instanceof Element && event.target.closest('a[target="_blank"]')
    if (event.detail > 1 && isOnLink) event.preventDefault()
  }
  document.addEventListener('click', ignoreSecondClick)
  return () => document.removeEventListener('click', ignoreSecondClick)
}
