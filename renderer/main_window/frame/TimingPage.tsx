import type { PropsWithChildren } from 'react'
import { useDocumentTitle } from '../kit/useDocumentTitle.ts'
import { PageLayout } from './PageLayout.tsx'

/** The frame of every series' timing window. The feed belongs inside it, so that new data don't render the frame. */
export function TimingPage({ children }: PropsWithChildren) {
  useDocumentTitle('Live Timing — Ravelton')
  return (
    <PageLayout
      title="Live timing"
      hideSidebar
      hideNavbar
      hideTitle
      hideBackground
      hideTokenExpiredDialog
    >
      {children}
    </PageLayout>
  )
}
