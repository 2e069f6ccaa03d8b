import Alert from '@mui/material/Alert'
import { LoadingIndicator } from './LoadingIndicator.tsx'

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
