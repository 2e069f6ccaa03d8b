/*
 * Table cells for a car's live data: DRS, gear, engine speed, road speed and pedals. Each takes a
 * reading that may be undefined and tests for exactly that, so a reading of 0 is drawn as a value.
 * The pedal cells share one bar, which clamps its reading and scales a coloured fill.
 */
import { styled } from '@mui/material/styles'
import { formatGear } from '../../../../shared/liveTiming/carChannels.ts'
import { clamp } from '../../../../shared/numbers.ts'
import { translucent } from '../../timing/customColors.ts'
import { DrsBadge } from '../../timing/DrsBadge.tsx'
import { Speed } from '../../timing/SpeedValue.tsx'
import { Cell, FiguresCell } from './Cell.tsx'

const BAR_WIDTH_PX = 80
const BRAKE_BAR_WIDTH_PX = 30

/**
 * The colour is chosen by aria-label, so a changed label there must be changed here too. Track and
 * fill both derive from currentColor. Scaling the fill, instead of setting its width, lets it
 * animate without a new layout.
 */
const Bar = styled('div')(({ theme }) => ({
  height: 6,
  marginInline: 'auto',
  overflow: 'hidden',
  borderRadius: 3,
  backgroundColor: translucent('currentColor', 0.25),
  '&[aria-label="Throttle"]': { color: theme.palette.success.main },
  '&[aria-label="Brake"]': { color: theme.palette.error.main },
  '& + &': { marginTop: theme.spacing(1) },
  '& div': {
    height: '100%',
    backgroundColor: 'currentColor',
    transformOrigin: 'left',
    transition: 'transform 0.15s linear',
  },
}))

/**
 * Unlike its neighbours, this cell stays empty when the reading is missing.
 */
export function DrsCell({ drs }: { drs?: number }) {
  return (
    <Cell align="center" minWidth="32px">
      {drs !== undefined && <DrsBadge drs={drs} />}
    </Cell>
  )
}

export function GearCell({ gear }: { gear?: number }) {
  return (
    <FiguresCell style={{ fontWeight: 800 }}>
      {gear === undefined ? '?' : formatGear(gear)}
    </FiguresCell>
  )
}

/**
 * Numbers align right so that their digits line up, and only the '?' is centred. Fractions are
 * cut, not rounded: 11250.9 shows 11250.
 */
export function RpmCell({ rpm }: { rpm?: number }) {
  return (
    <FiguresCell align={rpm === undefined ? 'center' : 'right'} minWidth="5.5ch">
      {rpm === undefined ? '?' : Math.trunc(rpm)}
    </FiguresCell>
  )
}

export function CarSpeedCell({ speed }: { speed?: number }) {
  return (
    <Cell align="right" minWidth="7.5ch">
      {speed === undefined ? '?' : <Speed kph={speed} style={{ fontWeight: 800 }} />}
    </Cell>
  )
}

export function ThrottleCell({ throttle }: { throttle?: number }) {
  return (
    <Cell align="center" minWidth={`${BAR_WIDTH_PX}px`}>
      {throttle === undefined ? '?' : <PedalBar pedal="Throttle" reading={throttle} />}
    </Cell>
  )
}

export function BrakeCell({ brake }: { brake?: number }) {
  return (
    <Cell align="center" minWidth={`${BRAKE_BAR_WIDTH_PX}px`}>
      {brake === undefined ? (
        '?'
      ) : (
        <PedalBar pedal="Brake" reading={brake} width={BRAKE_BAR_WIDTH_PX} />
      )}
    </Cell>
  )
}

/**
 * Needs both readings; if either is missing, a single '?' replaces the pair. Both bars take the
 * default width here, so the brake's is wider than in BrakeCell.
 */
export function PedalsCell({ throttle, brake }: { throttle?: number; brake?: number }) {
  return (
    <Cell align="center" minWidth={`${BAR_WIDTH_PX}px`}>
      {throttle === undefined || brake === undefined ? (
        '?'
      ) : (
        <>
          <PedalBar pedal="Throttle" reading={throttle} />
          <PedalBar pedal="Brake" reading={brake} />
        </>
      )}
    </Cell>
  )
}

function PedalBar(props: { pedal: 'Throttle' | 'Brake'; reading: number; width?: number }) {
  const { pedal, reading, width = BAR_WIDTH_PX } = props
  // Used for the announced value as well as the fill, so the two agree: 104 becomes 100 and fills
  // the bar, and 37 gives scaleX(0.37).
  const percent = clamp(reading, 0, 100)
  return (
    <Bar role="progressbar" aria-label={pedal} aria-valuenow={percent} style={{ width }}>
      <div style={{ transform: `scaleX(${percent / 100})` }} />
    </Bar>
  )
}
