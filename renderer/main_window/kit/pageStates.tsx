import Alert from '@mui/material/Alert'
import type { PropsWithChildren } from 'react'
import { LoadingIndicator } from './LoadingIndicator.tsx'

export function PageLoading() {
  return <LoadingIndicator sx={{ height: '60vh' }} />
}

/**
 * What a page has read, or why its latest refresh failed. The failure only hides the content: what the
 * user has chosen there is kept, and so is a dialog that is open over it.
 */
export function RefreshedContent({ error, children }: PropsWithChildren<{ error?: Error }>) {
  return (
    <>
      {error && <FailureAlert error={error} />}
      <div hidden={Boolean(error)}>{children}</div>
    </>
  )
}

export function FailureAlert({ error }: { error: Error }) {
  return (
    <Alert severity="error" icon={false} sx={{ m: 2, overflowWrap: 'anywhere' }}>
      Something went wrong: {error.message}
    </Alert>
  )
}
