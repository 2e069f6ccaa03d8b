/*
 * Shows the track map in a transparent window of its own, fed with the live car positions and the
 * session's participants and race id.
 */
import { TransparentWindowFrame } from '../../components/circuit/TransparentWindowFrame.tsx'
import { useTrackMapTransparency } from '../../components/circuit/useTrackMapTransparency.ts'
import { useDocumentTitle } from '../../main_window/kit/useDocumentTitle.ts'
import { useSetupWindowState } from '../../main_window/kit/useSetupWindowState.ts'
import { useFIAWECTiming } from '../useFIAWECTiming.ts'
import { FIAWECTrackMap } from './FIAWECTrackMap.tsx'

/**
 * Given to both the window state hook and the transparency hook, which must agree on the window
 * they mean.
 */
const WINDOW_TYPE = 'fiawec.live-timing.track-map'

/** It has no page frame, whose footer would show through behind the map. */
export function FIAWECLiveTimingTrackMapPage() {
  useDocumentTitle('Track Map — Ravelton')
  useSetupWindowState(WINDOW_TYPE)
  const transparency = useTrackMapTransparency(WINDOW_TYPE)
  return (
    <TransparentWindowFrame {...transparency}>
      <TrackMapPanel />
    </TransparentWindowFrame>
  )
}

/**
 * Subscribes here and not in the page, so new positions render the map again but not the frame
 * around it.
 */
function TrackMapPanel() {
  // Until data arrives, the map gets empty lists and no race id.
  const { positions = [], session } = useFIAWECTiming(['positions', 'session']).state
  return (
    <FIAWECTrackMap
      positions={positions}
      participants={session?.participants ?? []}
      raceId={session?.race.id}
    />
  )
}
