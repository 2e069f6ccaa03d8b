import Alert from '@mui/material/Alert'
import Card from '@mui/material/Card'
import Stack from '@mui/material/Stack'
import { styled } from '@mui/material/styles'
import type { PropsWithChildren } from 'react'
import { PageLayout } from '../main_window/frame/PageLayout.tsx'
import { LoadingIndicator } from '../main_window/kit/LoadingIndicator.tsx'

interface CataloguePageProps extends PropsWithChildren {
  title?: string
  /** The state of the request that the page stands or falls with. */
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

export function PageLoading() {
  return <LoadingIndicator sx={{ height: '60vh' }} />
}

export function FailureAlert({ error }: { error: Error }) {
  return (
    <Alert severity="error" icon={false} sx={{ m: 2, overflowWrap: 'anywhere' }}>
      Something went wrong: {error.message}
    </Alert>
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
