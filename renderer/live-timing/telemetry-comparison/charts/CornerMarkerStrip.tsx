/*
 * Draws the top row of the stack: sector dividers over the full height, and a short coloured mark
 * for each corner with its label. Positions come from the same distance scale as the charts below.
 * Labels are placed together in a pass of their own, since they compete for room, and are then
 * matched back to their markers by key.
 */
import { useTheme } from '@mui/material/styles'
import { Fragment } from 'react'
import { scaleX } from './geometry.ts'
import type { SectorDivider, StripMarker } from './landmarks.ts'
import { layOutMarkerLabels } from './markerLabels.ts'
import type { StackLayout } from './PanelRow.tsx'
import { distanceScaleOf, PanelRow } from './PanelRow.tsx'

interface CornerMarkerStripProps {
  readonly markers: readonly StripMarker[]
  readonly dividers: readonly SectorDivider[]
  /** Shown when there are no markers. */
  readonly note: string
  readonly layout: StackLayout
}

/**
 * The cursor line and its card start 5 px below this height, so changing it moves them too.
 */
export const STRIP_HEIGHT_PX = 36

export function CornerMarkerStrip({ markers, dividers, note, layout }: CornerMarkerStripProps) {
  const { text } = useTheme().palette
  const xOf = (distance: number) => scaleX(distance, distanceScaleOf(layout))
  // Markers without a label take no part in the placement. Crowded labels may come back shifted,
  // shortened or not at all.
  const labels = layOutMarkerLabels(
    markers.flatMap(({ key, label, distance }) =>
      label ? [{ key, text: label, x: xOf(distance) }] : [],
    ),
    layout.width,
  )

  return (
    <PanelRow layout={layout} height={STRIP_HEIGHT_PX}>
      {markers.length === 0 && (
        <text y={STRIP_HEIGHT_PX - 8} fill={text.disabled}>
          {note}
        </text>
      )}
      {dividers.map(({ key, label, distance }) => (
        <g key={key} transform={`translate(${xOf(distance)})`}>
          <line y2={STRIP_HEIGHT_PX} stroke="currentColor" strokeOpacity={0.45} />
          <text x={3} y={9} fontSize={9} fontWeight={700} fill={text.disabled}>
            {label}
          </text>
        </g>
      ))}
      {markers.map(({ key, distance, color, dashed }) => {
        // Undefined for a marker without a label or without room for one; its mark is still drawn
        // at the true distance. Marks span 19 to 27 px, with row 0 written below them at 35 and
        // the other row above at 17.
        const label = labels.find((placed) => placed.key === key)
        return (
          <Fragment key={key}>
            <line
              x1={xOf(distance)}
              x2={xOf(distance)}
              y1={STRIP_HEIGHT_PX - 17}
              y2={STRIP_HEIGHT_PX - 9}
              stroke={color}
              strokeOpacity={0.95}
              strokeWidth={2}
              strokeDasharray={dashed ? '3,2' : undefined}
            />
            {label && (
              <text
                x={label.x}
                y={STRIP_HEIGHT_PX - (label.row === 0 ? 1 : 19)}
                textAnchor="middle"
                fontWeight={700}
                fill={color}
                style={{ stroke: 'none' }}
              >
                {label.text}
              </text>
            )}
          </Fragment>
        )
      })}
    </PanelRow>
  )
}
