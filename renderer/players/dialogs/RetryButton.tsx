/*
 * Runs a retry, shows it as loading while it lasts, and logs a failure instead of leaving the
 * rejection unhandled.
 */
import Button from '@mui/material/Button'
import { useBusy } from '../../main_window/kit/useBusy.ts'

export function RetryButton({ onRetry }: { onRetry: () => Promise<unknown> }) {
  const [isBusy, run] = useBusy()

  return (
    <Button
      loading={isBusy}
      onClick={() => run(onRetry, (error) => console.warn('[player] the retry failed:', error))}
    >
      Try again
    </Button>
  )
}
