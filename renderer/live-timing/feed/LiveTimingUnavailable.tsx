import type { ReactNode } from 'react'
import { EmptyState } from '../../main_window/kit/EmptyState.tsx'
import { FILLS_WINDOW } from './FeedProgress.tsx'

interface LiveTimingUnavailableProps {
  readonly title?: ReactNode
  readonly description?: ReactNode
  readonly action?: ReactNode
}

export function LiveTimingUnavailable({
  title = 'Live timing is not available',
  description = 'It might be offline at the moment, or your connection may be unstable.',
  action,
}: LiveTimingUnavailableProps) {
  return (
    <EmptyState
      title={title}
      description={description}
      action={action}
      containerProps={FILLS_WINDOW}
    />
  )
}
