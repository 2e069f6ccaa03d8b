/*
 * Turns a circuit's id into an SVG map. The loaded data becomes a `TrackPath`, the path and the
 * config give a layout, and `Drawing` paints the outline and the chosen layers from them. Whatever
 * the caller lays over the map gets the same layout, so that both share one set of coordinates.
 */
import Alert from '@mui/material/Alert'
import { memo, type ReactNode, useMemo } from 'react'
import { listEntries } from '../../../shared/liveTiming/feedList.ts'
import type { RaceControlMessages, TrackStatus } from '../../../shared/liveTiming/state.ts'
import type { CircuitId } from '../../../shared/maker/circuitData.ts'
import { LoadingIndicator } from '../../main_window/kit/LoadingIndicator.tsx'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { getMapLayout, type MapLayout } from '../circuit/mapLayout.ts'
import { TrackOutline } from '../circuit/TrackOutline.tsx'
import { TrackPath } from '../circuit/TrackPath.ts'
import { useCircuitDataById } from '../circuit/useCircuitData.ts'
import { getLayerStates } from './layerStates.ts'
import { useMapColors } from './mapColors.ts'
import { type LayerProps, MAP_LAYERS } from './mapLayers.tsx'

interface Conditions {
  readonly raceControlMessages?: RaceControlMessages
  readonly trackStatus?: TrackStatus
  /** Draws every layer, whatever the settings say. */
  readonly hasAllLayers?: boolean
}

interface CircuitMapProps extends Conditions {
  readonly circuitId: CircuitId | undefined
  /** What lies over the map, once there is one. */
  readonly children?: (layout: MapLayout, hasPitLane: boolean) => ReactNode
}

/**
 * One shared object, because a new `{}` on each render would look like a changed prop and defeat
 * the memo of `Drawing`.
 */
const NO_FEATURES = {}

/** Loads a circuit and draws it with its layers, as large as its parent allows. */
export function CircuitMap({ circuitId, children, ...conditions }: CircuitMapProps) {
  const { config } = useConfig()
  const { data: circuit, error } = useCircuitDataById(circuitId, config.f1rvAPIEndpoint)
  // Path and layout are memoised for their identity too: both are props of `Drawing`, which
  // redraws when either is a new object.
  const path = useMemo(() => TrackPath.of(circuit), [circuit])
  const layout = useMemo(() => path && getMapLayout(path.points, config), [path, config])

  // An id with neither data nor an error is still loading. Without an id there is nothing to wait
  // for, so that case goes on to the alert.
  if (circuitId && !circuit && !error) return <LoadingIndicator />
  if (!path || !layout) {
    return (
      <Alert severity="error" icon={false} sx={{ mx: 'auto', mt: '40vh', width: 'fit-content' }}>
        Cannot find data for the current circuit
      </Alert>
    )
  }
  const features = circuit?.features
  // `children` is called on every render, while `Drawing` is skipped as long as its props are the
  // same, so an overlay can change often without a redraw of the circuit.
  return (
    <>
      <Drawing path={path} layout={layout} features={features ?? NO_FEATURES} {...conditions} />
      {children?.(layout, config.telemetryTrackMapShowPitLaneLayer && Boolean(features?.pitLane))}
    </>
  )
}

/**
 * The memo compares props shallowly; a change of the config still gets through, since `useConfig`
 * is read inside.
 */
const Drawing = memo(function Drawing({
  raceControlMessages,
  trackStatus,
  hasAllLayers,
  ...circuit
}: Conditions & Pick<LayerProps, 'path' | 'layout' | 'features'>) {
  const { config } = useConfig()
  const colors = useMapColors()
  const states = getLayerStates(listEntries(raceControlMessages?.Messages), trackStatus)
  // The order of `MAP_LAYERS` is the painting order: SVG draws later elements over earlier ones,
  // and the outline comes before them all.
  const layers = MAP_LAYERS.filter(([configKey]) => hasAllLayers || config[configKey])
  return (
    <svg
      role="img"
      aria-label="Track map"
      viewBox={circuit.layout.viewBox}
      width="100%"
      height="100%"
      style={{ userSelect: 'none' }}
    >
      <TrackOutline
        rotatedCircuitPoints={circuit.path.points}
        colors={colors}
        {...circuit.layout}
      />
      {layers.map(([configKey, label, Layer]) => (
        <g key={configKey} data-layer={label}>
          <Layer {...circuit} colors={colors} states={states} />
        </g>
      ))}
    </svg>
  )
})
