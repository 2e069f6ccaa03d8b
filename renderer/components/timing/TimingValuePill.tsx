/*
 * Turns a marked timing value into a pill. `describeTimingValue` decides the text and names the
 * colours, `useTimingStatusColors` supplies them with the user's changes, and `ValuePill` draws
 * the result.
 */
import { type CSSProperties, memo } from 'react'
import type { ColorCustomization } from '../../../shared/config/colorCustomizations.ts'
import { translucent } from './customColors.ts'
import {
  describeTimingValue,
  type MarkedTimingValue,
  useTimingStatusColors,
} from './timingStatus.ts'
import { ValuePill } from './ValuePill.tsx'

export interface TimingValuePillProps extends MarkedTimingValue {
  readonly minWidth?: CSSProperties['minWidth']
  readonly colorCustomizations?: readonly ColorCustomization[]
  readonly style?: CSSProperties
}

export const TimingValuePill = memo(function TimingValuePill({
  minWidth,
  colorCustomizations,
  style,
  ...marked
}: TimingValuePillProps) {
  const colors = useTimingStatusColors(colorCustomizations)
  const { text, isWord, fill, ink, isCatchingTinted } = describeTimingValue(marked)

  // An inset shadow takes no room, so the outline doesn't alter the pill's size as a border would.
  // `ValuePill` lays this style over its own fill, and the caller's style goes over both.
  const look: CSSProperties = {
    ...(marked.catching && { boxShadow: `inset 0 0 0 2px ${colors.catching}` }),
    ...(isCatchingTinted && { backgroundColor: translucent(colors.catching, 0.2) }),
  }
  return (
    <ValuePill
      minWidth={minWidth}
      fill={fill && colors[fill]}
      ink={ink && colors[ink]}
      isWord={isWord}
      style={{ ...look, ...style }}
    >
      {text}
    </ValuePill>
  )
})
