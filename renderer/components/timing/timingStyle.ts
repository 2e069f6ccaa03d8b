import { blue, green, purple, red, yellow } from '@mui/material/colors'
import { DISPLAY_FONT } from '../../main_window/kit/theme.ts'

/** The sport's colours, by what they mean. */
export const timingHues = {
  personalBest: green,
  overallBest: purple,
  notImproved: yellow,
  pitStatus: red,
  inPit: blue,
} as const

/** For every number that changes in place. */
export const figures = {
  fontFamily: DISPLAY_FONT,
  fontWeight: 700,
  fontVariantNumeric: 'tabular-nums lining-nums',
  whiteSpace: 'nowrap',
} as const

/** The small word above or beside a value. */
export const caption = {
  fontFamily: DISPLAY_FONT,
  fontSize: 10,
  fontWeight: 600,
  letterSpacing: 0.8,
  lineHeight: 1.2,
  textTransform: 'uppercase',
  whiteSpace: 'nowrap',
} as const

export const DIMMED_OPACITY = 0.3
