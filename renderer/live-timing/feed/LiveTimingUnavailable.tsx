/*
 * Shows a notice in place of the timing, as tall as the window, in general words that a caller can
 * replace one by one; the error boundary's fallback is the same notice with its own text.
 */
import type { ReactNode } from 'react'
import { EmptyState } from '../../main_window/kit/EmptyState.tsx'
import { FILLS_WINDOW } from './FeedProgress.tsx'

interface LiveTimingUnavailableProps {
  readonly title?: ReactNode
  readonly description?: ReactNode
  readonly action?: ReactNode
}

/** The fallback of an error boundary that tries again on new data. */
export function UnreadableTiming() {
  return (
    <LiveTimingUnavailable
      title="This timing data can't be shown"
      description="Ravelton tries again as soon as new data comes in."
    />
  )
}

export function LiveTimingUnavailable({
  title = 'Live timing is not available',
  description = 'It might be offline at the moment, or your connection may be unstable.',
  action,
}: LiveTimingUnavailableProps) {
  // The defaults stand in only for undefined, so a null title or description is passed on as it
  // is.
  return (
    <EmptyState
      title={title}
      description={description}
      action={action}
      containerProps={FILLS_WINDOW}
    />
  )
}
