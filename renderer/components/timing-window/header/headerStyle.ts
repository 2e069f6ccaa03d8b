import type { Theme } from '@mui/material/styles'

export const HEADER_HEIGHT_PX = 60

/** The background of everything that stays in view while the page scrolls under it. */
export function barBackground({ palette }: Theme): string {
  return palette.mode === 'dark' ? 'rgba(0, 0, 0, 0.95)' : 'rgba(238, 238, 238, 0.95)'
}
