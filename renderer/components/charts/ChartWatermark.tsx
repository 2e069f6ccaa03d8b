import type { CSSProperties } from 'react'
import { AppMark } from '../../main_window/kit/AppMark.tsx'

interface ChartWatermarkProps {
  readonly width: number | string
  readonly color: string
  /** Places the mark; the chart decides where. */
  readonly style?: CSSProperties
}

/** The application's mark, faint, behind a chart. */
export function ChartWatermark({ width, color, style }: ChartWatermarkProps) {
  return <AppMark aria-hidden style={{ width, color, pointerEvents: 'none', ...style }} />
}
