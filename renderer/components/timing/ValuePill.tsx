import { styled } from '@mui/material/styles'
import type { CSSProperties, PropsWithChildren } from 'react'
import type { ColorCustomization } from '../../../shared/config/colorCustomizations.ts'
import { TEXT_CONTRAST_RATIO, useReadableColor } from '../../main_window/kit/contrast.ts'
import { useContrastText } from './customColors.ts'
import { type CarStatuses, describeCarStatus, useTimingStatusColors } from './timingStatus.ts'
import { figures } from './timingStyle.ts'

interface ValuePillProps {
  /** The background; the text then takes the contrasting colour. */
  readonly fill?: string
  /** The text's colour in a pill without a fill. */
  readonly ink?: string
  /** A word is centred, while figures stand at the right. */
  readonly isWord?: boolean
  readonly minWidth?: CSSProperties['minWidth']
  readonly style?: CSSProperties
}

interface StatusPillProps extends CarStatuses, Pick<ValuePillProps, 'minWidth'> {
  readonly colorCustomizations?: readonly ColorCustomization[]
}

interface TimePillProps extends Pick<StatusPillProps, 'minWidth' | 'colorCustomizations'> {
  readonly personalFastest?: boolean
  readonly overallFastest?: boolean
}

const Pill = styled('span')(({ theme }) => ({
  ...figures,
  display: 'inline-block',
  boxSizing: 'content-box',
  minHeight: '1lh',
  padding: '0 0.3em',
  borderRadius: theme.shape.borderRadius,
  lineHeight: 1.4,
  textAlign: 'right',
  verticalAlign: 'middle',
  transition: theme.transitions.create('background-color', {
    duration: theme.transitions.duration.short,
  }),
}))

/** The shape of a time, a gap or a status in every series' table. */
export function ValuePill({
  fill,
  ink,
  isWord,
  minWidth,
  style,
  children,
}: PropsWithChildren<ValuePillProps>) {
  const contrastText = useContrastText()
  // Purple on black and yellow on white can't be read as they are.
  const readable = useReadableColor(undefined, TEXT_CONTRAST_RATIO)
  const look: CSSProperties = {
    minWidth,
    ...(ink && { color: readable(ink) }),
    ...(fill && { backgroundColor: fill, color: contrastText(fill) }),
    ...(isWord && { textAlign: 'center' }),
  }
  return <Pill style={{ ...look, ...style }}>{children}</Pill>
}

/** Says why a car isn't on a timed lap: "IN PIT", "RETIRED" and so on. */
export function StatusPill({ minWidth, colorCustomizations, ...statuses }: StatusPillProps) {
  const colors = useTimingStatusColors(colorCustomizations)
  const { word, status } = describeCarStatus(statuses)
  return (
    <ValuePill isWord minWidth={minWidth} fill={status && colors[status]}>
      {word}
    </ValuePill>
  )
}

/** A time that its series has formatted, written in the colour of a personal or an overall best. */
export function TimePill({ children, minWidth, ...marks }: PropsWithChildren<TimePillProps>) {
  const colors = useTimingStatusColors(marks.colorCustomizations)
  const mark = (['overallFastest', 'personalFastest'] as const).find((name) => marks[name])
  return (
    <ValuePill minWidth={minWidth} ink={mark && colors[mark]}>
      {children}
    </ValuePill>
  )
}
