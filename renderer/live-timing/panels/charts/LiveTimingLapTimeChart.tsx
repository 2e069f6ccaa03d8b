/*
 * Compares the lap times of two drivers, lap by lap. The window state holds the chosen pair, and
 * LapTimeChart settles who is really shown, since a chosen driver can be absent from the session.
 * The laps of both then set the range of the axes, and LapTimes draws them with their tags and the
 * readout under the pointer. What the selects or the effect report goes back through onChange and
 * returns as props.
 */
import ScatterPlotTwoTone from '@mui/icons-material/ScatterPlotTwoTone'
import Box from '@mui/material/Box'
import { useTheme } from '@mui/material/styles'
import Typography from '@mui/material/Typography'
import { memo, useEffect, useState } from 'react'
import type { F1LiveTimingState } from '../../../../shared/liveTiming/state.ts'
import { formatLapTime } from '../../../../shared/liveTiming/timingValues.ts'
import { contrastingLinePair } from '../../../components/charts/contrastingLinePair.ts'
import { DriverSelect } from '../../../components/drivers/DriverSelect.tsx'
import { DriverTag } from '../../../components/drivers/DriverTag.tsx'
import { driverCode } from '../../../components/drivers/driverNames.ts'
import { getDriversInOrder } from '../../../components/timing/classification.ts'
import {
  tyreCompoundNames,
  useTyreCompoundColor,
} from '../../../components/timing/tyreCompounds.ts'
import { useSetupWindowState } from '../../../main_window/kit/useSetupWindowState.ts'
import {
  getPaceRange,
  getTimedLaps,
  hasNoLapTimes,
  TIMED_LAP_TOPICS,
  type TimedLap,
} from '../laps/timedLaps.ts'
import { PanelHeader, PanelWindow } from '../PanelWindow.tsx'
import { useDriverColor } from '../panelDrivers.tsx'
import { TAG_GUTTER_PX } from './DriverLines.tsx'
import { LapAxisChart, type Plot } from './LapAxisChart.tsx'
import { spreadApart } from './lineLayout.ts'
import { type PlotPoint, PointerSheet, Readout } from './pointer.tsx'

interface ChosenDrivers {
  readonly firstDriver?: string
  readonly secondDriver?: string
}

interface LapTimeChartProps extends ChosenDrivers {
  readonly state: F1LiveTimingState
  readonly startTime: number | undefined
  readonly onChange: (change: ChosenDrivers) => void
}

/**
 * The key tells the two apart even when both selects name the same driver, and it decides the
 * shape of the marks and the dashes.
 */
interface Series {
  readonly key: 'first' | 'second'
  readonly code: string
  readonly color: string
  readonly laps: readonly TimedLap[]
}

const TOPICS = [...TIMED_LAP_TOPICS, 'SessionData'] as const
const MIN_AXIS_LAPS = 5
const TAG_HEIGHT_PX = 20
/**
 * Wording for the readout, keyed by the hindrance of a TimedLap.
 */
const HINDRANCES = { pit: 'pit lap', neutralised: 'neutralised' }

export function LiveTimingLapTimeChart() {
  const { state: chosen, updateState } = useSetupWindowState<ChosenDrivers>(
    'f1.live-timing.lap-time-chart',
  )
  return (
    <PanelWindow
      title="Lap Time Chart"
      topics={TOPICS}
      readsEngine
      isEmpty={hasNoLapTimes}
      empty={{
        Icon: ScatterPlotTwoTone,
        title: 'No lap times yet',
        reason: 'Once cars start crossing the line, their lap times appear here.',
      }}
    >
      {(state, startTime) => (
        <LapTimeChart {...chosen} state={state} startTime={startTime} onChange={updateState} />
      )}
    </PanelWindow>
  )
}

/**
 * The chosen drivers arrive as separate strings, which memo compares by value, so a new object
 * around the same pair doesn't draw the chart again.
 */
const LapTimeChart = memo(function LapTimeChart({
  state,
  startTime,
  onChange,
  ...chosen
}: LapTimeChartProps) {
  const { palette } = useTheme()
  const colorOf = useDriverColor(state.DriverList)
  const drivers = getDriversInOrder(state)
  // Whoever is shown stays, or the chart would change drivers with the lead.
  const [shown, setShown] = useState<ChosenDrivers>({})
  const first =
    drivers.find((number) => number === chosen.firstDriver) ??
    findStandIn(drivers, shown.firstDriver, chosen.secondDriver)
  const second =
    drivers.find((number) => number === chosen.secondDriver) ??
    findStandIn(drivers, shown.secondDriver, first)
  // These are the numbers to remember, not those to show. If 44 is chosen but absent and 16 stands
  // in, first is 16 while firstDriver stays 44.
  const { firstDriver = first, secondDriver = second } = chosen
  // setShown gets a new object on each run, so the dependencies are the plain numbers: an object
  // built during the render would start the effect again without end.
  useEffect(() => {
    // With fewer than two drivers, as before the list has come in, there is no full pair to
    // remember.
    if (!first || !second) return
    setShown({ firstDriver: first, secondDriver: second })
    // A chosen driver who misses this session is back in the next one.
    onChange({ firstDriver, secondDriver })
  }, [first, second, firstDriver, secondDriver, onChange])

  const colors = contrastingLinePair(colorOf(first ?? ''), colorOf(second ?? ''), palette.mode)
  // Returns an array of one or none, so that a missing driver simply drops out when the two are
  // spread into series.
  const toSeries = (key: Series['key'], number: string | undefined, color: string): Series[] =>
    number
      ? [
          {
            key,
            color,
            code: driverCode(state.DriverList?.[number], number),
            laps: getTimedLaps(state, number, startTime),
          },
        ]
      : []
  const series = [
    ...toSeries('first', first, colors.comparison),
    ...toSeries('second', second, colors.reference),
  ]
  const laps = series.flatMap((one) => one.laps)
  // The axis begins one lap early, which keeps the first mark off the edge: laps 12 and 13 give an
  // axis from 11 to 16.5. Without laps this is Infinity, but then the chart isn't rendered.
  const firstLap = Math.min(...laps.map(({ lap }) => lap)) - 1
  const isRace = state.SessionInfo?.Type === 'Race'
  const [fastest, slowest] = getPaceRange(laps, isRace)
  // Eight percent of the spread, but at least a quarter of a second: 90 to 95 s gives 0.4, while
  // 90 to 91 s gives 0.25 instead of 0.08. The range therefore keeps some height when all laps are
  // equal.
  const margin = Math.max(0.08 * (slowest - fastest), 0.25)
  const select = {
    size: 'small',
    sx: { width: 230 },
    driverList: state.DriverList ?? {},
    driverNumbers: drivers,
  } as const

  return (
    <>
      <PanelHeader title="Lap times" state={state}>
        <Typography variant="body2" color="textSecondary">
          ▲ Pit or {isRace ? 'neutralised' : 'cool-down'} lap, off the scale
        </Typography>
        {/* In a narrow window both move to the next line, not only the second. */}
        <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: 1.5 }}>
          <DriverSelect
            {...select}
            label="● Driver"
            value={first}
            onChange={(firstDriver) => onChange({ firstDriver })}
          />
          <DriverSelect
            {...select}
            label="◆ Compared with"
            value={second}
            onChange={(secondDriver) => onChange({ secondDriver })}
          />
        </Box>
      </PanelHeader>
      {laps.length === 0 ? (
        <Typography color="textSecondary" sx={{ m: 'auto' }}>
          No lap time of either driver has come in yet.
        </Typography>
      ) : (
        <LapAxisChart
          label="Lap times by lap"
          firstLap={firstLap}
          lastLap={Math.max(firstLap + MIN_AXIS_LAPS, ...laps.map(({ lap }) => lap)) + 0.5}
          range={[slowest + margin, fastest - margin]}
          formatValue={formatLapTime}
          rightGutterPx={TAG_GUTTER_PX}
        >
          {(plot) => <LapTimes plot={plot} series={series} />}
        </LapAxisChart>
      )}
    </>
  )
})

/** The driver who was shown before, or else the first in order, but not the one who is shown already. */
function findStandIn(
  drivers: readonly string[],
  before: string | undefined,
  other: string | undefined,
): string | undefined {
  // With the order 1, 16, 4 and 1 already shown, the result is 4 if 4 was there before, and
  // otherwise 16. It is undefined when nobody is left.
  const free = drivers.filter((number) => number !== other)
  return free.find((number) => number === before) ?? free[0]
}

function LapTimes({ plot, series }: { plot: Plot; series: readonly Series[] }) {
  const { palette } = useTheme()
  const [pointer, setPointer] = useState<PlotPoint>()
  // Snaps to the nearest whole lap, so 7.4 reads out lap 7. A driver without a time for that lap
  // adds no line, and without any line there is no readout.
  const pointedLap = pointer && Math.round(plot.x.invert(pointer.x))
  const readings = series.flatMap(({ code, laps }) =>
    laps.filter(({ lap }) => lap === pointedLap).map((lap) => describeLap(code, lap)),
  )
  // The tag stands level with the driver's latest lap, and a driver without laps gets none. The
  // tags are sorted from top to bottom and tagYs is read by the same index, so the two must keep
  // the same order.
  const tags = series
    .flatMap((one) => one.laps.slice(-1).map(({ seconds }) => ({ ...one, y: plot.y(seconds) })))
    .sort((a, b) => a.y - b.y)
  const tagYs = spreadApart(
    tags.map(({ y }) => y),
    TAG_HEIGHT_PX + 2,
    plot.height,
  )

  // The PointerSheet comes last because SVG puts later elements on top: the marks and the readout
  // can't take the pointer from it.
  return (
    <>
      {series.map(({ key, ...one }) => (
        <SeriesLine key={key} {...one} plot={plot} isSecond={key === 'second'} />
      ))}
      {tags.map(({ key, code, color }, index) => (
        <DriverTag
          key={key}
          tla={code}
          color={color}
          height={TAG_HEIGHT_PX}
          x={plot.width + 12}
          y={(tagYs[index] ?? 0) - TAG_HEIGHT_PX / 2}
        />
      ))}
      {pointer && pointedLap !== undefined && readings.length > 0 && (
        <>
          <path d={`M${plot.x(pointedLap)} 0V${plot.height}`} stroke={palette.text.disabled} />
          <Readout
            plot={plot}
            at={{ x: plot.x(pointedLap), y: pointer.y }}
            lines={[`Lap ${pointedLap}`, ...readings]}
          />
        </>
      )}
      <PointerSheet plot={plot} onPoint={setPointer} />
    </>
  )
}

function SeriesLine({
  plot,
  laps,
  color,
  isSecond,
}: Omit<Series, 'key'> & { plot: Plot; isSecond: boolean }) {
  const { palette } = useTheme()
  const compoundColor = useTyreCompoundColor()
  const points = laps.map(({ lap, seconds, tyre }) => {
    // Slow laps are at the top, so a negative y means slower than the axis reaches. The triangle
    // spans from 6 above its y to 5 below, so the marks cover -18 to -7 and -4 to 7 and don't
    // touch. A lap too fast for the axis is held at the bottom edge.
    const isOffScale = plot.y(seconds) < 0
    // Both drivers' marks for a lap that is off the scale stay visible, one above the other.
    const y = isOffScale ? (isSecond ? 2 : -12) : Math.min(plot.y(seconds), plot.height)
    return { lap, isOffScale, x: plot.x(lap), y, fill: tyre && compoundColor(tyre.compound) }
  })
  // A line is drawn only between consecutive laps that are both on the scale. Laps 5, 6 and 8 give
  // M, L, M, which leaves a gap where lap 7 is missing.
  const path = points.map(({ lap, isOffScale, x, y }, index) => {
    const previous = points[index - 1]
    const isJoined = !isOffScale && previous?.lap === lap - 1 && !previous.isOffScale
    return `${isJoined ? 'L' : 'M'}${x} ${y}`
  })
  // Both shapes are relative to the point and centred on it: a diamond that starts from its top
  // corner, or a circle that starts from its left side.
  const onScaleShape = isSecond
    ? 'm0 -7.5l7.5 7.5l-7.5 7.5l-7.5 -7.5z'
    : 'm-6 0a6 6 0 0 0 12 0a6 6 0 0 0 -12 0z'

  return (
    <g stroke={color} strokeWidth={1.5} strokeLinejoin="round">
      <path
        d={path.join('')}
        fill="none"
        strokeWidth={2.5}
        strokeDasharray={isSecond ? '8 4' : undefined}
      />
      {points.map(({ lap, isOffScale, x, y, fill }) => (
        <path
          key={lap}
          d={`M${x} ${y}${isOffScale ? 'm0 -6l6.5 11h-13z' : onScaleShape}`}
          fill={fill ?? palette.background.default}
        />
      ))}
    </g>
  )
}

/**
 * Parts that are missing are dropped along with their separator: a pit lap without a known tyre
 * reads "ABC 1:31.204 · pit lap".
 */
function describeLap(code: string, { text, tyre, hindrance }: TimedLap): string {
  const details = [
    text,
    tyre && tyreCompoundNames[tyre.compound],
    hindrance && HINDRANCES[hindrance],
  ]
  return `${code} ${details.filter(Boolean).join(' · ')}`
}
