import Card from '@mui/material/Card'
import Stack from '@mui/material/Stack'
import { styled } from '@mui/material/styles'
import type { PropsWithChildren } from 'react'
import { F1TVSubscriptionNotice } from '../components/content/F1TVSubscriptionNotice.tsx'
import { UpdateBanner } from '../components/updates/UpdateBanner.tsx'
import { PageLayout } from '../main_window/frame/PageLayout.tsx'
import { FailureAlert, PageLoading, RefreshedContent } from '../main_window/kit/pageStates.tsx'

interface CataloguePageProps extends PropsWithChildren {
  title?: string
  /** The state of the request for the page's own content. */
  read: { readonly data: unknown; readonly error?: Error }
}

/**
 * The frame stays through loading and failure, so that the user can always go elsewhere. After a
 * failure the cache goes on trying, and the next answer brings the page back.
 */
export function CataloguePage({ title, read: { data, error }, children }: CataloguePageProps) {
  const hasData = Boolean(data)
  return (
    <PageLayout title={hasData && !error ? title : undefined}>
      <RefreshedContent error={hasData ? error : undefined}>
        {hasData && <UpdateBanner />}
        {/* Without a subscription the first request may never succeed, so the notice doesn't wait for it. */}
        <F1TVSubscriptionNotice />
        {!hasData && (error ? <FailureAlert error={error} /> : <PageLoading />)}
        {hasData && children}
      </RefreshedContent>
    </PageLayout>
  )
}

/** The column in which a page's panels stand. */
export const PanelColumn = styled(Stack)(({ theme }) => ({
  gap: theme.spacing(1.5),
  margin: theme.spacing(2),
  '&:empty': { display: 'none' },
}))

export const Panel = styled(Card)(({ theme: { palette } }) => ({
  borderRadius: 12,
  border: `1px solid ${palette.divider}`,
  boxShadow: 'none',
}))
