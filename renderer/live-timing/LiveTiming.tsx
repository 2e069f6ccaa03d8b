import { F1_SERIES } from '../../shared/liveTiming/engineProtocol.ts'
import { DelayField } from '../components/timing-window/DelayField.tsx'
import { useConfig } from '../main_window/kit/useConfig.tsx'
import { FeedFailure } from './feed/FeedFailure.tsx'
import { LiveBuffering, ResumingNotice } from './feed/FeedProgress.tsx'
import { useDefaultDelay } from './feed/useDefaultDelay.ts'
import { getFeedConfig, useFeedStart } from './feed/useFeedStart.ts'
import { useTimingSync } from './feed/useTimingSync.ts'
import { useLtEngine } from './hooks/useLtEngine.ts'
import { getTimingPhase } from './hooks/useTimingPhase.ts'
import { TimingPage } from './window/TimingPage.tsx'
import { TIMING_WINDOW_TOPICS, TimingWindow } from './window/TimingWindow.tsx'

/** The timing of the running session, delayed to match the video. */
export function LiveTiming() {
  return (
    <TimingPage>
      <LiveSession />
    </TimingPage>
  )
}

function LiveSession() {
  const { config } = useConfig()
  const { view, startLive, setUserDelay } = useLtEngine(F1_SERIES, TIMING_WINDOW_TOPICS)
  const delayMs = useDefaultDelay(view, setUserDelay)
  const feedKey = JSON.stringify(getFeedConfig(config))
  const { status, restart } = useFeedStart(view.status, feedKey, startLive)
  useTimingSync('live', view)
  // Until its own feed has started, the host may still be playing a replay.
  const phase = status?.mode === 'live' ? getTimingPhase(status, !!view.clock) : 'waiting'

  function getPlaceholder() {
    if (phase === 'failed' && status) return <FeedFailure status={status} onRetry={restart} />
    if (phase === 'waiting') return <LiveBuffering status={status} delayMs={delayMs} />
    return undefined
  }

  return (
    <>
      <TimingWindow
        view={view}
        placeholder={getPlaceholder()}
        controls={<DelayField delayMs={delayMs} onChange={setUserDelay} />}
      />
      {phase === 'resuming' && <ResumingNotice status={status} delayMs={delayMs} />}
    </>
  )
}
