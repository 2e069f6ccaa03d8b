/*
 * Plays the timing of the running session and draws it in the timing window, held back by a delay
 * the user can change. LiveSession takes the view from useLtEngine and passes useFeedStart a
 * callback that calls startLive. The resulting status is turned into a phase, which picks between
 * the timing, a failure with a retry and a buffering placeholder. The feed source comes from the
 * settings unless one has been chosen in this window.
 */
import { useState } from 'react'
import { getF1TVEntitlement } from '../../shared/f1tv/entitlements.ts'
import { F1_SERIES } from '../../shared/liveTiming/engineProtocol.ts'
import { relaySubscriptionTierFor } from '../../shared/liveTiming/relay.ts'
import { DelayField } from '../components/timing-window/DelayField.tsx'
import { TimingPage } from '../main_window/frame/TimingPage.tsx'
import { useChangeEffect } from '../main_window/kit/useChangeEffect.ts'
import { useConfig } from '../main_window/kit/useConfig.tsx'
import { FeedFailure } from './feed/FeedFailure.tsx'
import { LiveBuffering, ResumingNotice } from './feed/FeedProgress.tsx'
import { SourceSelect } from './feed/SourceSelect.tsx'
import { useDefaultDelay } from './feed/useDefaultDelay.ts'
import { getFeedConfig, useFeedStart } from './feed/useFeedStart.ts'
import { useRelayFuseAnalytics } from './feed/useRelayFuseAnalytics.ts'
import { useTimingSync } from './feed/useTimingSync.ts'
import { useLtEngine } from './hooks/useLtEngine.ts'
import { getTimingPhase } from './hooks/useTimingPhase.ts'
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
  useRelayFuseAnalytics()

  // A source that is chosen here lasts until the window closes or the setting changes.
  const [chosenSource, setChosenSource] = useState<string>()
  useChangeEffect(config.f1DefaultLiveTimingSource, () => setChosenSource(undefined))
  const liveFeedSource = chosenSource ?? config.f1DefaultLiveTimingSource

  // The config is spread into a new object on every render, so the key is a string: equal contents
  // give an equal key, and a change of source or of a feed setting gives a different one.
  const feedKey = JSON.stringify({ ...getFeedConfig(config), liveFeedSource })
  const { status, restart } = useFeedStart(view.status, feedKey, (feedConfig, tokens) => {
    // The tier is worked out from the tokens handed to this start, so it belongs to the same login
    // as the subscription token passed beside it.
    const relaySubscriptionTier = relaySubscriptionTierFor(getF1TVEntitlement(tokens))
    startLive({ ...feedConfig, liveFeedSource, relaySubscriptionTier }, tokens?.subscriptionToken)
  })
  useTimingSync('live', view)
  // Until its own feed has started, the host may still be playing a replay.
  const phase = status?.mode === 'live' ? getTimingPhase(status, !!view.clock) : 'waiting'

  function getPlaceholder() {
    // A missing status gives 'waiting', so the check of status here only narrows its type.
    if (phase === 'failed' && status) return <FeedFailure status={status} onRetry={restart} />
    if (phase === 'waiting') return <LiveBuffering status={status} delayMs={delayMs} />
    return undefined
  }

  return (
    <>
      <TimingWindow
        view={view}
        placeholder={getPlaceholder()}
        hasFailed={phase === 'failed'}
        controls={
          <>
            <DelayField delayMs={delayMs} onChange={setUserDelay} />
            {config.environment === 'development' && (
              <SourceSelect source={liveFeedSource} onChange={setChosenSource} />
            )}
          </>
        }
      />
      {phase === 'resuming' && <ResumingNotice status={status} delayMs={delayMs} />}
    </>
  )
}
