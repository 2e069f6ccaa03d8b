/*
 * Puts together the track map window. `TimingPanel` is given the topics and, if the setting
 * allows, a lookahead, and hands the timing to its children. `CircuitMap` draws the circuit named
 * by `SessionInfo` and passes its layout on to `MapCars`, which places the cars on it. The frame
 * and `MapSettings` share one transparency state, so both follow the same choice.
 */
import { getCircuitId } from '../../../shared/maker/circuitData.ts'
import { TransparentWindowFrame } from '../../components/circuit/TransparentWindowFrame.tsx'
import { useTrackMapTransparency } from '../../components/circuit/useTrackMapTransparency.ts'
import { CircuitMap } from '../../components/track-map/CircuitMap.tsx'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { useDocumentTitle } from '../../main_window/kit/useDocumentTitle.ts'
import { useSetupWindowState } from '../../main_window/kit/useSetupWindowState.ts'
import { TimingPanel } from '../feed/TimingPanel.tsx'
import { MapCars } from './MapCars.tsx'
import { MapSettings } from './MapSettings.tsx'

const WINDOW_TYPE = 'f1.live-timing.track-map'
/**
 * `MapCars` reads `DriverList`, `TimingData` and `Position`; the other three go to `CircuitMap`. A
 * child that starts to read another topic needs it listed here too.
 */
const TOPICS = [
  'SessionInfo',
  'DriverList',
  'TimingData',
  'Position',
  'TrackStatus',
  'RaceControlMessages',
] as const
/** With the positions known in advance, the cars needn't trail the timing and the video. */
const LOOKAHEAD = { windowMs: 3000, topics: ['Position'] } as const

export function LiveTimingMap() {
  useDocumentTitle('Track Map — Ravelton')
  useSetupWindowState(WINDOW_TYPE)
  const transparency = useTrackMapTransparency(WINDOW_TYPE)
  const { liveTimingLookaheadEnabled } = useConfig().config
  return (
    <TransparentWindowFrame {...transparency}>
      <TimingPanel
        topics={TOPICS}
        readsEngine
        lookahead={liveTimingLookaheadEnabled ? LOOKAHEAD : undefined}
        isEmpty={(state) => !state.SessionInfo}
      >
        {(timing) => (
          <CircuitMap
            circuitId={getCircuitId(timing.state.SessionInfo)}
            raceControlMessages={timing.state.RaceControlMessages}
            trackStatus={timing.state.TrackStatus}
          >
            {(layout, hasPitLane) => (
              <MapCars timing={timing} layout={layout} hasPitLane={hasPitLane} />
            )}
          </CircuitMap>
        )}
      </TimingPanel>
      <MapSettings {...transparency} />
    </TransparentWindowFrame>
  )
}
