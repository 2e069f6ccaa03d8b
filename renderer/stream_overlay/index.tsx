// The page that streaming software lays over its video. It runs outside the application, without
// `window.f1rv`, and learns everything from the REST routes.

import GlobalStyles from '@mui/material/GlobalStyles'
import { ThemeProvider } from '@mui/material/styles'
import { createRoot } from 'react-dom/client'
import { HashRouter } from 'react-router'
import { invariant } from '../../shared/invariant.ts'
import '../main_window/kit/displayFont.css'
import { getTheme } from '../main_window/kit/theme.ts'
import './fonts/leagueSpartan.css'
import { StreamOverlayRoutes } from './StreamOverlayRoutes.tsx'

const theme = getTheme('dark')
const { palette, typography } = theme

const mountNode = document.getElementById('root')
invariant(mountNode, 'mountNode is not found')
createRoot(mountNode).render(
  <ThemeProvider theme={theme}>
    <GlobalStyles
      styles={{ body: { color: palette.text.primary, fontFamily: typography.fontFamily } }}
    />
    <HashRouter>
      <StreamOverlayRoutes />
    </HashRouter>
  </ThemeProvider>,
)
