import WarningTwoTone from '@mui/icons-material/WarningTwoTone'
import { PageLayout } from '../main_window/frame/PageLayout.tsx'
import { EmptyState } from '../main_window/kit/EmptyState.tsx'
import { useDocumentTitle } from '../main_window/kit/useDocumentTitle.ts'
import { RaceControlMessageList } from './RaceControlMessageList.tsx'
import { useFIAWECTiming } from './useFIAWECTiming.ts'

export function FIAWECLiveTimingRaceControlPage() {
  useDocumentTitle('Race Control — Ravelton')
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
  const { raceControl, session } = useFIAWECTiming(['raceControl', 'session']).state
  if (!raceControl?.length) {
    return (
      <EmptyState
        icon={<WarningTwoTone color="warning" fontSize="large" />}
        title="No race control messages yet"
        description="Make sure you have the main live timing open. If you do, wait until messages come in."
      />
    )
  }
  return (
    <RaceControlMessageList
      raceControlMessages={raceControl}
      timeZone={session?.race.timezone ?? undefined}
    />
  )
}
