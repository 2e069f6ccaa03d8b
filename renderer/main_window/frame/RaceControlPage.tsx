import WarningTwoTone from '@mui/icons-material/WarningTwoTone'
import type { PropsWithChildren } from 'react'
import { EmptyState } from '../kit/EmptyState.tsx'
import { useDocumentTitle } from '../kit/useDocumentTitle.ts'
import { PageLayout } from './PageLayout.tsx'

/** The frame of a window that shows only a series' race control messages. */
export function RaceControlPage({ children }: PropsWithChildren) {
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
      <div style={{ minHeight: '100vh' }}>{children}</div>
    </PageLayout>
  )
}

export function NoRaceControlMessages() {
  return (
    <EmptyState
      icon={<WarningTwoTone color="warning" fontSize="large" />}
      title="No race control messages yet"
      description="Make sure you have the main live timing open. If you do, wait until messages come in."
    />
  )
}
