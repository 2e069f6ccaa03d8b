import { alpha, styled } from '@mui/material/styles'
import type { PropsWithChildren } from 'react'
import { tabularNumbersStyle } from '../../tabularNumbersStyle.ts'
import type { AxisTick, ChartScale } from './geometry.ts'
import { scaleX, scaleY, TITLE_COLUMN_PX } from './geometry.ts'

export interface VerticalGridLine {
  readonly key: string
  readonly distance: number
  readonly strong?: boolean
}

/** What all rows of one stack share, so that they line up. */
export interface StackLayout {
  /** The length of the distance axis, in metres. */
  readonly xMax: number
  /** The width of the plot, without title column and gutter. */
  readonly width: number
  readonly valueGutter: number
  readonly gridLines: readonly VerticalGridLine[]
}

interface PanelRowProps {
  readonly title?: string
  readonly layout: StackLayout
  readonly height: number
}

const Row = styled('div')(({ theme: { palette } }) => ({
  position: 'relative',
  display: 'flex',
  '& + &': {
    marginTop: 4,
    paddingTop: 4,
    borderTop: `1px solid ${alpha(palette.text.primary, 0.2)}`,
  },
  '& > span': {
    flex: 'none',
    width: TITLE_COLUMN_PX,
    writingMode: 'vertical-rl',
    rotate: '180deg',
    overflow: 'hidden',
    textOverflow: 'ellipsis',
    whiteSpace: 'nowrap',
    textAlign: 'center',
    textTransform: 'uppercase',
    lineHeight: `${TITLE_COLUMN_PX}px`,
    fontSize: 9,
    fontWeight: 700,
    letterSpacing: 0.4,
    color: palette.text.secondary,
  },
  '& > svg': { flex: 'none', color: palette.text.primary, fontSize: 10 },
  '& text': {
    ...tabularNumbersStyle,
    stroke: palette.background.default,
    strokeWidth: 3,
    strokeLinejoin: 'round',
    paintOrder: 'stroke',
  },
}))

/** One row of the chart stack: its title, and a drawing whose `currentColor` is the text colour. */
export function PanelRow({ title, layout, height, children }: PropsWithChildren<PanelRowProps>) {
  return (
    <Row>
      <span aria-hidden style={{ height }}>
        {title}
      </span>
      <svg
        role="img"
        aria-label={title ?? 'Corners'}
        width={layout.width + layout.valueGutter}
        height={height}
      >
        {children}
      </svg>
    </Row>
  )
}

export function HorizontalGrid({
  ticks,
  scale,
}: {
  ticks: readonly AxisTick[]
  scale: ChartScale
}) {
  return ticks.map(({ key, value, minor }) => {
    const y = scaleY(value, scale)
    const opacity = minor ? 0.04 : 0.08
    return (
      <line
        key={key}
        x2={scale.width}
        y1={y}
        y2={y}
        stroke="currentColor"
        strokeOpacity={opacity}
      />
    )
  })
}

export function VerticalGrid({ layout, height }: { layout: StackLayout; height: number }) {
  return layout.gridLines.map(({ key, distance, strong }) => {
    const x = scaleX(distance, distanceScaleOf(layout))
    const opacity = strong ? 0.28 : 0.1
    return (
      <line key={key} x1={x} x2={x} y2={height} stroke="currentColor" strokeOpacity={opacity} />
    )
  })
}

export function distanceScaleOf({ xMax, width }: StackLayout) {
  return { xDomain: [0, xMax > 0 ? xMax : 1], width } as const
}

/** Where right-aligned texts end: in the gutter if there is one, else inside the plot. */
export function textEndOf({ width, valueGutter }: StackLayout): number {
  return width + valueGutter - 4
}
