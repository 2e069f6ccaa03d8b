/*
 * Draws a sector as a row of thin bars, one for each mini-sector, coloured by its status. One
 * table holds the default colours by status code, the other says which codes each of the user's
 * customisations replaces. `useCustomColors` merges them, and each bar looks up its own code in
 * the result. A code without a colour leaves the bar in the faint tone of the stylesheet.
 */
import { styled } from '@mui/material/styles'
import { type CSSProperties, memo } from 'react'
import {
  type ColorCustomization,
  ColorCustomizationType,
} from '../../../shared/config/colorCustomizations.ts'
import type { TimingSector } from '../../../shared/liveTiming/state.ts'
import { SegmentStatus } from '../../../shared/liveTiming/timingCodes.ts'
import { type KeysByCustomization, translucent, useCustomColors } from './customColors.ts'
import { timingHues } from './timingStyle.ts'

interface MiniSectorBarsProps {
  readonly sector: TimingSector
  readonly colorCustomizations?: readonly ColorCustomization[]
  readonly compact?: boolean
  /** The bars share a width that is set here. */
  readonly style?: CSSProperties
}

export const COMPACT_BAR_HEIGHT_PX = 4

/**
 * This table and the next are constants of the module because `useCustomColors` memoises on their
 * identity; objects made during a render would have the colours rebuilt each time.
 */
export const segmentStatusColors: Readonly<Record<number, string>> = {
  [SegmentStatus.NOT_IMPROVED]: timingHues.notImproved[600],
  [SegmentStatus.PERSONAL_BEST]: timingHues.personalBest[500],
  [SegmentStatus.OVERALL_BEST]: timingHues.overallBest[500],
  [SegmentStatus.STOPPED]: timingHues.pitStatus[500],
  [SegmentStatus.RETIRED]: timingHues.pitStatus[500],
  [SegmentStatus.IN_PIT]: timingHues.inPit[500],
}

/**
 * A customisation may cover several codes: a colour for OUT_OR_RETIRED goes to both STOPPED and
 * RETIRED.
 */
export const segmentStatusesByColorCustomization: KeysByCustomization<number> = {
  [ColorCustomizationType.NOT_IMPROVED]: [SegmentStatus.NOT_IMPROVED],
  [ColorCustomizationType.PERSONAL_BEST]: [SegmentStatus.PERSONAL_BEST],
  [ColorCustomizationType.OVERALL_BEST]: [SegmentStatus.OVERALL_BEST],
  [ColorCustomizationType.OUT_OR_RETIRED]: [SegmentStatus.STOPPED, SegmentStatus.RETIRED],
  [ColorCustomizationType.IN_PIT]: [SegmentStatus.IN_PIT],
}

/**
 * The bars start at 5 pixels and share out evenly whatever width the caller's style adds.
 */
const Bars = styled('span')(({ theme }) => ({
  display: 'inline-flex',
  gap: 2,
  verticalAlign: 'middle',
  '& span': {
    flex: 'auto',
    width: 5,
    borderRadius: 1.5,
    backgroundColor: translucent(theme.palette.text.primary, 0.1),
  },
}))

export const MiniSectorBars = memo(function MiniSectorBars({
  sector,
  colorCustomizations,
  compact = false,
  style,
}: MiniSectorBarsProps) {
  const colors = useCustomColors(
    segmentStatusColors,
    segmentStatusesByColorCustomization,
    colorCustomizations,
  )
  // The caller's style comes last, so its height beats both built-in ones, as the 16 from
  // `SectorBlock` does. A sector without segments leaves an empty row of the same height.
  return (
    <Bars style={{ height: compact ? COMPACT_BAR_HEIGHT_PX : 12, ...style }}>
      {Object.entries(sector.Segments ?? {}).map(([index, segment]) => (
        <span key={index} style={{ backgroundColor: colors[segment?.Status ?? 0] }} />
      ))}
    </Bars>
  )
})
