/*
 * Draws the circuit as an SVG with the cars on top. useTrackMap fetches the outline from the main
 * process, a memo turns it into points, sectors and a layout, and Cars sets a marker for each car
 * on track straight from its coordinates. Positions arrive separately and don't touch the memo, so
 * the layout is computed again only when the outline or the config changes.
 */
import Alert from '@mui/material/Alert'
import { useEffect, useMemo, useState } from 'react'
import {
  type FIAWECCarPosition,
  FIAWECCarStatus,
  type FIAWECParticipant,
  type FIAWECTrackOutline,
} from '../../../shared/fiawec/state.ts'
import { AnimatedCarMarker, CarMarker } from '../../components/circuit/CarMarker.tsx'
import { FinishLine } from '../../components/circuit/FinishLine.tsx'
import { getMapLayout, getStartHeading, type MapPoint } from '../../components/circuit/mapLayout.ts'
import {
  TRACK_SECTOR_COLORS,
  TrackOutline,
  TrackStroke,
} from '../../components/circuit/TrackOutline.tsx'
import { codeGroup } from '../../main_window/kit/codeGroup.tsx'
import { LoadingIndicator } from '../../main_window/kit/LoadingIndicator.tsx'
import { useConfig } from '../../main_window/kit/useConfig.tsx'

interface FieldProps {
  readonly positions: readonly FIAWECCarPosition[]
  readonly participants: readonly FIAWECParticipant[]
}

const RETRY_MS = 3000
const POSITION_INTERVAL_MS = 1000
/**
 * The rank used in sorting for a car whose position isn't known. It puts the car behind those
 * ranked below 100, and so on top of them in the drawing.
 */
const UNRANKED = 100

const DebugTree = codeGroup(() => import('../../main_window/kit/DebugTree.tsx'))('DebugTree')

export function FIAWECTrackMap({ raceId, ...field }: FieldProps & { raceId?: string }) {
  const { config } = useConfig()
  const trackMap = useTrackMap(raceId)
  const circuit = useMemo(() => {
    const points = trackFeaturePoints(trackMap, 'track')
    const sectors = TRACK_SECTOR_COLORS.map((color, index) => ({
      color,
      points: trackFeaturePoints(trackMap, `sector-${index + 1}`),
    }))
    // If the outline has no usable track line there is no first point, and circuit becomes
    // undefined, which leads to the error below.
    return points[0] && { points, sectors, start: points[0], layout: getMapLayout(points, config) }
  }, [trackMap, config])

  // No outline yet means waiting, as useTrackMap keeps asking. An outline without a track line is
  // an error instead.
  if (!trackMap) return <LoadingIndicator />
  if (!circuit) {
    return (
      <>
        <Alert severity="error" icon={false}>
          Cannot find data for the current circuit
        </Alert>
        <DebugTree data={{ rotatedTrackData: undefined, pointCount: 0, raceId }} />
      </>
    )
  }

  const { points, sectors, start, layout } = circuit
  // SVG paints in document order, so the sectors cover the outline, the finish line covers the
  // sectors, and the cars come last to stay visible.
  return (
    <svg role="img" aria-label="Track map" viewBox={layout.viewBox}>
      <TrackOutline rotatedCircuitPoints={points} {...layout} />
      {sectors.map((sector) => (
        <TrackStroke key={sector.color} size={layout.sectorSize} {...sector} />
      ))}
      <FinishLine size={layout.finishLineSize} start={start} rotation={getStartHeading(points)} />
      <Cars size={layout.carSize} {...field} />
    </svg>
  )
}

/** The cars that are on track. One further back is drawn over one ahead of it. */
function Cars({ positions, participants, size }: FieldProps & { size: number }) {
  const isAnimated = useConfig().config.telemetryTrackMapAnimateCars
  // A position refers to its car by number; status and rank are found through this map. If two
  // participants share a number, the later one wins.
  const byNumber = new Map(participants.map((car) => [car.number, car]))
  const carOf = (position: FIAWECCarPosition) => byNumber.get(position.participantNumber)
  // A position without a matching participant stays on the map, since its undefined status isn't
  // STOPPED. The filters return new arrays, so sorting doesn't reorder the positions prop.
  const onTrack = positions
    .filter((one) => !one.isInPit && !one.isRetired)
    .filter((one) => carOf(one)?.status !== FIAWECCarStatus.STOPPED)
    .sort((a, b) => (carOf(a)?.position ?? UNRANKED) - (carOf(b)?.position ?? UNRANKED))

  // Keyed by participant id, so a marker keeps its element when the order changes and its
  // animation isn't cut off by a remount.
  return (
    <g>
      {onTrack.map(({ participantNumber, longitude: x, latitude: y, participant }) => {
        const label = String(participantNumber ?? '')
        const marker = { label, x, y, size, color: participant.category.color }
        return isAnimated ? (
          <AnimatedCarMarker key={participant.id} durationMs={POSITION_INTERVAL_MS} {...marker} />
        ) : (
          <CarMarker key={participant.id} {...marker} />
        )
      })}
    </g>
  )
}

/** Asks until the main process has a track. The last race's track stays until the next one's is here. */
function useTrackMap(raceId: string | undefined): FIAWECTrackOutline | undefined {
  const [trackMap, setTrackMap] = useState<FIAWECTrackOutline>()
  // The request doesn't carry the race id. A new id merely ends the old round of asking and starts
  // another.
  useEffect(() => {
    let isWanted = true
    let retry: ReturnType<typeof setTimeout> | undefined
    async function load(): Promise<void> {
      // After a failure the answer is undefined, so it leads to a retry just as an empty answer
      // does.
      const answer = await window.f1rv.fiawecLiveTiming.getTrackMap().catch((error) => {
        console.warn(`[fiawec-lt] could not get the track of race ${raceId}:`, error)
      })
      // The cleanup may have run during the await. Without this check a late answer could still
      // set the map, or start a timer that nothing clears.
      if (!isWanted) return
      if (answer) setTrackMap(answer)
      else retry = setTimeout(load, RETRY_MS)
    }
    void load()
    // The flag stops a request under way and clearTimeout a retry that is waiting, so both are
    // needed.
    return () => {
      isWanted = false
      clearTimeout(retry)
    }
  }, [raceId])
  return trackMap
}

/**
 * A missing outline, a missing feature and a geometry other than a LineString all give an empty
 * list. The coordinates [[10, 0], [50, 70]] become { x: 10, y: 0 } and { x: 50, y: 70 }.
 */
function trackFeaturePoints(trackMap: FIAWECTrackOutline | undefined, id: string): MapPoint[] {
  const geometry = trackMap?.features.find((feature) => feature.id === id)?.geometry
  return geometry?.type === 'LineString' ? geometry.coordinates.map(([x, y]) => ({ x, y })) : []
}
