/*
 * Draws a small square badge with the short name of a racing series. The series string picks a
 * built-in badge, then a customised colour may replace the built-in one: previews passed as a prop
 * are searched before the saved configuration. The resulting colour also decides the contrasting
 * text colour.
 */
import Avatar, { type AvatarProps } from '@mui/material/Avatar'
import { styled, useTheme } from '@mui/material/styles'
import type { ColorCustomization } from '../../../shared/config/colorCustomizations.ts'
import { racingSeriesColorCustomizations, Series } from '../../../shared/series.ts'
import { isReadableColor } from '../../main_window/kit/contrast.ts'
import { displayHeading } from '../../main_window/kit/theme.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'

interface SeriesLabelProps extends AvatarProps {
  series?: string
  /** For previews: these win over the saved customisations. */
  colorCustomizations?: readonly ColorCustomization[]
}

/** A badge without a colour takes the theme's secondary one. */
const BADGES = new Map<string | undefined, { text: string; color?: string; background?: string }>([
  [Series.FORMULA_1, { text: 'F1' }],
  [Series.FORMULA_2, { text: 'F2', color: '#009ddf' }],
  [Series.FORMULA_3, { text: 'F3', color: '#e45204' }],
  [
    Series.F1_ACADEMY,
    { text: 'F1A', color: '#BC0F80', background: 'linear-gradient(90deg, #BC0F80, #0FF)' },
  ],
  [Series.W_SERIES, { text: 'W', color: '#d9fa00' }],
  [Series.PSC, { text: 'PSC', color: '#4178b1' }],
])

const Badge = styled(Avatar)(({ theme }) => ({
  ...displayHeading,
  width: 32,
  height: 32,
  fontSize: 14,
  fontVariantLigatures: 'common-ligatures',
  borderRadius: theme.shape.borderRadius,
}))

export function SeriesLabel({
  series,
  colorCustomizations = [],
  style,
  ...props
}: SeriesLabelProps) {
  const { palette } = useTheme()
  const { config } = useConfig()

  const badge = BADGES.get(series)
  // Covers a missing series as well as an unlisted one. The hooks stand above this return so that
  // they run on every render.
  if (!badge) {
    console.info(`Unknown series: ${series}`)
    return null
  }

  // The search stops at the first entry for this series, even if its colour turns out unreadable.
  // An empty preview therefore leads to the badge's own colour, not to the saved one.
  const chosen = [...colorCustomizations, ...config.colorCustomizations].find(
    ({ type }) => racingSeriesColorCustomizations[type] === series,
  )?.colorHex
  // A colour that is still being typed in the settings can't be measured yet.
  const { color = palette.secondary.main, background = color } =
    chosen && isReadableColor(chosen) ? { color: chosen } : badge

  // Contrast is measured against the plain colour, as the background may be a gradient. A chosen
  // colour brings no background of its own, so it replaces the gradient too.
  return (
    <Badge style={{ background, color: palette.getContrastText(color), ...style }} {...props}>
      {badge.text}
    </Badge>
  )
}
