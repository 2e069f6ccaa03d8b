import { styled } from '@mui/material/styles'
import { type CSSProperties, memo } from 'react'
import type { ColorCustomization } from '../../../shared/config/colorCustomizations.ts'
import { TEXT_CONTRAST_RATIO, useReadableColor } from '../../main_window/kit/contrast.ts'
import { translucent, useContrastText } from './customColors.ts'
import {
  describeTimingValue,
  type MarkedTimingValue,
  useTimingStatusColors,
} from './timingStatus.ts'
import { figures } from './timingStyle.ts'

export interface TimingValuePillProps extends MarkedTimingValue {
  readonly minWidth?: CSSProperties['minWidth']
  readonly colorCustomizations?: readonly ColorCustomization[]
  readonly style?: CSSProperties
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

export const TimingValuePill = memo(function TimingValuePill({
  minWidth,
  colorCustomizations,
  style,
  ...marked
}: TimingValuePillProps) {
  const colors = useTimingStatusColors(colorCustomizations)
  const contrastText = useContrastText()
  // Purple on black and yellow on white can't be read as they are.
  const readable = useReadableColor(undefined, TEXT_CONTRAST_RATIO)
  const { text, isWord, fill, ink, isCatchingTinted } = describeTimingValue(marked)

  const look: CSSProperties = {
    minWidth,
    ...(ink && { color: readable(colors[ink]) }),
    ...(fill && { backgroundColor: colors[fill], color: contrastText(colors[fill]) }),
    ...(isWord && { textAlign: 'center' }),
    ...(marked.catching && { boxShadow: `inset 0 0 0 2px ${colors.catching}` }),
    ...(isCatchingTinted && { backgroundColor: translucent(colors.catching, 0.2) }),
  }
  return <Pill style={{ ...look, ...style }}>{text}</Pill>
})
