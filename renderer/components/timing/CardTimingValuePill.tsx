/*
 * Sets a small caption above a timing pill and gives the pair an accessible name. Apart from the
 * label and the defaulted type, props go straight to the pill, and memo skips rendering while they
 * are shallowly equal.
 */
import { styled } from '@mui/material/styles'
import { memo } from 'react'
import { TimingValuePill, type TimingValuePillProps } from './TimingValuePill.tsx'
import { timingStatusByColorCustomization } from './timingStatus.ts'
import { caption } from './timingStyle.ts'

interface CardTimingValuePillProps extends Omit<TimingValuePillProps, 'type'> {
  readonly label: string
  /** By default an interval, the one type whose value can colour it. */
  readonly type?: TimingValuePillProps['type']
}

export const cardTimingStatusByColorCustomization = timingStatusByColorCustomization

const Labelled = styled('div')(({ theme }) => ({
  display: 'grid',
  fontSize: 18,
  '& > small': {
    ...caption,
    padding: '0 5px 1px',
    color: theme.palette.text.secondary,
    fontSize: 9,
    lineHeight: 1,
    textAlign: 'right',
  },
}))

/**
 * Kept outside the component so that the pill receives the same object on each render. A `style`
 * from the caller is spread later and replaces this one whole, without merging.
 */
const PILL_STYLE = { lineHeight: '19px', paddingBottom: 1 }

/** A time or a gap under its name. */
export const CardTimingValuePill = memo(function CardTimingValuePill({
  label,
  type = 'interval',
  ...pill
}: CardTimingValuePillProps) {
  return (
    <Labelled role="group" aria-label={label}>
      <small>{label}</small>
      <TimingValuePill type={type} style={PILL_STYLE} {...pill} />
    </Labelled>
  )
})
