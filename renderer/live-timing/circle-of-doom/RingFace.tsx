/*
 * Draws the still parts of the ring: corners, pit lane, sector marks, start and finish line, and
 * the readout in the middle. Places on the track become phases, which are fractions of the
 * reference lap, and a phase times lapAngle is an angle. The sign of lapAngle thus sets the
 * direction for everything drawn here. RingFace works out the sector angles before the corners,
 * since a corner's number moves inwards when it is near a sector mark.
 */
import { memo } from 'react'
import type { LapCount } from '../../../shared/liveTiming/state.ts'
import { formatLapTime } from '../../../shared/liveTiming/timingValues.ts'
import { modulo, sum } from '../../../shared/numbers.ts'
import { at } from '../../../shared/telemetry/series.ts'
import type { CircleOfDoomPalette } from '../../components/circle-of-doom/palette.ts'
import {
  CornerTick,
  RING_RADIUS,
  Ring,
  RingText,
  ringArcPath,
  ringPoint,
  SectorTick,
  StartFinishMark,
} from '../../components/circle-of-doom/ring.tsx'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { type LapDivision, phaseAtDistance, type ReferenceLap } from './referenceLap.ts'
import type { RingCircuit } from './useRingCircuit.ts'

export interface RingScale {
  readonly reference: ReferenceLap
  readonly circuit: RingCircuit | undefined
  /** The angle of a whole lap: 360 clockwise, -360 the other way. */
  readonly lapAngle: number
  readonly palette: CircleOfDoomPalette
}

interface RingFaceProps extends RingScale {
  readonly division: LapDivision
  readonly lapCount: LapCount | undefined
  readonly sessionName: string | undefined
  /** The line below the readout. */
  readonly note: string
}

/**
 * The origin is the centre of the ring, as the box runs from -146 to 146 both ways.
 */
export const RING_VIEW_BOX = '-146 -146 292 292'
export const PIT_LANE_RADIUS = 88
/** Inside the dots and the pit window, and further in where a sector's name takes that place. */
const CORNER_NUMBER_RADIUS = { usual: 99.5, besideSector: 89 }
const SECTOR_NAME_ANGLE = 4.5
/** Corner numbers closer together than this would overlap. */
const MIN_CORNER_ANGLE = 2.6

/** All of the Circle of Doom that doesn't move. */
export const RingFace = memo(function RingFace(props: RingFaceProps) {
  const { reference, circuit, division, lapAngle, palette } = props
  const { circleOfDoomShowCornerNumbers, circleOfDoomShowPitLane } = useConfig().config
  // Goes through the reference lap, so a corner sits where a car is at that time of the lap, not
  // at its share of the distance.
  const phaseAt = (distance: number) =>
    phaseAtDistance(reference, circuit?.boundaries ?? [], distance)
  const { corners = [], pitLane } = circuit?.features ?? {}
  // A sector starts after all segments of the sectors before it: a division of 6, 8 and 7 segments
  // gives the first segments 0, 6 and 14, whose phases are then looked up.
  const sectorAngles = division.map((_, sector) => {
    const firstSegment = sum(division.slice(0, sector))
    return lapAngle * at(reference.phases, firstSegment)
  })

  // Infinity makes the first corner pass the distance check, so it gets its number.
  let lastNamedAngle = Infinity
  const shownCorners = (circleOfDoomShowCornerNumbers ? corners : []).map((corner) => {
    const angle = lapAngle * phaseAt(corner.length)
    // The distance is taken from the last corner that got a number, not from the one before. With
    // corners at 10, 12 and 13 degrees, 12 is left unnamed, but 13 is named, being 3 away from 10.
    // An unnamed corner keeps its tick.
    const isNamed = Math.abs(angle - lastNamedAngle) >= MIN_CORNER_ANGLE
    if (isNamed) lastNamedAngle = angle
    const isCrowded = sectorAngles.some((other) => Math.abs(other - angle) < SECTOR_NAME_ANGLE)
    const radius = CORNER_NUMBER_RADIUS[isCrowded ? 'besideSector' : 'usual']
    return { ...corner, angle, radius, isNamed }
  })

  return (
    <svg
      role="img"
      aria-label="Circle of Doom"
      viewBox={RING_VIEW_BOX}
      style={{ userSelect: 'none' }}
    >
      <Ring palette={palette} />
      {shownCorners.map(({ number, letter, length, angle, radius, isNamed }) => (
        <g key={length} data-corner={number}>
          <CornerTick palette={palette} angle={angle} />
          {isNamed && (
            <RingText {...ringPoint(angle, radius)} fontSize={4} fill={palette.caption}>
              {number}
              {letter}
            </RingText>
          )}
        </g>
      ))}
      {circleOfDoomShowPitLane && pitLane && (
        <PitLane
          {...props}
          entryPhase={phaseAt(pitLane.length)}
          exitPhase={phaseAt(pitLane.endLength)}
        />
      )}
      {sectorAngles.map((angle, sector) => (
        <SectorTick key={angle} palette={palette} angle={angle} label={`S${sector + 1}`} />
      ))}
      <StartFinishMark palette={palette} />
      <Readout {...props} />
    </svg>
  )
})

function PitLane({
  entryPhase,
  exitPhase,
  lapAngle,
  palette,
}: RingScale & { readonly entryPhase: number; readonly exitPhase: number }) {
  const entry = lapAngle * entryPhase
  // The lane may cross the start line, where the exit phase is smaller than the entry. From 0.95
  // to 0.05 the modulo gives 0.1 of a lap, so clockwise the lane runs from 342 to 378 degrees
  // instead of backwards round the ring.
  const exit = entry + lapAngle * modulo(exitPhase - entryPhase, 1)
  // Anticlockwise the exit has the smaller angle, so the two are sorted for the arc.
  const arc = { fromAngle: Math.min(entry, exit), toAngle: Math.max(entry, exit) }
  // Shifts the labels away from the lane in either direction: clockwise, an entry at 342 is
  // labelled at 337 and an exit at 378 at 383.
  const aside = Math.sign(lapAngle) * 5
  const ends = [
    { text: 'PIT IN', angle: entry },
    { text: 'PIT OUT', angle: exit },
  ]
  return (
    <>
      <path
        d={ringArcPath(arc, PIT_LANE_RADIUS)}
        fill="none"
        stroke={palette.furniture}
        strokeWidth={1.5}
        strokeLinecap="round"
      />
      {ends.map(({ text, angle }, index) => {
        const [inner, outer] = [
          ringPoint(angle, PIT_LANE_RADIUS),
          ringPoint(angle, RING_RADIUS + 3),
        ]
        return (
          <g key={text}>
            <path
              d={`M${inner.x} ${inner.y}L${outer.x} ${outer.y}`}
              stroke={palette.furniture}
              strokeWidth={0.6}
              strokeDasharray="1.5 1.5"
            />
            <RingText
              {...ringPoint(angle + (index === 0 ? -aside : aside), PIT_LANE_RADIUS - 7)}
              fontSize={4}
              fontWeight={600}
              fill={palette.readout}
            >
              {text}
            </RingText>
          </g>
        )
      })}
    </>
  )
}

function Readout({ reference, palette, lapCount, sessionName, note }: RingFaceProps) {
  const { CurrentLap, TotalLaps } = lapCount ?? {}
  // With no lap measured, a dash stands in for the time, so an unmeasured reference isn't shown as
  // a real lap time.
  const isMeasured = reference.lapCount > 0
  return (
    <>
      <RingText y={-38} fontSize={6} letterSpacing={1.5} fill={palette.readoutFaint}>
        {CurrentLap ? 'LAP' : ''}
      </RingText>
      <RingText y={-21} fontSize={CurrentLap ? 28 : 16} fontWeight={700} fill={palette.headline}>
        {CurrentLap ? [CurrentLap, TotalLaps].filter(Boolean).join('/') : sessionName}
      </RingText>
      <RingText y={6} fontSize={6} fill={palette.readout}>
        Reference lap
      </RingText>
      <RingText y={17} fontSize={12} fontWeight={600} fill={palette.readout}>
        {isMeasured ? formatLapTime(reference.lapMs / 1000) : '—'}
      </RingText>
      <RingText y={28} fontSize={5} fill={palette.readoutFaint}>
        {describeReference(reference.lapCount)}
      </RingText>
      <RingText y={48} fontSize={5} fill={palette.readoutFaint}>
        {note}
      </RingText>
    </>
  )
}

function describeReference(lapCount: number): string {
  if (lapCount === 0) return 'Waiting for a green lap'
  return lapCount === 1 ? 'Last green lap' : `Avg. of last ${lapCount} green laps`
}
