/*
 * Decides what the telemetry comparison window shows: the comparison, a waiting message, or a
 * notice that live timing is unavailable. The engine setting is checked first, and only with it on
 * is TimingPanel mounted to supply the topics and the clock. SessionLaps then loads the telemetry
 * for the current session, derives the circuit's corners from it, and hands both to the pane once
 * there are drivers with laps.
 */
import { PageLayout } from '../../main_window/frame/PageLayout.tsx'
import { EmptyState } from '../../main_window/kit/EmptyState.tsx'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { useDocumentTitle } from '../../main_window/kit/useDocumentTitle.ts'
import { FILLS_WINDOW } from '../feed/FeedProgress.tsx'
import { LiveTimingUnavailable } from '../feed/LiveTimingUnavailable.tsx'
import { TimingPanel } from '../feed/TimingPanel.tsx'
import type { F1LiveTiming } from '../hooks/useF1LiveTiming.ts'
import { PLACEHOLDER_ICON } from './ComparisonArea.tsx'
import { getSessionKey, useCircuitCorners } from './loading/useCircuitCorners.ts'
import { useLapTelemetry } from './loading/useLapTelemetry.ts'
import { TelemetryComparisonPane } from './TelemetryComparisonPane.tsx'
import type { ComparisonWindowState } from './useComparisonWindowState.ts'
import { useComparisonWindowState } from './useComparisonWindowState.ts'

/**
 * SessionLaps reads three of these itself and passes the whole state on to the pane, which builds
 * its lap lists from the session, lap time and pit stop topics.
 */
const TOPICS = [
  'DriverList',
  'SessionInfo',
  'SessionStatus',
  'SessionData',
  'LapTimeSeries',
  'PitStopTimeCollection',
  'TimingAppData',
] as const

/** Two laps of the session that the timing window plays, one over the other. */
export function LiveTimingTelemetryComparison() {
  useDocumentTitle('Telemetry Comparison — Ravelton')
  const { experimentalLiveTimingEngine: hasEngine } = useConfig().config
  // Held above TimingPanel, so the selection and settings outlast SessionLaps whenever the panel
  // or a placeholder takes its place.
  const windowState = useComparisonWindowState()
  return (
    <PageLayout
      title="Telemetry Comparison"
      hideSidebar
      hideNavbar
      hideTitle
      hideTokenExpiredDialog
    >
      {hasEngine ? (
        <TimingPanel topics={TOPICS} isEmpty={() => false}>
          {(timing) => <SessionLaps {...timing} windowState={windowState} />}
        </TimingPanel>
      ) : (
        <LiveTimingUnavailable
          title="Telemetry Comparison isn't available right now"
          description="The part of live timing this window reads its laps from is switched off. Ravelton turns it on from its online settings, so restart Ravelton to fetch them again. If it's still off after a restart, reach out on Discord."
        />
      )}
    </PageLayout>
  )
}

function SessionLaps(props: F1LiveTiming & { windowState: ComparisonWindowState }) {
  const { state, clock, windowState } = props
  const telemetry = useLapTelemetry(clock, getSessionKey(state.SessionInfo))
  const circuit = useCircuitCorners(telemetry, state.SessionInfo)
  const { laps, available } = telemetry

  // Tested before the session status, so laps that are already loaded stay on screen after the
  // session ends.
  if (state.DriverList && laps && laps.drivers.length > 0) {
    return (
      <TelemetryComparisonPane
        telemetry={telemetry}
        laps={laps}
        topics={state}
        driverList={state.DriverList}
        clock={clock}
        circuit={circuit}
        windowState={windowState}
      />
    )
  }
  // Only an explicit false counts as unavailable; an undefined value falls through to the waiting
  // message. A missing session status is treated like 'Ends', so without laps the notice appears
  // rather than an endless wait.
  if (available === false || (state.SessionStatus?.Status ?? 'Ends') === 'Ends') {
    return <LiveTimingUnavailable />
  }
  return (
    <EmptyState
      icon={PLACEHOLDER_ICON}
      title="Waiting for car data"
      description="Car data starts coming in once the session is live. Laps show up as drivers complete them."
      containerProps={FILLS_WINDOW}
    />
  )
}
