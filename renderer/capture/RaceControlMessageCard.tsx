/*
 * Renders one race control message for capture at a fixed width, and nothing until its item is
 * there.
 */
import {
  RaceControlMessageItem,
  type RaceControlMessageItemProps,
} from '../components/timing-window/race-control/RaceControlMessageItem.tsx'
import { CapturePageFrame } from './CapturePageFrame.tsx'
import { useCaptureSettled, useCaptureSpec } from './captureHooks.ts'

const WIDTH_PX = 640

export function RaceControlMessageCard() {
  const item = useCaptureSpec<RaceControlMessageItemProps>('race-control-message')
  // Called before the early return, since React needs the same hooks in each render.
  useCaptureSettled(item !== undefined)
  if (!item) return null
  return (
    <CapturePageFrame width={WIDTH_PX}>
      <RaceControlMessageItem {...item} forScreenshot />
    </CapturePageFrame>
  )
}
