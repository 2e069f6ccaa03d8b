/*
 * Shows how many places were gained or lost as an arrow with a count, and works that number out
 * from the grid and the current position.
 */
import ArrowDownwardRounded from '@mui/icons-material/ArrowDownwardRounded'
import ArrowUpwardRounded from '@mui/icons-material/ArrowUpwardRounded'
import RemoveRounded from '@mui/icons-material/RemoveRounded'
import { styled, useTheme } from '@mui/material/styles'
import { type ComponentProps, memo } from 'react'
import { figures } from './timingStyle.ts'

const Box = styled('span')({
  ...figures,
  display: 'inline-flex',
  alignItems: 'center',
  justifyContent: 'center',
  gap: 2,
  minWidth: 30,
  fontSize: 12,
  verticalAlign: 'middle',
})

/** Places gained (positive) or lost. */
export const PositionDiff = memo(function PositionDiff({
  diff,
  style,
  ...props
}: { diff: number } & ComponentProps<'span'>) {
  const { palette } = useTheme()
  // The sign is told by the arrow, the colour and the label, so the count is printed without it:
  // -3 becomes a downward arrow, "Lost" and 3. At 0 there is no verb, and the icon is hidden from
  // screen readers.
  const [Icon, color, verb] =
    diff > 0
      ? [ArrowUpwardRounded, palette.success.main, 'Gained']
      : diff < 0
        ? [ArrowDownwardRounded, palette.error.main, 'Lost']
        : [RemoveRounded, palette.text.secondary, undefined]

  return (
    <Box style={{ color, ...style }} {...props}>
      <Icon fontSize="inherit" aria-label={verb} aria-hidden={!verb} />
      {Math.abs(diff)}
    </Box>
  )
})

/** Nothing without a grid, as in practice and qualifying. */
export function getPlacesGained(position?: string, gridPosition?: string): number | undefined {
  // Grid 8 and position 5 give 3; grid 2 and position 6 give -4. If either is missing it parses to
  // NaN, which survives the subtraction.
  const gained = Number.parseInt(gridPosition ?? '', 10) - Number.parseInt(position ?? '', 10)
  return Number.isNaN(gained) ? undefined : gained
}
