/*
 * Shows the timing lines that suit a session: live, announced or replay. `TimingItems` chooses
 * among them from the session document and from whether the content is live, and each kind ends in
 * `TimingLine`, which gives it the common look. They share one set of selection props, so lines
 * shown together are ticked together. While timing is only announced, a timer tells the parent
 * when to ask for the document again.
 */
import Timer from '@mui/icons-material/TimerOutlined'
import { alpha, useTheme } from '@mui/material/styles'
import Typography from '@mui/material/Typography'
import { type PropsWithChildren, type ReactNode, useEffect } from 'react'
import { getReplayTimingRoute, LIVE_TIMING_ROUTE } from '../../../shared/liveTiming/timingRoutes.ts'
import type { SyncData } from '../../../shared/maker/sessionDocument.ts'
import { RelativeTimeLabel } from '../../components/content/RelativeTimeLabel.tsx'
import { ErrorBoundary } from '../../main_window/kit/ErrorBoundary.tsx'
import { Label } from '../../main_window/kit/Label.tsx'
import { useKeyToggle } from '../../main_window/kit/useKeyToggle.ts'
import { readTime } from '../items.ts'
import { LineText, Tile } from '../lines.tsx'
import { type Selectable, SelectableLine } from './SelectableLine.tsx'
import { getLiveTimingState } from './timingRoutes.ts'

interface TimingItemsProps extends Selectable {
  session: SyncData | undefined
  isLive: boolean
  /** Called every second once announced live timing is due. */
  onTimerEnd: () => void
}

interface UpcomingProps extends Selectable {
  startTs: number | undefined
  onTimerEnd: () => void
}

interface TimingLineProps extends Selectable, PropsWithChildren {
  name: string
  badge?: ReactNode
  route: string
  /** Red marks live, blue a replay. */
  color: 'error' | 'info'
}

const PREVIEW_COUNTDOWN_MS = 60_000

/** The session's timing rows. Shift+D shows every kind, to see how they look. */
export function TimingItems({ session, isLive, onTimerEnd, ...selectable }: TimingItemsProps) {
  const isPreview = useKeyToggle('shift+d')
  // Content that isn't live gives `false` here, which matches neither state below, whatever the
  // session document says.
  const liveState = isLive && getLiveTimingState(session)
  // Without `session_start` there is no replay line, except in the preview.
  const replayRoute = (session?.session_start || isPreview) && getReplayTimingRoute(session)
  // A function, because the preview and the real line need different start times.
  const upcoming = (startTs: number | undefined) => (
    <UpcomingLiveTimingItem startTs={startTs} onTimerEnd={onTimerEnd} {...selectable} />
  )

  // The error boundary encloses just the live and announced lines, so if one of them fails to
  // render, the replay line still appears.
  return (
    <>
      {isPreview && session && upcoming(Date.now() + PREVIEW_COUNTDOWN_MS)}
      {isPreview && <LiveTimingItem {...selectable} />}
      <ErrorBoundary>
        {liveState === 'running' && <LiveTimingItem {...selectable} />}
        {liveState === 'announced' && upcoming(readTime(session?.live_timing_availability_start))}
      </ErrorBoundary>
      {replayRoute && <ReplayLiveTimingItem route={replayRoute} {...selectable} />}
    </>
  )
}

function LiveTimingItem(props: Selectable) {
  const badge = (
    <Label size="small" sx={{ ml: 1, color: 'text.primary', verticalAlign: 2 }}>
      Live
    </Label>
  )
  return (
    <TimingLine name="Live Timing" badge={badge} route={LIVE_TIMING_ROUTE} color="error" {...props}>
      View real-time car telemetry and timing data, including on-board camera telemetry
    </TimingLine>
  )
}

/**
 * The route is the one for running live timing, so a window opened early is already in the right
 * place.
 */
function UpcomingLiveTimingItem({ startTs, onTimerEnd, ...props }: UpcomingProps) {
  // The timer starts afresh whenever `startTs` or `onTimerEnd` changes, so it calls the current
  // callback and not an outdated one.
  useEffect(() => {
    const timer = setInterval(() => {
      // The call repeats each second after the start, since a single answer may still describe the
      // timing as announced. It ends when this line is replaced or gets a later start.
      if (startTs && Date.now() > startTs) onTimerEnd()
    }, 1000)
    // Without this, a removed line would go on calling the parent, and each restart would add
    // another timer.
    return () => clearInterval(timer)
  }, [startTs, onTimerEnd])

  // Has to come after `useEffect`, because React needs the same hooks on each render. Without a
  // start time there is no line, and the timer's check does nothing.
  if (!startTs) return null
  // `startTs` is in milliseconds and the label is given seconds, so 90,000 is passed on as 90.
  return (
    <TimingLine name="Live Timing" route={LIVE_TIMING_ROUTE} color="error" {...props}>
      Live timing isn't online yet, but will be online <RelativeTimeLabel value={startTs / 1000} />.
      You can already open it and it'll automatically refresh
    </TimingLine>
  )
}

function ReplayLiveTimingItem(props: Selectable & { route: string }) {
  return (
    <TimingLine name="Replay Live Timing" color="info" {...props}>
      This session has synced replay live timing available
    </TimingLine>
  )
}

/**
 * `name` stays a plain string because it also labels the checkbox. The badge is separate and
 * appears only in the visible title. The remaining props, among them the route and the selection,
 * go on to `SelectableLine`.
 */
function TimingLine({ name, badge, color, children, ...props }: TimingLineProps) {
  const { palette } = useTheme()
  // The tint is the theme's own colour at 40% opacity, so the page's background shows through.
  return (
    <SelectableLine name={name} tint={alpha(palette[color].main, 0.4)} {...props}>
      <Tile sx={{ color: 'text.primary' }}>
        <Timer fontSize="small" />
      </Tile>
      <LineText
        title={
          <>
            {name}
            {badge}
          </>
        }
      >
        <Typography variant="inherit" color="textPrimary">
          {children}
        </Typography>
      </LineText>
    </SelectableLine>
  )
}
