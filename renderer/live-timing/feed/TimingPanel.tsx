import type { ReactNode } from 'react'
import type { LookaheadRequest } from '../../../shared/liveTiming/engineProtocol.ts'
import type { F1LiveTimingState, LiveTimingTopic } from '../../../shared/liveTiming/state.ts'
import { ErrorBoundary } from '../../main_window/kit/ErrorBoundary.tsx'
import { type F1LiveTiming, useF1LiveTiming } from '../hooks/useF1LiveTiming.ts'
import { useTimingPhase } from '../hooks/useTimingPhase.ts'
import { LiveBuffering, ReplayLoading, ResumingNotice } from './FeedProgress.tsx'
import { LiveTimingUnavailable, UnreadableTiming } from './LiveTimingUnavailable.tsx'

interface TimingPanelProps {
  readonly topics: readonly LiveTimingTopic[]
  readonly lookahead?: LookaheadRequest
  /** For a lookahead, and for topics that grow through a race, of which the port sends only changes. */
  readonly readsEngine?: boolean
  /** By default, the panel is empty while the state has none of its topics. */
  readonly isEmpty?: (state: F1LiveTimingState) => boolean
  /** Replaces the general notice that there is no timing. */
  readonly empty?: ReactNode
  readonly children: (timing: F1LiveTiming) => ReactNode
}

const NO_TIMING = (
  <LiveTimingUnavailable
    title="No timing data yet"
    description="Make sure you have the main live timing open. If you do, wait until data comes in."
  />
)

/**
 * The frame of every panel that follows the timing window. It reads `topics` and renders the content,
 * or says why there is none: loading, catching up, a failure, or no data.
 */
export function TimingPanel(props: TimingPanelProps) {
  const timing = useF1LiveTiming(props.topics, props.lookahead, props.readsEngine)
  const { phase, status, progress, delayMs } = useTimingPhase()

  if (phase === 'failed') return <LiveTimingUnavailable />
  if (phase === 'loading') return <ReplayLoading progress={progress} />
  if (phase === 'waiting') return <LiveBuffering status={status} delayMs={delayMs} />
  return (
    <>
      <ErrorBoundary fallback={<UnreadableTiming />} resetKeys={[timing.state]}>
        <Content {...props} timing={timing} />
      </ErrorBoundary>
      {phase === 'resuming' && <ResumingNotice status={status} delayMs={delayMs} />}
    </>
  )
}

/** A component of its own, so that the boundary also catches what the callbacks throw. */
function Content(props: TimingPanelProps & { readonly timing: F1LiveTiming }) {
  const { topics, timing, isEmpty, empty = NO_TIMING, children } = props
  const hasNothing = isEmpty?.(timing.state) ?? topics.every((topic) => !timing.state[topic])
  return hasNothing ? empty : children(timing)
}
