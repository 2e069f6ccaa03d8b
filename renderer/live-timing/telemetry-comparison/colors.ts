import type { Palette } from '@mui/material/styles'
import { decomposeColor, getOverlayAlpha, useTheme } from '@mui/material/styles'
import { useMemo } from 'react'
import { SegmentStatus } from '../../../shared/liveTiming/timingCodes.ts'
import type { CornerEffort } from '../../../shared/telemetry/circuitCorners.ts'
import type {
  CornerSpeedBand,
  CornerSpeedBandKey,
} from '../../../shared/telemetry/detectCorners.ts'
import { CORNER_SPEED_BANDS } from '../../../shared/telemetry/detectCorners.ts'
import { contrastingLinePair } from '../../components/charts/contrastingLinePair.ts'
import { useCustomColors } from '../../components/timing/customColors.ts'
import {
  segmentStatusColors,
  segmentStatusesByColorCustomization,
} from '../../components/timing/MiniSectorBars.tsx'
import { PAGE_TINT } from '../../main_window/frame/PageLayout.tsx'
import {
  ensureContrast,
  isReadableColor,
  TEXT_CONTRAST_RATIO,
} from '../../main_window/kit/contrast.ts'
import type { BySide } from './lapVocabulary.ts'

/** How much of an effort's colour tints the chip on which that colour must stay readable. */
export const EFFORT_CHIP_TINT = 0.16
/** How much of the text colour tints the panels under the charts. */
export const PANEL_TINT = 0.04

const EFFORT_COLOURS: Readonly<Record<CornerEffort, string>> = {
  flat: '#e22ce8',
  lift: '#10c6c3',
  braked: '#a58918',
}
const MOST_CONTRAST_ROUNDS = 6

export function usePitColor(): string {
  const colors = useCustomColors(segmentStatusColors, segmentStatusesByColorCustomization)
  const { palette } = useTheme()
  const color = colors[SegmentStatus.IN_PIT] ?? ''
  return isReadableColor(color)
    ? ensureContrast(color, palette.background.default)
    : palette.text.secondary
}

/** The two team colours, readable and told apart. A side without a colour gets that of the text. */
export function useLineColors({ reference, comparison }: BySide<string | undefined>) {
  const { palette } = useTheme()
  return useMemo((): BySide<string> => {
    const readable = (color: string | undefined) =>
      color && isReadableColor(color)
        ? ensureContrast(color, palette.background.default)
        : palette.text.primary
    const colors = { reference: readable(reference), comparison: readable(comparison) }
    return reference && comparison
      ? contrastingLinePair(colors.comparison, colors.reference, palette.mode)
      : colors
  }, [reference, comparison, palette])
}

export function bandOf(key: CornerSpeedBandKey): CornerSpeedBand {
  return CORNER_SPEED_BANDS.find((band) => band.key === key) ?? CORNER_SPEED_BANDS[0]
}

/** The effort's colour as text on a chip that is tinted with that same colour. */
export function effortColour(effort: CornerEffort, background: string): string {
  const base = EFFORT_COLOURS[effort]
  let color = base
  for (let round = 0; round < MOST_CONTRAST_ROUNDS; round++) {
    const chip = blend(background, color, EFFORT_CHIP_TINT)
    const next = ensureContrast(base, chip, TEXT_CONTRAST_RATIO)
    if (next === color) break
    color = next
  }
  return color
}

/** What lies behind the consensus strip: the page's tint, then the strip's own. */
export function stripBackground({ background, text }: Palette): string {
  return blend(blend(background.default, '#000', PAGE_TINT), text.primary, PANEL_TINT)
}

export function popoverBackground({ mode, background }: Palette, elevation: number): string {
  return mode === 'dark'
    ? blend(background.paper, '#fff', getOverlayAlpha(elevation))
    : background.paper
}

function blend(background: string, overlay: string, opacity: number): string {
  const [under, over] = [decomposeColor(background).values, decomposeColor(overlay).values]
  const channels = ([0, 1, 2] as const).map((at) =>
    Math.round(under[at] + (over[at] - under[at]) * opacity),
  )
  return `rgb(${channels.join(', ')})`
}
