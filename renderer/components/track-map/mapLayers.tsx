// The layers of the track map. Each draws nothing when the circuit lacks its features.

import type { ComponentType } from 'react'
import type { ConfigKeyOf } from '../../../shared/config/config.ts'
import type {
  CircuitFeatures,
  CircuitPlace,
  CircuitStretch,
} from '../../../shared/maker/circuitData.ts'
import { DISPLAY_FONT } from '../../main_window/kit/theme.ts'
import { FinishLine } from '../circuit/FinishLine.tsx'
import { getStartHeading, type MapLayout, type MapPoint } from '../circuit/mapLayout.ts'
import { TrackStroke, toPath } from '../circuit/TrackOutline.tsx'
import type { TrackPath } from '../circuit/TrackPath.ts'
import { useContrastText } from '../timing/customColors.ts'
import type { LayerStates } from './layerStates.ts'
import type { MapColors } from './mapColors.ts'

/**
 * Every layer takes the same props, so whoever renders `MAP_LAYERS` can treat the entries alike.
 */
export interface LayerProps {
  readonly path: TrackPath
  readonly features: CircuitFeatures
  readonly layout: MapLayout
  readonly colors: MapColors
  readonly states: LayerStates
}

/**
 * The key must belong to a boolean setting. The list below can name its components before they
 * appear because function declarations are hoisted.
 */
type MapLayer = readonly [
  configKey: ConfigKeyOf<boolean>,
  label: string,
  Layer: ComponentType<LayerProps>,
]

/** From the bottom to the top. */
export const MAP_LAYERS: readonly MapLayer[] = [
  ['telemetryTrackMapShowPitLaneLayer', 'Pit lane', PitLane],
  ['telemetryTrackMapShowTrackSectorsLayer', 'Track sectors', TrackSectors],
  ['telemetryTrackMapShowMarshallingSectorLayer', 'Marshalling sectors', MarshallingSectors],
  ['telemetryTrackMapShowDRSZonesLayer', 'DRS zones', DrsZones],
  ['telemetryTrackMapShowStraightModeZonesLayer', 'Straight mode zones', StraightModeZones],
  ['telemetryTrackMapShowDRSDetectionPointsLayer', 'DRS detection points', DrsDetectionPoints],
  ['telemetryTrackMapShowOvertakeModeLayer', 'Overtake mode points', OvertakeModePoints],
  ['telemetryTrackMapShowSpeedTrapLayer', 'Speed trap', SpeedTraps],
  ['telemetryTrackMapShowFinishLineLayer', 'Start/finish line', StartFinishLine],
  ['telemetryTrackMapShowMarshalLightLayer', 'Marshal light posts', MarshalLights],
  ['telemetryTrackMapShowCornerNumbersLayer', 'Corner numbers', CornerNumbers],
]

/** Captions have plates of their own, since the map may lie over a video. */
const PLATE_COLOR = '#33363c'
/** The share of the pit lane over which it leaves the track, and joins it again. */
const PIT_RAMP_SHARE = 0.16

function PitLane({ path, features: { pitLane }, layout, colors }: LayerProps) {
  if (!pitLane) return null
  // At its true distance the lane would be hidden under the track's stroke.
  const side = pitLane.side ? (pitLane.side === 'left' ? 1 : -1) : path.infieldSide
  const edge = layout.trackOuterSize / 2
  // Edge and gap together put the lane 4 units beyond the track's backdrop.
  const gap = layout.trackBackdropSize / 2 - edge + 4 * layout.unit
  // The offset eases from the track's edge to the full distance and back. With a ramp share of
  // 0.16, a share of 0.08 gives a ramp of 0.5 and about 71% of the gap; from 0.16 to 0.84 the ramp
  // stays at 1.
  const points = path.stretch(pitLane.length, pitLane.endLength, (share) => {
    const ramp = Math.min(1, Math.min(share, 1 - share) / PIT_RAMP_SHARE)
    return side * (edge + gap * Math.sin((ramp * Math.PI) / 2))
  })
  return <TrackStroke points={points} color={colors.pitLane} size={layout.trackOuterSize / 3} />
}

function TrackSectors({ path, features, layout, colors }: LayerProps) {
  // A sector starts where its first segment does. One without segments adds nothing to the list,
  // so the count below falls short and the whole layer is left out rather than drawn with wrong
  // borders.
  const starts = (features.sectors ?? []).flatMap(({ segments }) => segments[0] ?? [])
  const sectorColors = [colors.sector1, colors.sector2, colors.sector3]
  if (starts.length !== sectorColors.length) return null
  // The stretches come back sorted by distance, so the index that picks the colour counts along
  // the lap.
  return toStretches(starts).map(({ length, endLength }, index) => (
    <TrackStroke
      key={length}
      points={path.stretch(length, endLength)}
      color={sectorColors[index] ?? colors.outer}
      size={layout.sectorSize}
    />
  ))
}

function MarshallingSectors({ path, features, layout, colors, states }: LayerProps) {
  const size = layout.sectorSize
  return toStretches(features.marshalSectors ?? []).map(({ number, length, endLength }) => {
    const state = states.marshallingSector(number)
    const d = toPath(path.stretch(length, endLength))
    // A short line across the track at the sector's start, half the stroke's width to either side
    // of the path. It keeps neighbouring sectors apart when they share a colour.
    const border = toPath([-1, 1].map((side) => path.pointAt(length, (side * size) / 2)))
    // The group sets the stroke for the glow and the main line; the centre stripe of a double
    // yellow and the border override it with the backdrop's colour.
    return (
      <g key={number} data-state={state} fill="none" stroke={colors[state]} strokeLinejoin="round">
        {/* The glow tells a yellow flag from the yellow of the second sector. */}
        {state !== 'clear' && <path d={d} strokeWidth={2.6 * size} strokeOpacity={0.4} />}
        <path d={d} strokeWidth={size} />
        {state === 'doubleYellow' && <path d={d} stroke={colors.backdrop} strokeWidth={size / 4} />}
        <path d={border} stroke={colors.backdrop} strokeOpacity={0.6} strokeWidth={size / 10} />
      </g>
    )
  })
}

function DrsZones(props: LayerProps) {
  return <Zones {...props} zones={props.features.drsZones} stateOf={props.states.drsZone} />
}

function StraightModeZones(props: LayerProps) {
  const { features, states } = props
  return (
    <Zones
      {...props}
      zones={features.straightModeZones}
      stateOf={states.straightModeZone}
      isDashed
    />
  )
}

/**
 * `stateOf` returns a name that is also a colour's key, which lets one component serve DRS and
 * straight mode zones alike.
 */
interface ZonesProps extends LayerProps {
  readonly zones: readonly CircuitStretch[] | undefined
  readonly stateOf: (number: number) => keyof MapColors
  readonly isDashed?: boolean
}

/** Lines along the outside of the track. */
function Zones({ path, layout, colors, zones = [], stateOf, isDashed }: ZonesProps) {
  const { unit, trackBackdropSize } = layout
  // The minus sign turns the infield side into the outer one. The line is 2.5 units wide and
  // centred 3 units beyond the backdrop, so 1.75 units stay free between them.
  const offset = -path.infieldSide * (trackBackdropSize / 2 + 3 * unit)
  // Zones carry no number of their own: race control's number is taken to be the position in the
  // list, counted from 1. Reordering the list would give zones each other's states.
  return zones.map(({ length, endLength }, index) => (
    <path
      key={length}
      data-state={stateOf(index + 1)}
      d={toPath(path.stretch(length, endLength, () => offset))}
      fill="none"
      stroke={colors[stateOf(index + 1)]}
      strokeWidth={2.5 * unit}
      strokeLinecap="round"
      strokeDasharray={isDashed ? `${3 * unit} ${4.5 * unit}` : undefined}
    />
  ))
}

function DrsDetectionPoints(props: LayerProps) {
  return (
    <Signposts
      {...props}
      places={props.features.drsDetectionPoints}
      color="drsDetection"
      text="DRS detection"
    />
  )
}

function OvertakeModePoints(props: LayerProps) {
  const { overtakeDetectionPoints, overtakeActivationPoints } = props.features
  return (
    <>
      <Signposts
        {...props}
        places={overtakeDetectionPoints}
        color="overtakeDetection"
        text="Overtake detection"
      />
      <Signposts
        {...props}
        places={overtakeActivationPoints}
        color="overtakeActivation"
        text="Overtake activation"
      />
    </>
  )
}

function SpeedTraps(props: LayerProps) {
  return (
    <Signposts {...props} places={props.features.speedTraps} color="speedTrap" text="Speed trap" />
  )
}

/**
 * `color` is the name of a colour, not its value, so that the user's customizations apply.
 */
interface SignpostsProps extends LayerProps {
  readonly places: readonly CircuitPlace[] | undefined
  readonly color: keyof MapColors
  readonly text: string
}

/** Lines across the track that lead to a caption in the infield. */
function Signposts({ path, layout, colors, places = [], color, text }: SignpostsProps) {
  const { unit, trackBackdropSize } = layout
  // The text isn't measured; the width is estimated from its length. "Speed trap" has 10
  // characters, which gives 3.3 × 10 + 7 = 40 units.
  const [width, height] = [(3.3 * text.length + 7) * unit, 10 * unit]
  // The marshal lights stand between the track and the captions.
  const reach = clearanceOf(layout) + 1.4 * layout.marshalLightSize + 2 * unit
  return places.map(({ length }) => {
    // The line starts at the backdrop's outer edge and crosses the track to a point in the
    // infield.
    const from = path.pointAt(length, (-path.infieldSide * trackBackdropSize) / 2)
    const to = path.pointAt(length, path.infieldSide * reach)
    // The caption lies beyond the line's end, whichever way the line points.
    const angle = Math.atan2(to.y - from.y, to.x - from.x)
    // Half the plate's width counts as far as the line runs sideways, half its height as far as it
    // runs up or down. For a horizontal line the plate's near side thus touches the line's end,
    // and likewise for a vertical one.
    const centre = {
      x: to.x + (Math.cos(angle) * width) / 2,
      y: to.y + (Math.sin(angle) * height) / 2,
    }
    // The line runs on to the plate's centre, and the plate, drawn after it, covers the last part.
    // No gap shows between them at slanting angles.
    return (
      <g key={length}>
        <path
          d={toPath([from, to, centre])}
          fill="none"
          stroke={colors[color]}
          strokeWidth={unit}
        />
        <Plate
          at={centre}
          width={width}
          height={height}
          color={PLATE_COLOR}
          border={colors[color]}
          text={text}
        />
      </g>
    )
  })
}

/**
 * The line lies at distance 0 of the path, turned to the heading at the start, and needs nothing
 * from the circuit's features.
 */
function StartFinishLine({ path, layout }: LayerProps) {
  return (
    <FinishLine
      size={layout.finishLineSize}
      start={path.pointAt(0)}
      rotation={getStartHeading(path.points)}
    />
  )
}

function MarshalLights({ path, features, layout, colors, states }: LayerProps) {
  const size = 1.2 * layout.marshalLightSize
  // With a plate 1.2 times the light size, its far edge lies 1.44 light sizes beyond the
  // clearance. `Signposts` reserves room for this with its own factor of 1.4 plus 2 units, so
  // change the two together.
  const offset = clearanceOf(layout) + 0.7 * size
  return features.marshalLights?.map(({ number, length }) => {
    // A light shows the state of the marshalling sector with its own number. For `clear` it has a
    // dark green of its own, since the sector's default colour is transparent and would leave the
    // number without a plate.
    const state = states.marshallingSector(number)
    return (
      <Plate
        key={number}
        at={path.pointAt(length, path.infieldSide * offset)}
        width={size}
        height={size}
        radius={size / 8}
        color={state === 'clear' ? '#14532d' : colors[state]}
        text={String(number)}
      />
    )
  })
}

function CornerNumbers({ path, features, layout }: LayerProps) {
  const size = 1.3 * layout.cornerNumberSize
  // Half the plate's size is added so that its near edge, not its centre, keeps one unit away from
  // the clearance.
  const offset = clearanceOf(layout) + size / 2 + layout.unit
  // The sign from `turnAt` is reversed to choose the side of the track. The key is the distance
  // because corners may share a number and differ only by letter.
  return features.corners?.map(({ number, letter, length }) => (
    <Plate
      key={length}
      at={path.pointAt(length, -path.turnAt(length) * offset)}
      width={letter ? 1.3 * size : size}
      height={size}
      color={PLATE_COLOR}
      text={`${number}${letter ?? ''}`}
    />
  ))
}

interface PlateProps {
  readonly at: MapPoint
  readonly width: number
  readonly height: number
  /**
   * Defaults to half the height, which makes a square plate a circle and a wider one a pill.
   */
  readonly radius?: number
  readonly color: string
  readonly border?: string
  readonly text: string
}

function Plate({ at, width, height, radius = height / 2, color, border, text }: PlateProps) {
  // Must stay above the early return: React needs the same hooks in the same order at each render.
  const contrastText = useContrastText()
  // A size of zero in the layout hides the plate.
  if (height <= 0) return null
  // Points of the map have y pointing up, while SVG's y points down, hence the minus sign.
  return (
    <g transform={`translate(${at.x} ${-at.y})`}>
      <rect
        x={-width / 2}
        y={-height / 2}
        width={width}
        height={height}
        rx={radius}
        fill={color}
        stroke={border}
        strokeWidth={height / 14}
      />
      <text
        dy="0.35em"
        textAnchor="middle"
        fill={contrastText(color)}
        fontFamily={DISPLAY_FONT}
        fontSize={0.62 * height}
        fontWeight={600}
      >
        {text}
      </text>
    </g>
  )
}

/** How far from the path a caption must stay to be clear of the track and of passing cars. */
function clearanceOf({ carSize, trackOuterSize }: MapLayout): number {
  // Offsets are measured from the middle of the track, so half the larger size is enough.
  return Math.max(carSize, trackOuterSize) / 2
}

/** Divides the lap: each stretch runs from one of `starts` to the next. */
function toStretches<Start extends CircuitPlace>(starts: readonly Start[]) {
  // `toSorted` returns a new array, so the circuit's own list keeps its order.
  const inOrder = starts.toSorted((a, b) => a.length - b.length)
  // The last stretch wraps round to the first start: starts at 0, 1500 and 3200 end at 1500, 3200
  // and 0. An `endLength` below `length` thus means that the stretch crosses the finish line. A
  // single start ends at itself.
  return inOrder.map((start, index) => ({
    ...start,
    endLength: (inOrder[(index + 1) % inOrder.length] ?? start).length,
  }))
}
