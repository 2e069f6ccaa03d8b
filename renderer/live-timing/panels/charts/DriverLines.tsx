import { memo, useId, useState } from 'react'
import type { F1LiveTimingState } from '../../../../shared/liveTiming/state.ts'
import { clamp } from '../../../../shared/numbers.ts'
import { DriverTag } from '../../../components/drivers/DriverTag.tsx'
import { driverCode, driverName } from '../../../components/drivers/driverNames.ts'
import { isOut } from '../../../components/timing/classification.ts'
import { useDriverColor } from '../panelDrivers.tsx'
import type { Plot } from './LapAxisChart.tsx'
import { findPointAt, isSecondCar, type LinePoint, spreadApart } from './lineLayout.ts'
import { type PlotPoint, PointerSheet, Readout } from './pointer.tsx'

export interface DriverLine {
  readonly driverNumber: string
  /** In the order driven, and never empty. */
  readonly points: readonly LinePoint[]
  /** Where the tag stands once the car is out; at the bottom by default. */
  readonly valueWhenOut?: number
}

interface DriverLinesProps {
  readonly plot: Plot
  /** In running order. */
  readonly lines: readonly DriverLine[]
  readonly state: F1LiveTimingState
  readonly strokeWidth: number
  /** Eases each line from one value to the next, for values that change in steps. */
  readonly isEased?: boolean
  /** Sets a second tag before each line's start. */
  readonly hasStartTags?: boolean
  readonly describePoint: (point: LinePoint) => string
}

/** The room that the tags need beside the plot. */
export const TAG_GUTTER_PX = 84
export const START_TAG_GUTTER_PX = 52

const TAG_OFFSET_PX = 22
const TAG_HEIGHT_PX = 20
const TAG_GAP_PX = 2
const FADED_LINE_OPACITY = 0.2
const FADED_TAG_OPACITY = 0.4
const OUT_TAG_OPACITY = 0.6
const POINTER_REACH_PX = 40
/** A whole race has a point for every pixel. Closer points than these only cost time to lay out. */
const MIN_STEP_PX = { x: 5, y: 1.5 }

/** A line for each driver, with a tag at its end. The pointer emphasises the line or the tag it is on. */
export function DriverLines({
  plot,
  lines,
  state,
  strokeWidth,
  describePoint,
  ...props
}: DriverLinesProps) {
  const { DriverList: driverList, TimingData: timingData } = state
  const clipId = useId()
  const colorOf = useDriverColor(driverList)
  const [pointer, setPointer] = useState<PlotPoint>()
  const [pointedTag, setPointedTag] = useState<string>()
  const pointed = pointer && findNearest(lines, plot, pointer)
  const emphasised = pointedTag ?? pointed?.driverNumber

  const spacing = Math.min(TAG_HEIGHT_PX + TAG_GAP_PX, plot.height / lines.length)
  const tagHeight = spacing - TAG_GAP_PX
  const toPixels = ({ lap, value }: LinePoint) => ({
    x: plot.x(lap),
    y: clamp(plot.y(value), 0, plot.height),
  })
  const ends = lines
    .map((line) => {
      const end = toPixels(line.points.at(-1) ?? { lap: 0, value: 0 })
      const hasStopped = isOut(timingData?.Lines?.[line.driverNumber])
      // The tags of the cars that are out gather at the bottom, away from those still racing.
      const outY = line.valueWhenOut === undefined ? plot.height : plot.y(line.valueWhenOut)
      return { ...line, end, hasStopped, wantedY: hasStopped ? outY : end.y }
    })
    .sort((a, b) => a.wantedY - b.wantedY)
  const tagYs = spreadApart(
    ends.map(({ wantedY }) => wantedY),
    spacing,
    plot.height,
  )

  return (
    <>
      <clipPath id={clipId}>
        <rect x={-strokeWidth} width={plot.width + 2 * strokeWidth} height={plot.height} />
      </clipPath>
      <PointerSheet plot={plot} onPoint={setPointer} />
      {ends.map(({ driverNumber, points, end, hasStopped }, index) => {
        const color = colorOf(driverNumber)
        const tagY = tagYs[index] ?? end.y
        const isEmphasised = driverNumber === emphasised
        const isFaded = emphasised !== undefined && !isEmphasised
        const tag = (x: number, y: number, opacity = 1) => (
          <g
            opacity={isFaded ? FADED_TAG_OPACITY : opacity}
            onPointerEnter={() => setPointedTag(driverNumber)}
            onPointerLeave={() => setPointedTag(undefined)}
          >
            <DriverTag
              tla={driverCode(driverList?.[driverNumber], driverNumber)}
              color={color}
              height={tagHeight}
              x={x}
              y={y - tagHeight / 2}
            />
          </g>
        )
        // The opacities of stroke and fill cost less to paint than that of a group.
        const opacity = isFaded ? FADED_LINE_OPACITY : 1
        return (
          <g key={driverNumber} data-driver={driverNumber}>
            <g
              stroke={color}
              strokeOpacity={opacity}
              fillOpacity={opacity}
              fill="none"
              pointerEvents="none"
            >
              <g
                clipPath={`url(#${clipId})`}
                strokeWidth={isEmphasised ? strokeWidth + 1.5 : strokeWidth}
                strokeDasharray={
                  isSecondCar(driverList, driverNumber)
                    ? `${4 * strokeWidth} ${1.5 * strokeWidth}`
                    : undefined
                }
              >
                <Line points={points} plot={plot} isEased={props.isEased} />
              </g>
              {hasStopped ? (
                <path d={`M${end.x - 5} ${end.y - 5}l10 10m0 -10l-10 10`} strokeWidth={2.5} />
              ) : (
                <>
                  <path
                    d={`M${end.x} ${end.y}H${plot.width + 4}L${plot.width + TAG_OFFSET_PX} ${tagY}`}
                    strokeDasharray="1 3"
                  />
                  <circle cx={end.x} cy={end.y} r={strokeWidth + 1.5} fill={color} stroke="none" />
                </>
              )}
            </g>
            {props.hasStartTags && points[0] && tag(-START_TAG_GUTTER_PX, toPixels(points[0]).y)}
            {tag(
              plot.width + TAG_OFFSET_PX,
              tagY,
              hasStopped && !isEmphasised ? OUT_TAG_OPACITY : 1,
            )}
          </g>
        )
      })}
      {pointed && (
        <>
          <circle
            cx={toPixels(pointed.point).x}
            cy={toPixels(pointed.point).y}
            r={6}
            fill={colorOf(pointed.driverNumber)}
            pointerEvents="none"
          />
          <Readout
            plot={plot}
            at={toPixels(pointed.point)}
            lines={[
              driverName(driverList?.[pointed.driverNumber]) || `#${pointed.driverNumber}`,
              describePoint(pointed.point),
            ]}
          />
        </>
      )}
    </>
  )
}

/** A component of its own, so that moving the pointer doesn't build the paths again. */
const Line = memo(function Line({
  points,
  plot,
  isEased,
}: {
  points: readonly LinePoint[]
  plot: Plot
  isEased?: boolean
}) {
  const round = (pixels: number) => Math.round(pixels * 10) / 10
  let path = ''
  let previous: PlotPoint | undefined
  for (const point of points) {
    const [x, y] = [round(plot.x(point.lap)), round(plot.y(point.value))]
    const isNear =
      previous && x - previous.x < MIN_STEP_PX.x && Math.abs(y - previous.y) < MIN_STEP_PX.y
    if (isNear && point !== points.at(-1)) continue
    if (!previous) path = `M${x} ${y}`
    else if (!isEased) path += `L${x} ${y}`
    else path += `C${(previous.x + x) / 2} ${previous.y} ${(previous.x + x) / 2} ${y} ${x} ${y}`
    previous = { x, y }
  }
  return <path d={path} strokeLinejoin="round" />
})

function findNearest(lines: readonly DriverLine[], plot: Plot, pointer: PlotPoint) {
  let nearest: { driverNumber: string; point: LinePoint; distance: number } | undefined
  for (const { driverNumber, points } of lines) {
    const point = findPointAt(points, plot.x.invert(pointer.x))
    if (!point) continue
    const distance = Math.abs(plot.y(point.value) - pointer.y)
    if (distance < (nearest?.distance ?? POINTER_REACH_PX))
      nearest = { driverNumber, point, distance }
  }
  return nearest
}
