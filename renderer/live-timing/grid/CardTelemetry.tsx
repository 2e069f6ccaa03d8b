/*
 * Draws the telemetry on a driver card: an arc for engine speed with the gear inside it, and the
 * car's speed beside it in the user's unit. The values are read by channel from a single frame.
 * The speed then goes through a hook together with the frame's duration, so that the number can
 * glide instead of jumping.
 */
import { styled, useTheme } from '@mui/material/styles'
import { formatGear } from '../../../shared/liveTiming/carChannels.ts'
import type { CarDataEntry } from '../../../shared/liveTiming/state.ts'
import { CarDataChannel } from '../../../shared/liveTiming/timingCodes.ts'
import { convertSpeed, speedUnit } from '../../../shared/units.ts'
import { ArcGauge } from '../../components/timing/ArcGauge.tsx'
import { caption, figures } from '../../components/timing/timingStyle.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { useGlidingNumber } from './useGlidingNumber.ts'

interface CardTelemetryProps {
  readonly carData?: CarDataEntry
  /** How long this frame lasts, in milliseconds. */
  readonly durationMs: number
}

/**
 * The engine speed that fills the arc: 12,000 RPM gives 12,000 / 15,000 = 0.8.
 */
const MAX_RPM = 15_000

const Block = styled('div')(({ theme }) => ({
  ...figures,
  display: 'grid',
  gridTemplateColumns: '50px 1fr',
  alignItems: 'center',
  gap: 2,
  fontSize: 21,
  fontWeight: 800,
  lineHeight: 1.1,
  textAlign: 'right',
  '& small': { ...caption, display: 'block', color: theme.palette.text.secondary, fontSize: 9 },
}))

/** Engine speed around the gear, and the car's speed. */
export function CardTelemetry({ carData, durationMs }: CardTelemetryProps) {
  // With `telemetryAnimateSpeed` off, the speed gets a duration of 0 in place of the frame's.
  const { units, telemetryAnimateSpeed } = useConfig().config
  const { palette } = useTheme()
  // Gear and speed stay undefined where the channel is missing and then show a dash, so that a
  // real 0 can still be told apart. A missing engine speed counts as 0.
  const gear = carData?.Channels?.[CarDataChannel.Gear]
  const rpm = carData?.Channels?.[CarDataChannel.RPM] ?? 0
  const kph = carData?.Channels?.[CarDataChannel.Speed]

  return (
    <Block>
      <svg viewBox="-25 -25 50 44" role="img" aria-label={`${rpm} RPM`}>
        <ArcGauge
          radius={24}
          strokeWidth={5}
          value={rpm / MAX_RPM}
          foreground={palette.info.main}
          background={palette.divider}
        />
        <text y={9} textAnchor="middle" fontSize={23} fill="currentColor">
          {gear === undefined ? '–' : formatGear(gear)}
        </text>
      </svg>
      <div>
        {kph === undefined ? (
          '–'
        ) : (
          <GlidingSpeed
            speed={convertSpeed(kph, units)}
            durationMs={telemetryAnimateSpeed ? durationMs : 0}
          />
        )}
        <small>{speedUnit(units)}</small>
      </div>
    </Block>
  )
}

function GlidingSpeed({ speed, durationMs }: { speed: number; durationMs: number }) {
  // The hook sits in a component of its own because the speed can be missing, and hooks mustn't be
  // called conditionally. Rounding follows the conversion, so 187.9 becomes 187.
  return useGlidingNumber(Math.floor(speed), durationMs)
}
