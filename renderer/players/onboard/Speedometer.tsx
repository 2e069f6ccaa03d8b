/*
 * Draws a round speedometer from one frame of car data: arcs for speed, throttle and brake, with
 * the speed, revs, gear and DRS state in the middle. The picture is split into two stacked SVGs
 * that share a coordinate system. The first is redrawn with each frame, the second holds the
 * lettering and scale marks and is memoized. Both take their colours from one customizable set and
 * their units from the config.
 */
import { blue } from '@mui/material/colors'
import { styled } from '@mui/material/styles'
import { memo } from 'react'
import { ColorCustomizationType } from '../../../shared/config/colorCustomizations.ts'
import {
  DrsStatus,
  drsStatusFromChannel,
  formatGear,
  readPedal,
} from '../../../shared/liveTiming/carChannels.ts'
import type { CarDataEntry } from '../../../shared/liveTiming/state.ts'
import { CarDataChannel } from '../../../shared/liveTiming/timingCodes.ts'
import { services } from '../../../shared/services.ts'
import { convertSpeed } from '../../../shared/units.ts'
import { ArcGauge } from '../../components/timing/ArcGauge.tsx'
import {
  translucent,
  useContrastText,
  useCustomColors,
} from '../../components/timing/customColors.ts'
import { figures, timingHues } from '../../components/timing/timingStyle.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { CircleBottomText, CircleLabel } from './circleTexts.tsx'

/**
 * The origin is the centre and the dial's radius is 40 units, so positions below are offsets from
 * the middle. Both SVGs must use this box for their parts to line up.
 */
const VIEW_BOX = '-40 -40 80 80'
/**
 * Full scale of the speed arc. It must agree with the last entry of `SPEED_MARKS`.
 */
const MAX_KPH = 360
const GREEN = timingHues.personalBest[500]

/**
 * Used where the user has set no colour of their own. The keys also define the type of the colours
 * handed to `Lettering`.
 */
const DEFAULT_COLORS = {
  background: '#000',
  gaugeBackground: '#000',
  speed: blue[700],
  throttle: GREEN,
  brake: timingHues.pitStatus[500],
  label: 'rgba(255, 255, 255, 0.6)',
  value: '#fff',
}

/**
 * Links each user setting to a key of `DEFAULT_COLORS`; a new colour needs an entry in both tables
 * to be customizable.
 */
const COLOR_BY_CUSTOMIZATION = {
  [ColorCustomizationType.SPEEDOMETER_BACKGROUND]: 'background',
  [ColorCustomizationType.SPEEDOMETER_GAUGE_BACKGROUND]: 'gaugeBackground',
  [ColorCustomizationType.SPEEDOMETER_SPEED_GAUGE]: 'speed',
  [ColorCustomizationType.SPEEDOMETER_THROTTLE_GAUGE]: 'throttle',
  [ColorCustomizationType.SPEEDOMETER_BRAKE_GAUGE]: 'brake',
  [ColorCustomizationType.SPEEDOMETER_LABEL]: 'label',
  [ColorCustomizationType.SPEEDOMETER_VALUE]: 'value',
} as const

/**
 * Angles are in degrees clockwise from the top and span 280, like the speed arc. A speed lies at
 * kph / 360 × 280 − 140, so 180 is at 0 and 60 at about −93, which is rounded to −90 here. The mph
 * figures are round numbers near the same speeds: 75 mph is about 121 km/h. The outermost marks
 * are anchored at their start and end, so their text runs inwards along the scale.
 */
const SPEED_MARKS = [
  { angle: -140, kph: 0, mph: 0, anchor: 'start' },
  { angle: -90, kph: 60, mph: 40, anchor: 'middle' },
  { angle: -45, kph: 120, mph: 75, anchor: 'middle' },
  { angle: 0, kph: 180, mph: 110, anchor: 'middle' },
  { angle: 45, kph: 240, mph: 150, anchor: 'middle' },
  { angle: 90, kph: 300, mph: 185, anchor: 'middle' },
  { angle: 140, kph: 360, mph: 225, anchor: 'end' },
] as const

const DRS_OFF = { box: 'rgba(0, 0, 0, 0.4)', outline: 'none', text: 'rgba(255, 255, 255, 0.6)' }
/**
 * Needs an entry for each status, because `DrsBox` destructures the result without a check.
 */
const DRS_LOOKS = {
  [DrsStatus.DISABLED]: DRS_OFF,
  [DrsStatus.NOT_ELIGIBLE]: DRS_OFF,
  [DrsStatus.ELIGIBLE]: { ...DRS_OFF, outline: GREEN, text: GREEN },
  [DrsStatus.ENABLED]: { ...DRS_OFF, box: GREEN, text: '#fff' },
}

/**
 * Centred vertically by taking half of its own 20vw height from 50%. Pointer events pass through
 * to what lies below. Strict containment ignores the content when sizing, so width and height have
 * to be given explicitly.
 */
const Dial = styled('div')({
  ...figures,
  position: 'absolute',
  top: 'calc(50% - 10vw)',
  left: '1vw',
  zIndex: 1,
  width: '20vw',
  height: '20vw',
  fontWeight: 600,
  textAnchor: 'middle',
  dominantBaseline: 'central',
  pointerEvents: 'none',
  userSelect: 'none',
  contain: 'strict',
  // Each picture is a layer of its own, so the curved lettering isn't painted again for every frame.
  '& svg': { position: 'absolute', inset: 0, willChange: 'transform' },
})

/** The dial for one frame of a car's data. */
export const Speedometer = memo(function Speedometer({ carData }: { carData?: CarDataEntry }) {
  const { units, obcSpeedometerTransparency, telemetryAnimateSpeedometer } = useConfig().config
  const colors = useCustomColors(DEFAULT_COLORS, COLOR_BY_CUSTOMIZATION)
  // This return must stay below the hooks, because the data can come and go between renders.
  if (!carData) return null

  // A missing speed reads as 0, so the arc is empty and the figure shows 0. At 270 km/h the arc is
  // filled to 270 / 360 = 0.75.
  const kph = carData.Channels?.[CarDataChannel.Speed] ?? 0
  // Left undefined when the channel is missing, which hides the DRS box instead of showing it as
  // off.
  const drs = carData.Channels?.[CarDataChannel.DRS]
  const arc = { strokeWidth: 6, background: translucent(colors.gaugeBackground, 0.3) }
  // Given to the speed and throttle arcs only; the brake arc jumps straight to its new value.
  const motion = telemetryAnimateSpeedometer ? { transition: 'stroke-dasharray 400ms' } : undefined

  return (
    <Dial>
      <svg viewBox={VIEW_BOX} role="img" aria-label="Speedometer" fill={colors.value}>
        <circle r={40} fill={colors.background} fillOpacity={obcSpeedometerTransparency} />
        <ArcGauge
          {...arc}
          radius={38}
          arcDegrees={280}
          value={kph / MAX_KPH}
          foreground={colors.speed}
          style={motion}
        />
        <ArcGauge
          {...arc}
          radius={30}
          arcDegrees={172}
          startAngle={140}
          value={(readPedal(carData, CarDataChannel.Throttle) ?? 0) / 100}
          foreground={colors.throttle}
          style={motion}
        />
        <ArcGauge
          {...arc}
          radius={30}
          arcDegrees={88}
          startAngle={-52}
          value={(readPedal(carData, CarDataChannel.Brake) ?? 0) / 100}
          foreground={colors.brake}
        />
        <text y={-12} fontSize={16} data-reading="speed">
          {Math.floor(convertSpeed(kph, units))}
        </text>
        <text y={8} fontSize={8} data-reading="rpm">
          {carData.Channels?.[CarDataChannel.RPM]}
        </text>
        <text
          y={30}
          dx="0.6em"
          textAnchor="start"
          fontSize={6}
          fontWeight={900}
          data-reading="gear"
        >
          {formatGear(carData.Channels?.[CarDataChannel.Gear] ?? 0)}
        </text>
        {drs !== undefined && <DrsBox status={drsStatusFromChannel(drs)} />}
      </svg>
      <Lettering colors={colors} />
    </Dial>
  )
})

/**
 * Box and text are centred on the same point: the box runs from y 19 to 27, and the text sits at
 * 23.
 */
function DrsBox({ status }: { status: DrsStatus }) {
  const { box, outline, text } = DRS_LOOKS[status]
  return (
    <>
      <rect x={-7} y={19} width={14} height={8} rx={2} fill={box} stroke={outline} />
      <text y={23} fontSize={5} fontWeight={800} fill={text}>
        DRS
      </text>
    </>
  )
}

/**
 * The memo holds only while `colors` is the same object. A new object for each frame would redraw
 * all the curved text each time.
 */
const Lettering = memo(function Lettering(props: {
  colors: Readonly<Record<keyof typeof DEFAULT_COLORS, string>>
}) {
  const { value, label, gaugeBackground } = props.colors
  const { units, telemetrySpeedometerShowAttribution } = useConfig().config
  const contrastTextOf = useContrastText()
  // Any other unit setting shows the mph label and marks.
  const isMetric = units === 'metric'

  return (
    <svg viewBox={VIEW_BOX} aria-hidden="true" fontSize={4} fill={value}>
      <g fill={label}>
        <text y={-1} fontSize={5}>
          {isMetric ? 'KMH' : 'MPH'}
        </text>
        <text y={15} fontSize={5}>
          RPM
        </text>
        <text y={30} dx="-0.6em">
          GEAR
        </text>
      </g>
      <CircleLabel r={25.5} angle={-90}>
        THROTTLE
      </CircleLabel>
      <CircleLabel r={25.5} angle={90}>
        BRAKE
      </CircleLabel>
      {SPEED_MARKS.map(({ angle, kph, mph, anchor }) => (
        <CircleLabel key={angle} r={33.5} angle={angle} textAnchor={anchor}>
          {isMetric ? kph : mph}
        </CircleLabel>
      ))}
      {telemetrySpeedometerShowAttribution === true && (
        <CircleBottomText
          r={38}
          fontWeight={700}
          fill={contrastTextOf(gaugeBackground)}
          opacity={0.4}
        >
          {new URL(services.makerWebsite).host}
        </CircleBottomText>
      )}
    </svg>
  )
})
