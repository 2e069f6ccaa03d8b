import WarningTwoTone from '@mui/icons-material/WarningTwoTone'
import { listLength } from '../../shared/liveTiming/feedList.ts'
import { getTrackTimeZone } from '../components/timing/trackTime.ts'
import { PageLayout } from '../main_window/frame/PageLayout.tsx'
import { EmptyState } from '../main_window/kit/EmptyState.tsx'
import { useDocumentTitle } from '../main_window/kit/useDocumentTitle.ts'
import { useSetupWindowState } from '../main_window/kit/useSetupWindowState.ts'
import { TimingPanel } from './feed/TimingPanel.tsx'
import { RaceControlMessageList } from './race-control/RaceControlMessageList.tsx'

const TOPICS = ['RaceControlMessages', 'SessionInfo'] as const

/** The messages of whatever session the timing window plays. It starts no feed itself. */
export function LiveTimingRaceControl() {
  useDocumentTitle('Race Control — Ravelton')
  useSetupWindowState('f1.live-timing.race-control')
  return (
    <PageLayout
      title="Race control messages"
      hideSidebar
      hideNavbar
      hideTitle
      hideTokenExpiredDialog
    >
      {/* A short list shouldn't bring the page's footer into this low window. */}
      <div style={{ minHeight: '100vh' }}>
        <RaceControlPanel />
      </div>
    </PageLayout>
  )
}

function RaceControlPanel() {
  return (
    <TimingPanel
      topics={TOPICS}
      isEmpty={(state) => listLength(state.RaceControlMessages?.Messages) === 0}
      empty={
        <EmptyState
          icon={<WarningTwoTone color="warning" fontSize="large" />}
          title="No race control messages yet"
          description="Make sure you have the main live timing open. If you do, wait until messages come in."
        />
      }
    >
      {({ state }) => (
        <RaceControlMessageList
          raceControlMessages={state.RaceControlMessages?.Messages}
          timeZone={getTrackTimeZone(state.SessionInfo)}
        />
      )}
    </TimingPanel>
  )
}
