import { CapturePageFrame } from './CapturePageFrame.tsx'
import { useCaptureSettled, useCaptureSpec } from './captureHooks.ts'

export function TelemetryComparisonCard() {
  const props = useCaptureSpec<{ sessionLabel?: string }>('telemetry-comparison')
  useCaptureSettled(props !== undefined)
  return props && <CapturePageFrame>{props.sessionLabel}</CapturePageFrame>
}
