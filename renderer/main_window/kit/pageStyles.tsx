/*
 * Puts CSS rules on the whole document while the component that renders them is mounted. Both
 * components take their colours from the current theme, so a switch between dark and light
 * restyles the page.
 */
import GlobalStyles from '@mui/material/GlobalStyles'
import { alpha, useTheme } from '@mui/material/styles'
import { CAPTURE_ACTIVE_CLASS } from '../../../shared/capture.ts'
import { NOTIFICATION_CONTAINER_CLASS } from './notifications.tsx'

export function GlobalPageStyles() {
  const { palette } = useTheme()
  // A percentage height needs a parent with a height, so the whole chain from `html` to `#root`
  // gets one.
  return (
    <GlobalStyles
      styles={{
        'html, body, #root': {
          boxSizing: 'border-box',
          minHeight: '100%',
          height: '100%',
          backgroundColor: palette.background.default,
          colorScheme: palette.mode,
        },
        [`.${CAPTURE_ACTIVE_CLASS} .${NOTIFICATION_CONTAINER_CLASS}`]: { display: 'none' },
      }}
    />
  )
}

/** Slim scrollbars that show only while the pointer is over what scrolls. */
export function ScrollbarStyles({ width = 4 }: { width?: number }) {
  const { palette } = useTheme()
  // The thumb is transparent rather than absent, so the bar keeps its space and nothing shifts on
  // hover.
  return (
    <GlobalStyles
      styles={{
        '::-webkit-scrollbar': { width, height: width },
        '::-webkit-scrollbar-track, ::-webkit-scrollbar-corner': { background: 'transparent' },
        '::-webkit-scrollbar-thumb': { borderRadius: 4, background: 'transparent' },
        ':hover::-webkit-scrollbar-thumb': { background: alpha(palette.text.primary, 0.3) },
      }}
    />
  )
}
