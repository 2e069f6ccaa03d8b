/*
 * Draws the running cars on the ring in two separate streams. `useMarkers` builds the drawings,
 * which change only with the order, the pit status, the colours or the pick, while `getPlaces`
 * works out where they go from the clock, the reference lap and the position trail. The two meet
 * only through marker ids, so an id must be spelled the same in both. Each call of `getPlaces`
 * eases from the places that the call before it left in `drawn`.
 */
import { type KeyboardEvent, memo, useMemo, useRef } from 'react'
import { getCurrentTime, getCurrentTs } from '../../../shared/liveTiming/clock.ts'
import { at, lerp } from '../../../shared/telemetry/series.ts'
import { getPitWindowColor } from '../../components/circle-of-doom/palette.ts'
import {
  CarDot,
  PitWindowBand,
  RING_RADIUS,
  RingText,
  ringPoint,
} from '../../components/circle-of-doom/ring.tsx'
import {
  type Marker,
  type MarkerPlace,
  MovingMarkers,
} from '../../components/circuit/MovingMarkers.tsx'
import type { MapPoint } from '../../components/circuit/mapLayout.ts'
import { driverCode } from '../../components/drivers/driverNames.ts'
import { useContrastText } from '../../components/timing/customColors.ts'
import { teamColorOfDriver } from '../../components/timing/teamColor.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { useDeepEqualMemo } from '../../main_window/kit/useDeepEqualMemo.ts'
import type { F1LiveTiming } from '../hooks/useF1LiveTiming.ts'
import { usePositionTrail } from '../hooks/usePositionTrail.ts'
import { PIT_LANE_RADIUS, RING_VIEW_BOX, type RingScale } from './RingFace.tsx'
import { getPhase, getSegmentShare, type RingCar } from './ringCars.ts'
import { easePhase, getEasing, spreadAngles } from './ringMotion.ts'

interface RingFieldProps extends RingScale {
  readonly timing: F1LiveTiming
  readonly cars: readonly RingCar[]
  readonly pickedDriver: string | undefined
  readonly onPick: (driverNumber: string) => void
  /** Absent while no pit window is shown. */
  readonly pitWindowSeconds: number | undefined
}

const PIT_WINDOW_ID = 'pit-window'
/**
 * Tags point outwards, so it is their height that takes up room along the ring. At radius 132.5 a
 * gap of 3.3 degrees is an arc of about 7.6 units, which leaves some space between tags 6.4 high.
 * Change height, radius and gap together.
 */
const TAG = { width: 21, height: 6.4, radius: 132.5, gapAngle: 3.3 }
/**
 * Takes pointer events for the drawing itself, even where an element around it has them set to
 * `none`.
 */
const CLICKABLE = { pointerEvents: 'auto', cursor: 'pointer' } as const

/** The cars as dots on the ring, each with a tag that points outwards, and the pit window. */
export function RingField(props: RingFieldProps) {
  const { timing, cars, reference, circuit, lapAngle, pickedDriver } = props
  const { circleOfDoomShowPitLane } = useConfig().config
  const markers = useMarkers(props)
  const trail = usePositionTrail(timing)
  // A ref rather than state, because `getPlaces` writes it on each call and that must not cause a
  // render.
  const drawn = useRef({ atMs: 0, cars: new Map<string, { phase: number; radius: number }>() })
  const hasPitLane = circleOfDoomShowPitLane && Boolean(circuit?.features.pitLane)

  /** A position only moves a car within the mini-sector that the timing has it in. */
  function refine({ segment }: RingCar, share: number, point: MapPoint | undefined): number {
    // Boundaries and phases can share an index only if both divide the lap into equally many
    // mini-sectors. Otherwise `segment` would pick the wrong stretch of track, so the share by
    // time stands.
    if (!point || circuit?.boundaries.length !== reference.phases.length) return share
    const [from, to] = [at(circuit.boundaries, segment), at(circuit.boundaries, segment + 1)]
    const distance = circuit.path.project(point, lerp(from, to, share))
    // A point projected beyond the mini-sector is held at its end: from 1000 to 1200, a distance
    // of 1250 gives 1, not 1.25. An empty or reversed stretch would spoil the division, so it
    // keeps the share by time.
    return to > from ? Math.max(0, Math.min(1, (distance - from) / (to - from))) : share
  }

  function getPlaces(): Map<string, MarkerPlace> {
    const { clock, state } = timing
    const ts = clock ? getCurrentTs(clock) : -Infinity
    const trackTime = clock && state.Position && getCurrentTime(clock)
    // Outside the stretch of time that the trail covers, cars move by their mini-sector times
    // alone.
    const pointOf = trackTime && trail.covers(trackTime) ? trail.placesAt(trackTime) : undefined
    const nowMs = performance.now()
    // Scaled by playback speed, so that at double speed the dots don't lag twice as far behind. A
    // gap of 250 ms covers about 63% of the remaining way at normal speed and 86% at double. A
    // missing or zero speed counts as 1.
    const easing = getEasing((nowMs - drawn.current.atMs) * (clock?.speed || 1))

    const eased = cars.map((car) => {
      const share = refine(car, getSegmentShare(car, reference, ts), pointOf?.(car.driverNumber))
      // A share that isn't a number would otherwise stay in `drawn` and spoil later frames too, so
      // it counts as the start of the mini-sector.
      const phase = getPhase(reference, car.segment, share || 0)
      const radius = car.isInPit && hasPitLane ? PIT_LANE_RADIUS : RING_RADIUS
      // A car that wasn't drawn last time starts at its true place instead of sliding in from
      // elsewhere.
      const last = drawn.current.cars.get(car.driverNumber) ?? { phase, radius }
      const next = {
        phase: easePhase(last.phase, phase, easing),
        radius: lerp(last.radius, radius, easing),
      }
      return [car.driverNumber, next] as const
    })
    // Replaces the whole map, so a car that has left the field is forgotten and doesn't ease from
    // an old place if it returns.
    drawn.current = { atMs: nowMs, cars: new Map(eased) }

    // Listed from the back, so that the tags of cars on one spot, as on the grid, are in running order.
    eased.reverse()
    // The angles come back in the order they went in, so `index` below still belongs to the same
    // car. They are spread in the lap's own direction and mirrored afterwards if the ring runs the
    // other way.
    const tagAngles = spreadAngles(
      eased.map(([, { phase }]) => 360 * phase),
      TAG.gapAngle,
    )
    const places = new Map<string, MarkerPlace>()
    for (const [index, [driverNumber, { phase, radius }]] of eased.entries()) {
      const angle = lapAngle > 0 ? at(tagAngles, index) : 360 - at(tagAngles, index)
      // The dot keeps the car's own angle; only the tag is moved aside for its neighbours.
      places.set(`dot-${driverNumber}`, ringPoint(lapAngle * phase, radius))
      places.set(`tag-${driverNumber}`, {
        ...ringPoint(angle, TAG.radius),
        rotation: (angle % 180) - 90,
      })
      // The band is drawn around angle 0, so turning it by the picked car's angle centres it on
      // that car.
      if (driverNumber === pickedDriver)
        places.set(PIT_WINDOW_ID, { x: 0, y: 0, rotation: lapAngle * phase })
    }
    return places
  }

  return <MovingMarkers viewBox={RING_VIEW_BOX} markers={markers} getPlaces={getPlaces} />
}

function useMarkers(props: RingFieldProps): Marker[] {
  const { palette, pickedDriver, onPick, pitWindowSeconds, reference } = props
  const { DriverList } = props.timing.state
  const { colorCustomizations } = useConfig().config
  // Leaves out the mini-sector and its times, which change all the way round the lap but appear in
  // no drawing, so that they can't invalidate the memo below.
  const field = useDeepEqualMemo(
    props.cars.map(({ driverNumber, position, isInPit }) => ({ driverNumber, position, isInPit })),
  )

  return useMemo(() => {
    const markers: Marker[] = []
    if (pitWindowSeconds) {
      // Converts seconds to degrees on each side of the car: 20 s of an 80 s lap reach 90 degrees.
      // At 180 the two sides meet, and anything more would overlap.
      const reach = Math.min(180, (360 * 1000 * pitWindowSeconds) / reference.lapMs)
      const drawing = (
        <PitWindowBand
          color={getPitWindowColor(colorCustomizations)}
          fromAngle={-reach}
          toAngle={reach}
        />
      )
      markers.push({ id: PIT_WINDOW_ID, width: 240, height: 240, drawing })
    }
    // The leader lies on top, and the picked car above even that.
    const rank = ({ driverNumber, position }: (typeof field)[number]) =>
      driverNumber === pickedDriver ? 0 : position
    // Sorted by falling rank, so the lowest comes last: with the car in fifth picked, positions 1,
    // 2 and 5 are listed as 2, 1, 5. `toSorted` copies, which keeps the memoized `field`
    // unchanged.
    for (const { driverNumber, position, isInPit } of field.toSorted((a, b) => rank(b) - rank(a))) {
      const driver = DriverList?.[driverNumber]
      const color = teamColorOfDriver(driver, colorCustomizations)
      const isPicked = driverNumber === pickedDriver
      const look = { driverNumber, position, palette, color, isPicked, onPick }
      const tag = <CarTag {...look} code={driverCode(driver, driverNumber)} isInPit={isInPit} />
      markers.push(
        { id: `dot-${driverNumber}`, width: 22, height: 22, drawing: <NumberedDot {...look} /> },
        { id: `tag-${driverNumber}`, width: TAG.width + 2, height: TAG.height + 2, drawing: tag },
      )
    }
    return markers
  }, [
    field,
    DriverList,
    palette,
    pickedDriver,
    onPick,
    pitWindowSeconds,
    reference.lapMs,
    colorCustomizations,
  ])
}

interface CarLook extends Pick<RingFieldProps, 'palette' | 'onPick'> {
  readonly driverNumber: string
  readonly position: number
  readonly color: string
  readonly isPicked: boolean
}

/**
 * Hidden from assistive technology and left out of the tab order, because the car's tag is the
 * same button with a label.
 */
const NumberedDot = memo(function NumberedDot(look: CarLook) {
  const fill = useContrastText()(look.color)
  return (
    <g {...asButton(look)} aria-hidden>
      <CarDot {...look} />
      <RingText y={-0.3} fontSize={5} fontWeight={700} fill={fill}>
        {look.position}
      </RingText>
    </g>
  )
})

const CarTag = memo(function CarTag(
  look: CarLook & { readonly code: string; readonly isInPit: boolean },
) {
  const { palette, color, code, position, isPicked, isInPit } = look
  const fill = useContrastText()(color)
  const { width, height } = TAG
  return (
    <g {...asButton(look)} tabIndex={0} aria-label={code} opacity={isInPit ? 0.5 : 1}>
      <rect
        x={-width / 2}
        y={-height / 2}
        width={width}
        height={height}
        rx={1.6}
        fill={color}
        stroke={isPicked ? palette.pickHalo : 'none'}
      />
      <RingText x={-6.6} y={-0.3} fontSize={4} fontWeight={500} fill={fill}>
        {position}
      </RingText>
      <RingText x={3} y={-0.3} fontSize={4.8} fontWeight={800} fill={fill}>
        {code}
      </RingText>
    </g>
  )
})

/** The role also keeps a click from dragging the transparent window. */
function asButton({ driverNumber, isPicked, onPick }: CarLook) {
  return {
    role: 'button',
    'aria-pressed': isPicked,
    style: CLICKABLE,
    onClick: () => onPick(driverNumber),
    // An SVG group has no keyboard behaviour of its own, so Enter and Space are handled here.
    // Preventing the default keeps Space from scrolling.
    onKeyDown(event: KeyboardEvent): void {
      if (event.key !== 'Enter' && event.key !== ' ') return
      event.preventDefault()
      onPick(driverNumber)
    },
  }
}
