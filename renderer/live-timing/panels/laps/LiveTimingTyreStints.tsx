/*
 * Draws one row per driver with the tyre stints as bars along a shared lap axis. The window
 * component hands its state to the chart, which turns each driver's counted stints into bars
 * through `getStintBars`, then finds one axis length from all the bars together. That length is
 * passed down to each bar, so bars and tick lines are percentages of the same scale and line up
 * across rows.
 */
import TripOrigin from '@mui/icons-material/TripOrigin'
import Box from '@mui/material/Box'
import { styled } from '@mui/material/styles'
import { memo } from 'react'
import type { F1LiveTimingState } from '../../../../shared/liveTiming/state.ts'
import { countedStintsOf } from '../../../../shared/liveTiming/stints.ts'
import { getDriversInOrder, isOut } from '../../../components/timing/classification.ts'
import { useContrastText } from '../../../components/timing/customColors.ts'
import { figures } from '../../../components/timing/timingStyle.ts'
import {
  tyreCompoundLetters,
  tyreCompoundNames,
  useTyreCompoundColor,
} from '../../../components/timing/tyreCompounds.ts'
import { useSetupWindowState } from '../../../main_window/kit/useSetupWindowState.ts'
import { formatLapTick, getLapTicks } from '../charts/lapTicks.ts'
import { PanelHeader, PanelWindow } from '../PanelWindow.tsx'
import { PanelDriverTag } from '../panelDrivers.tsx'
import { getStintBars, type StintBar } from './stintBars.ts'

const TOPICS = ['TimingAppData', 'TimingData', 'DriverList', 'SessionInfo', 'LapCount'] as const
/**
 * Stands in for a total that is missing or 0, and is no lower limit: a total of 5 laps gives an
 * axis of 5.
 */
const MIN_AXIS_LAPS = 10
const AXIS_TICKS = 14
/**
 * Both the axis and the bar lists start this far from the left. If they differed, the same
 * percentage would fall on different laps.
 */
const HEADING_WIDTH_PX = 92
/** For compounds whose own colour is a translucent white, which a light page would swallow. */
const NEUTRAL_COLOR = '#8a8a8a'
/**
 * The gaps are transparent and the stripes a faint black, so the compound's colour shows through.
 */
const HATCHING = 'repeating-linear-gradient(135deg, transparent 0 5px, rgba(0, 0, 0, 0.2) 5px 8px)'

/**
 * The rows aren't positioned themselves, so each `ol` takes its left and right edges from this
 * element, as the axis does. The top padding leaves room for the tick labels. Each `li` is a size
 * container: below 84px it drops the word for its age, below 44px the lap count too, and centres
 * the letter.
 */
const Chart = styled('div')(({ theme }) => ({
  ...figures,
  position: 'relative',
  display: 'flex',
  flex: '1 0 auto',
  flexDirection: 'column',
  margin: theme.spacing(1, 3, 1.5, 1),
  paddingTop: 22,
  fontSize: 12,
  '& .axis': {
    position: 'absolute',
    inset: `0 0 0 ${HEADING_WIDTH_PX}px`,
    color: theme.palette.text.secondary,
  },
  '& .axis div': {
    position: 'absolute',
    top: 20,
    bottom: 0,
    borderLeft: `1px solid ${theme.palette.divider}`,
  },
  '& .axis span': { position: 'absolute', bottom: '100%', translate: '-50%', fontWeight: 500 },
  '& section': { display: 'flex', flex: '1 0 26px', alignItems: 'center', gap: 8, maxHeight: 52 },
  '& .position': { width: 24, color: theme.palette.text.secondary, textAlign: 'right' },
  '& ol': {
    position: 'absolute',
    left: HEADING_WIDTH_PX,
    right: 0,
    height: 22,
    margin: 0,
    padding: 0,
  },
  '& li': {
    position: 'absolute',
    display: 'flex',
    alignItems: 'center',
    justifyContent: 'space-between',
    minWidth: 14,
    height: '100%',
    overflow: 'hidden',
    borderRadius: 5,
    boxShadow: 'inset 0 0 0 1px rgba(0, 0, 0, 0.25)',
    containerType: 'inline-size',
  },
  '& li span': { padding: '0 7px', '@container (width < 44px)': { margin: 'auto', padding: 0 } },
  '& li .laps': { '@container (width < 44px)': { display: 'none' } },
  '& li small': {
    marginLeft: 6,
    fontSize: 11,
    fontWeight: 500,
    '@container (width < 84px)': { display: 'none' },
  },
}))

export function LiveTimingTyreStints() {
  useSetupWindowState('f1.live-timing.tyre-stints')
  return (
    <PanelWindow
      title="Tyre Stints"
      topics={TOPICS}
      isEmpty={(state) =>
        getDriversInOrder(state).every((number) => countedStintsOf(state, number).length === 0)
      }
      empty={{
        Icon: TripOrigin,
        title: 'No tyre data yet',
        reason: 'Tyres are announced shortly before the cars go out.',
      }}
    >
      {(state) => <TyreStints state={state} />}
    </PanelWindow>
  )
}

const TyreStints = memo(function TyreStints({ state }: { state: F1LiveTimingState }) {
  // Rows follow the order of `getDriversInOrder`, and the position shown is merely the index in it
  // plus one.
  const rows = getDriversInOrder(state).map((driverNumber) => ({
    driverNumber,
    bars: getStintBars(countedStintsOf(state, driverNumber)),
  }))
  const ends = rows.flatMap(({ bars }) => bars.map(({ fromLap, laps }) => fromLap + laps))
  // A bar that runs past the announced total lengthens the axis instead of leaving it. With a
  // total of 57 and a last bar ending at 8 the axis has 57 laps; with no total and a bar ending at
  // 14 it has 14. It must not be 0, as positions are divided by it.
  const axisLaps = Math.max(state.LapCount?.TotalLaps || MIN_AXIS_LAPS, ...ends)

  return (
    <>
      <PanelHeader title="Tyre stints" state={state}>
        <Key text="New set" />
        <Key text="Used set" backgroundImage={HATCHING} />
      </PanelHeader>
      <Chart>
        <div className="axis" aria-hidden>
          {getLapTicks(0, axisLaps, AXIS_TICKS).map((lap, index) => (
            <div key={lap} style={{ left: `${(100 * lap) / axisLaps}%` }}>
              <span>{formatLapTick(lap, index)}</span>
            </div>
          ))}
        </div>
        {rows.map(({ driverNumber, bars }, index) => (
          <section
            key={driverNumber}
            style={{ opacity: isOut(state.TimingData?.Lines?.[driverNumber]) ? 0.6 : 1 }}
          >
            <span className="position">{index + 1}</span>
            <PanelDriverTag driverList={state.DriverList} driverNumber={driverNumber} />
            <ol>
              {bars.map((bar) => (
                <Bar key={bar.number} {...bar} axisLaps={axisLaps} />
              ))}
            </ol>
          </section>
        ))}
      </Chart>
    </>
  )
})

/**
 * On an axis of 50 laps, a bar with `fromLap` 5 and 3 laps starts at 10% and is 6% wide, less 2px
 * that part it from the next. A set on its out-lap has 0 laps, and only the `minWidth` of the `li`
 * keeps it visible.
 */
const Bar = memo(function Bar({
  fromLap,
  laps,
  compound,
  isUsed,
  axisLaps,
}: StintBar & { axisLaps: number }) {
  const ownColor = useTyreCompoundColor()(compound)
  const inkOn = useContrastText()
  // An unknown compound without a colour also ends up neutral. The ink is then chosen for the
  // colour that is really painted.
  const color = ownColor?.startsWith('#') ? ownColor : NEUTRAL_COLOR
  const age = isUsed ? 'used' : 'new'
  const name = tyreCompoundNames[compound] ?? compound.toLowerCase()
  // `fromLap` counts the laps done before, so the stint's first lap is one later: 5 and 3 give
  // laps 6–8. With 0 laps done it names the lap under way.
  const span = laps > 1 ? `Laps ${fromLap + 1}–${fromLap + laps}` : `Lap ${fromLap + 1}`
  return (
    <li
      title={`${span} on ${age} ${name} tyres`}
      style={{
        left: `${(100 * fromLap) / axisLaps}%`,
        width: `calc(${(100 * laps) / axisLaps}% - 2px)`,
        color: inkOn(color),
        backgroundColor: color,
        backgroundImage: isUsed ? HATCHING : undefined,
      }}
    >
      <span>
        {tyreCompoundLetters[compound] || '?'}
        <small>{age}</small>
      </span>
      <span className="laps">{laps}</span>
    </li>
  )
})

/**
 * Without a `backgroundImage` the swatch stays plain, which stands for a new set.
 */
function Key({ text, backgroundImage }: { text: string; backgroundImage?: string }) {
  return (
    <Box
      sx={{ display: 'flex', alignItems: 'center', gap: 1, color: 'text.secondary', fontSize: 13 }}
    >
      <span
        style={{ width: 28, height: 14, borderRadius: 4, backgroundColor: '#bbb', backgroundImage }}
      />
      {text}
    </Box>
  )
}
