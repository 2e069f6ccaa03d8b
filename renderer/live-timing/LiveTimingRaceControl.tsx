import WarningTwoTone from '@mui/icons-material/WarningTwoTone'
import { F1_SERIES } from '../../shared/liveTiming/engineProtocol.ts'
import { listLength } from '../../shared/liveTiming/feedList.ts'
import { PageLayout } from '../main_window/frame/PageLayout.tsx'
import { EmptyState } from '../main_window/kit/EmptyState.tsx'
import { useDocumentTitle } from '../main_window/kit/useDocumentTitle.ts'
import { useSetupWindowState } from '../main_window/kit/useSetupWindowState.ts'
import { LiveBuffering, ReconnectingNotice } from './feed/FeedProgress.tsx'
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
  const { status } = useLtEngine(F1_SERIES, []).view
  const phase = useLivePhase(status)
  const messages = state.RaceControlMessages?.Messages

  // Until the feed has caught up, its messages are ahead of the picture.
  if (status?.mode === 'live' && phase === 'waiting') return <LiveBuffering status={status} />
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
      {status?.mode === 'live' && phase !== 'playing' && <ReconnectingNotice status={status} />}
    </>
  )
}
