import Card from '@mui/material/Card'
import Stack from '@mui/material/Stack'
import { styled } from '@mui/material/styles'
import type { PropsWithChildren } from 'react'
import { PageLayout } from '../main_window/frame/PageLayout.tsx'
import { FailureAlert, PageLoading } from '../main_window/kit/pageStates.tsx'

interface CataloguePageProps extends PropsWithChildren {
  title?: string
  /** The state of the request for the page's own content. */
  read: { readonly data: unknown; readonly error?: Error }
}

/** The frame stays through loading and failure, so that the user can always go elsewhere. */
export function CataloguePage({ title, read: { data, error }, children }: CataloguePageProps) {
  // The cache repeats a first request that fails, so the page goes on waiting.
  if (!data)
    return (
      <PageLayout>
        <PageLoading />
      </PageLayout>
    )
  if (error)
    return (
      <PageLayout>
        <FailureAlert error={error} />
      </PageLayout>
    )
  return <PageLayout title={title}>{children}</PageLayout>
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
