import WarningTwoTone from '@mui/icons-material/WarningTwoTone'
import { F1_SERIES } from '../../shared/liveTiming/engineProtocol.ts'
import { listLength } from '../../shared/liveTiming/feedList.ts'
import { PageLayout } from '../main_window/frame/PageLayout.tsx'
import { EmptyState } from '../main_window/kit/EmptyState.tsx'
import { useDocumentTitle } from '../main_window/kit/useDocumentTitle.ts'
import { useSetupWindowState } from '../main_window/kit/useSetupWindowState.ts'
import { LiveBuffering, ReconnectingNotice, ReplayLoading } from './feed/FeedProgress.tsx'
import { LiveTimingUnavailable } from './feed/LiveTimingUnavailable.tsx'
import { useLivePhase } from './feed/useLivePhase.ts'
import { useF1LiveTiming } from './hooks/useF1LiveTiming.ts'
import { useLtEngine } from './hooks/useLtEngine.ts'
import { RaceControlMessageList } from './race-control/RaceControlMessageList.tsx'
import { getTrackTimeZone } from './trackTime.ts'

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
  const { state } = useF1LiveTiming(TOPICS)
  const { status, progress } = useLtEngine(F1_SERIES, []).view
  const phase = useLivePhase(status)
  const messages = state.RaceControlMessages?.Messages

  // Until the feed has caught up, its messages are ahead of the picture.
  if (status?.mode === 'live' && phase === 'waiting') return <LiveBuffering status={status} />
  // A feed that fails or still loads leaves the messages of the session before.
  if (status?.error) return <LiveTimingUnavailable />
  if (status?.mode === 'replay' && !status.connected) return <ReplayLoading progress={progress} />
  if (listLength(messages) === 0) {
    return (
      <EmptyState
        icon={<WarningTwoTone color="warning" fontSize="large" />}
        title="No race control messages yet"
        description="Make sure you have the main live timing open. If you do, wait until messages come in."
      />
    )
  }
  return (
    <>
      <RaceControlMessageList
        raceControlMessages={messages}
        timeZone={getTrackTimeZone(state.SessionInfo)}
      />
      {phase === 'reconnecting' && <ReconnectingNotice status={status} />}
    </>
  )
}
