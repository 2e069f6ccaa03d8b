import { useParams } from 'react-router'
import { F1_SERIES } from '../../shared/liveTiming/engineProtocol.ts'
import { staticHostFromFeedSource } from '../../shared/liveTiming/sources.ts'
import { TimingPage } from '../main_window/frame/TimingPage.tsx'
import { useConfig } from '../main_window/kit/useConfig.tsx'
import { FeedFailure } from './feed/FeedFailure.tsx'
import { ReplayLoading } from './feed/FeedProgress.tsx'
import { LiveTimingUnavailable } from './feed/LiveTimingUnavailable.tsx'
import { useFeedStart } from './feed/useFeedStart.ts'
import { useTimingSync } from './feed/useTimingSync.ts'
import { useLtEngine } from './hooks/useLtEngine.ts'
import { ReplayControls } from './window/ReplayControls.tsx'
import { TIMING_WINDOW_TOPICS, TimingWindow } from './window/TimingWindow.tsx'

/** The timing of a recorded session; the rest of the route is its folder in the archive. */
export function ReplayLiveTiming() {
  const sessionPath = useParams()['*']?.replace(/\/$/, '') ?? ''
  return (
    <TimingPage>
      {isSessionPath(sessionPath) ? (
        <RecordedSession key={sessionPath} sessionPath={sessionPath} />
      ) : (
        <LiveTimingUnavailable description="This link doesn't lead to a recorded session." />
      )}
    </TimingPage>
  )
}

function RecordedSession({ sessionPath }: { sessionPath: string }) {
  const domain = staticHostFromFeedSource(useConfig().config.f1DefaultLiveTimingSource)
  const { view, startReplay, seek, play, pause, setRate } = useLtEngine(
    F1_SERIES,
    TIMING_WINDOW_TOPICS,
  )
  const { status, restart } = useFeedStart(view.status, domain ?? '', (feedConfig, tokens) =>
    startReplay(sessionPath, feedConfig, domain, tokens?.subscriptionToken),
  )
  useTimingSync('replay', view)

  const { clock, bounds, progress } = view
  const isReplay = status?.mode === 'replay'
  // The bounds come only with a load, so an earlier replay that the host still holds isn't shown.
  if (isReplay && status.connected && clock && bounds && !progress) {
    const actions = { seek, play, pause, setRate }
    const controls = <ReplayControls clock={clock} bounds={bounds} {...actions} />
    return <TimingWindow view={view} controls={controls} />
  }

  if (isReplay && status.error) {
    const failure = <FeedFailure status={status} onRetry={restart} />
    return <TimingWindow view={view} placeholder={failure} hasFailed />
  }
  return <TimingWindow view={view} placeholder={<ReplayLoading progress={progress} />} />
}

/** Anyone can make a link, and the downloads carry the user's token: they must stay in the archive. */
function isSessionPath(path: string): boolean {
  return path
    .split('/')
    .every((folder) => /^[^?#%\\\p{Cc}]+$/u.test(folder) && !/^\.\.?$/.test(folder))
}
