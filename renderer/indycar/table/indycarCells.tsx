/*
 * Turns the figures of one car into table cells, from lap times and gaps to steering, overtake and
 * hybrid state. The cells keep no state and get values that the columns have already picked, so
 * what they add is units, rounding and the handling of missing or out-of-range figures. Lap times
 * share one pill and the two lamp cells one layout. Only the speed depends on the user's
 * configuration.
 */
import { blue } from '@mui/material/colors'
import { styled } from '@mui/material/styles'
import Decimal from 'decimal.js'
import {
  type ErpOverallResults,
  type ErpTelemetry,
  TIME_UNITS_PER_SECOND,
} from '../../../shared/indycar/state.ts'
import { formatIndycarGap, formatIndycarTime } from '../../../shared/indycar/timeText.ts'
import { KILOMETRES_PER_MILE } from '../../../shared/units.ts'
import { translucent } from '../../components/timing/customColors.ts'
import { type IndycarTyre, IndycarTyreIcon } from '../../components/timing/IndycarTyreIcon.tsx'
import { PositionDiff } from '../../components/timing/PositionDiff.tsx'
import { SpeedUnit } from '../../components/timing/SpeedValue.tsx'
import { timingHues } from '../../components/timing/timingStyle.ts'
import { StatusPill, TimePill } from '../../components/timing/ValuePill.tsx'
import { Cell, FiguresCell } from '../../components/timing-window/table/Cell.tsx'
import { useConfig } from '../../main_window/kit/useConfig.tsx'

interface LapTimeProps {
  readonly value?: number
  readonly personalFastest?: boolean
  readonly overallFastest?: boolean
  readonly showOverTenMinutes?: boolean
}

/**
 * A second has 10,000 of the feed's time units, so this is 6,000,000. A time of exactly that is
 * still shown.
 */
const TEN_MINUTES = 600 * TIME_UNITS_PER_SECOND
const TOP_GEAR = 6
const ACTIVE_COLOR = timingHues.personalBest[500]
const REGENERATION_COLOR = blue[500]
/** Steering on an oval is slight, so this much of it already fills half of the bar. */
const HALF_FILL_STEERING = 0.2

const Steering = styled('div')(({ theme }) => ({
  display: 'flex',
  width: 60,
  height: 6,
  marginInline: 'auto',
  backgroundColor: translucent(theme.palette.primary.main, 0.25),
  '& div': {
    flex: 1,
    backgroundColor: theme.palette.primary.main,
    transition: 'transform 0.15s linear',
  },
  '& hr': { width: 1, margin: '-3px 0', border: 0, backgroundColor: theme.palette.primary.main },
}))

const Dot = styled('span')(({ theme }) => ({
  display: 'inline-block',
  width: '0.8em',
  height: '0.8em',
  borderRadius: '50%',
  backgroundColor: translucent(theme.palette.text.primary, 0.2),
}))

export function LapTimeCell({ inPit, ...time }: LapTimeProps & { inPit?: boolean }) {
  return (
    <FiguresCell align="right" minWidth="10ch" style={{ paddingInline: 3 }}>
      {inPit ? <StatusPill inPit minWidth="8.5ch" /> : <IndycarLapTime {...time} />}
    </FiguresCell>
  )
}

export function IndycarGapText({ value }: { value?: string }) {
  return (
    <FiguresCell align="right" minWidth="7.5ch">
      {formatIndycarGap(value)}
    </FiguresCell>
  )
}

export function PositionDiffCell(props: { overallRank?: number; startPosition?: number }) {
  // Places count from 1, so a zero is treated like a missing one. A car that started 5th and is
  // now 3rd gets 5 - 3 = 2 places gained.
  const { overallRank, startPosition } = props
  return (
    <Cell align="right">
      {overallRank && startPosition ? <PositionDiff diff={startPosition - overallRank} /> : 'N/A'}
    </Cell>
  )
}

export function TyreCell({ compound }: { compound: IndycarTyre }) {
  return (
    <Cell align="center" style={{ padding: 0 }}>
      <IndycarTyreIcon compound={compound} height={24} />
    </Cell>
  )
}

export function GearCell({ gear }: { gear: number }) {
  // Zero is neutral. Other values are held between 0 and 6, so a 7 from the feed shows as 6 and a
  // negative gear as 0.
  return (
    <FiguresCell style={{ fontWeight: 800 }}>
      {gear === 0 ? 'N' : Math.max(0, Math.min(gear, TOP_GEAR))}
    </FiguresCell>
  )
}

/** `speed` is in miles per hour. Without decimals it is rounded down, with them half up. */
export function IndycarSpeed({ speed, precision = 0 }: { speed?: number; precision?: number }) {
  const isMetric = useConfig().config.units === 'metric'
  // The conversion comes before the rounding, in decimal arithmetic, so that binary fractions
  // don't tip a half the wrong way. 221.5 mph shows as 356 km/h without decimals and as 356.469
  // km/h with three.
  const rounding = precision > 0 ? Decimal.ROUND_HALF_UP : Decimal.ROUND_FLOOR
  return (
    <FiguresCell align="right" minWidth={`${7.5 + precision}ch`} style={{ fontWeight: 800 }}>
      {speed === undefined ? (
        '—'
      ) : (
        <>
          {Decimal.mul(speed, isMetric ? KILOMETRES_PER_MILE : 1).toFixed(precision, rounding)}{' '}
          <SpeedUnit>{isMetric ? 'km/h' : 'mph'}</SpeedUnit>
        </>
      )}
    </FiguresCell>
  )
}

/** A positive value fills the left half, from the middle outwards. */
export function SteeringBar({ value }: { value: number }) {
  // The halves get the value with opposite signs, and a negative one fills nothing, so at most one
  // half is filled at a time.
  return (
    <Cell align="center" minWidth="60px">
      <Steering>
        <div style={{ transformOrigin: 'right', transform: `scaleX(${getSteeringFill(value)})` }} />
        <hr />
        <div style={{ transformOrigin: 'left', transform: `scaleX(${getSteeringFill(-value)})` }} />
      </Steering>
    </Cell>
  )
}

export function OvertakeCell({ overtakeActive, overtakeRemain = 0 }: Partial<ErpOverallResults>) {
  return <LampCell color={overtakeActive ? ACTIVE_COLOR : undefined} text={`${overtakeRemain}s`} />
}

export function HybridCell({ regenActive, pctRemain, deployActive }: Partial<ErpTelemetry>) {
  // The cell is empty only for a car that reports none of the three. With `??`, a false or a 0
  // counts as a report, so a car without charge still shows 0%.
  if ((regenActive ?? pctRemain ?? deployActive) === undefined) return <Cell />
  // Deployment takes precedence below, so this colour shows only while the car isn't deploying.
  const otherColor = regenActive ? REGENERATION_COLOR : undefined
  return <LampCell color={deployActive ? ACTIVE_COLOR : otherColor} text={`${pctRemain ?? 0}%`} />
}

function LampCell({ color, text }: { color?: string; text: string }) {
  // Without a colour the inline style sets nothing, and the faint background of `Dot` shows as an
  // unlit lamp.
  return (
    // The spare width keeps the lamp nearer to its own figure than to the column before it.
    <FiguresCell align="right" minWidth="8.5ch">
      <Dot style={{ backgroundColor: color }} />
      <span style={{ display: 'inline-block', minWidth: '5ch' }}>{text}</span>
    </FiguresCell>
  )
}

function IndycarLapTime({ value, showOverTenMinutes, ...marks }: LapTimeProps) {
  // Zero means no time, like a missing value. A time above ten minutes becomes a dash too, unless
  // the caller allows it, as the total over several qualifying laps does. The dash gets no marks,
  // so it can't be coloured as a fastest lap.
  const isShown = value && (showOverTenMinutes || value <= TEN_MINUTES)
  return isShown ? (
    <TimePill {...marks}>{formatIndycarTime(value)}</TimePill>
  ) : (
    <TimePill>—</TimePill>
  )
}

/** From 0 to 1. */
function getSteeringFill(steering: number): number {
  // Up to 0.2 the fill grows to one half: 0.1 gives 0.1 / 0.2 / 2 = 0.25. Negative values become
  // 0.
  if (steering <= HALF_FILL_STEERING) return Math.max(steering, 0) / HALF_FILL_STEERING / 2
  // The other 0.8 of the range shares the outer half: 0.6 gives 0.5 + 0.4 / 0.8 / 2 = 0.75. Both
  // formulas give 0.5 at 0.2, so the bar doesn't jump there. The value must not exceed 1, which
  // the steering column sees to, or the bar would outgrow its half.
  return 0.5 + (steering - HALF_FILL_STEERING) / (1 - HALF_FILL_STEERING) / 2
}
