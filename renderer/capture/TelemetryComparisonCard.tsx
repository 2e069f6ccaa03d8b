/*
 * Renders the telemetry comparison for capture once its content is there, in a frame as wide as
 * that content.
 */
import type { ComparisonContent } from '../live-timing/telemetry-comparison/TelemetryComparisonView.tsx'
import { TelemetryComparisonView } from '../live-timing/telemetry-comparison/TelemetryComparisonView.tsx'
import { CapturePageFrame } from './CapturePageFrame.tsx'
import { useCaptureSettled, useCaptureSpec } from './captureHooks.ts'

const VIEW_WIDTH_PX = 1100
/** The chart stack's border lies outside the view's width. */
const BORDERS_PX = 2

export function TelemetryComparisonCard() {
  const content = useCaptureSpec<ComparisonContent>('telemetry-comparison')
  useCaptureSettled(content !== undefined)
  if (!content) return null
  // The inner box is 1100 + 2 = 1102 pixels wide. With 16 pixels of margin on both sides, it needs
  // 1134 pixels of the frame.
  return (
    <CapturePageFrame>
      <div style={{ width: VIEW_WIDTH_PX + BORDERS_PX, margin: 16 }}>
        <TelemetryComparisonView {...content} width={VIEW_WIDTH_PX} forScreenshot />
      </div>
    </CapturePageFrame>
  )
}
