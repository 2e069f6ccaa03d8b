/*
 * Shows speeds in the user's units, with a speed trap's reading coloured by how it compares with
 * earlier bests. `SpeedValue` drops empty readings and picks the colour, then hands the number,
 * still in km/h, to `Speed`, which converts it and adds the unit. `Speed` also works alone for a
 * speed without marks.
 */
import { styled } from '@mui/material/styles'
import { type CSSProperties, memo } from 'react'
import type { ColorCustomization } from '../../../shared/config/colorCustomizations.ts'
import { convertSpeed, speedUnit } from '../../../shared/units.ts'
import { TEXT_CONTRAST_RATIO, useReadableColor } from '../../main_window/kit/contrast.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { type TimingStatus, useTimingStatusColors } from './timingStatus.ts'
import { figures } from './timingStyle.ts'

export interface SpeedValueProps {
  /** In km/h. */
  readonly value?: string | number
  readonly overallFastest?: boolean
  readonly personalFastest?: boolean
  readonly colorCustomizations?: readonly ColorCustomization[]
}

export const SpeedUnit = styled('span')(({ theme }) => ({
  ...theme.typography.body2,
  color: theme.palette.text.secondary,
}))

/** A speed from one of the speed traps; nothing until the car has passed it. */
export const SpeedValue = memo(function SpeedValue(props: SpeedValueProps) {
  const colors = useTimingStatusColors(props.colorCustomizations)
  const readable = useReadableColor(undefined, TEXT_CONTRAST_RATIO)
  // A missing value and 0 both give 0, and text that isn't a number gives NaN; all of them count
  // as no reading.
  const kph = Number(props.value ?? 0)
  if (!kph) return null

  const status = getSpeedStatus(props)
  return <Speed kph={kph} style={status && { color: readable(colors[status]) }} />
})

/** A speed in the user's units, followed by the unit. */
export function Speed({ kph, style }: { kph: number; style?: CSSProperties }) {
  // Rounding down comes after the conversion, so 186.9 in the user's unit reads 186.
  const { units } = useConfig().config
  return (
    <span style={{ ...figures, ...style }}>
      {Math.floor(convertSpeed(kph, units))} <SpeedUnit>{speedUnit(units)}</SpeedUnit>
    </span>
  )
}

/**
 * The overall best is tested first, since it may be a personal best too. Not improved needs both
 * marks to be an explicit false; if one is missing the speed keeps the surrounding text's colour.
 */
function getSpeedStatus({
  overallFastest,
  personalFastest,
}: SpeedValueProps): TimingStatus | undefined {
  if (overallFastest) return 'overallFastest'
  if (personalFastest) return 'personalFastest'
  return overallFastest === false && personalFastest === false ? 'notImproved' : undefined
}
