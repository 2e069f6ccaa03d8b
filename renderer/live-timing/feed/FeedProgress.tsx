/*
 * Draws what a timing window shows while its feed isn't ready: full-window screens for a live
 * connection and a replay load, and a floating notice over timing that stays visible. The exported
 * components turn a feed status or a load progress into a title, a description and a fraction from
 * 0 to 1, which one shared frame shows with a progress bar. Two helpers word the remaining wait
 * and the connection attempt, so that the screen and the notice agree. Nothing here holds state: a
 * render follows from the props.
 */
import Alert from '@mui/material/Alert'
import CircularProgress from '@mui/material/CircularProgress'
import LinearProgress from '@mui/material/LinearProgress'
import type { ReactNode } from 'react'
import type { FeedStatus, LoadProgress } from '../../../shared/liveTiming/engineProtocol.ts'
import { AppMark } from '../../main_window/kit/AppMark.tsx'
import { EmptyState } from '../../main_window/kit/EmptyState.tsx'

/** The part of a replay's progress bar that the download takes. */
const DOWNLOAD_SHARE = 0.7

/** A notice that takes the timing's place stands in the middle of the window. */
export const FILLS_WINDOW = { sx: { minHeight: 'calc(100vh - 90px)', gap: 3, p: 2 } }

interface LiveProgressProps {
  readonly status?: FeedStatus
  readonly delayMs?: number
}

export function LiveBuffering({ status, delayMs }: LiveProgressProps) {
  // A missing status, a replay's status and a live one without a connection all end here. No
  // fraction is passed, so the bar moves without showing an amount.
  if (status?.mode !== 'live' || !status.connected) {
    return <FeedProgress title="Connecting to live timing" description={describeAttempt(status)} />
  }

  const fraction = status.bufferingFraction ?? 0
  if (status.bufferingPhase === 'fuse') {
    return (
      <FeedProgress
        title="Fetching the last moments"
        description="Live timing starts as soon as it has what happened during your delay."
        fraction={fraction}
      />
    )
  }
  return (
    <FeedProgress
      title="Catching up with the video"
      description={`Live timing is ahead of the picture, so it waits for your delay to pass. It starts by itself ${describeWait(status, delayMs)}.`}
      fraction={fraction}
    />
  )
}

export function ReplayLoading({ progress }: { progress?: LoadProgress }) {
  const { phase = 'download', fraction = 0 } = progress ?? {}
  // Each phase counts from 0 to 1 by itself and both share one bar: half of the download gives 0.5
  // × 0.7 = 0.35, half of the preparation 0.7 + 0.5 × 0.3 = 0.85.
  const isDownloading = phase === 'download'
  return (
    <FeedProgress
      title="Loading the replay"
      description={isDownloading ? 'Downloading the session…' : 'Preparing the session…'}
      fraction={
        isDownloading ? fraction * DOWNLOAD_SHARE : DOWNLOAD_SHARE + fraction * (1 - DOWNLOAD_SHARE)
      }
    />
  )
}

/** Floats above what was last shown, while the feed reconnects and catches up. */
export function ResumingNotice({ status, delayMs }: LiveProgressProps) {
  return (
    <Alert
      variant="filled"
      severity="warning"
      icon={<CircularProgress size={20} color="inherit" />}
      sx={{ position: 'fixed', top: 62, right: 8, zIndex: 1100, py: 0, fontSize: 15 }}
    >
      {status?.connected
        ? `Catching up with the video. Timing resumes ${describeWait(status, delayMs)}.`
        : `Connection lost. Reconnecting… ${describeAttempt(status) ?? ''}`}
    </Alert>
  )
}

function FeedProgress(props: { title: string; description?: ReactNode; fraction?: number }) {
  // An undefined `fraction` means that the amount is unknown, while 0 is a known amount and gives
  // an empty bar.
  const { title, description, fraction } = props
  return (
    <EmptyState
      icon={<AppMark width={56} height={56} />}
      title={title}
      description={description}
      containerProps={FILLS_WINDOW}
      action={
        <LinearProgress
          aria-label={title}
          color="secondary"
          variant={fraction === undefined ? 'indeterminate' : 'determinate'}
          value={fraction === undefined ? undefined : 100 * fraction}
          sx={{ width: 'min(420px, 100%)', height: 8, borderRadius: 1 }}
        />
      }
    />
  )
}

function describeWait(status: FeedStatus, delayMs: number | undefined): string {
  if (!delayMs || status.bufferingPhase !== 'catching-up') return 'in a moment'
  // With a delay of 20,000 ms and a fraction of 0.25, 0.75 × 20,000 / 1000 gives "in 15 s".
  // Rounding up keeps a wait of 0.2 s from reading as 0.
  return `in ${Math.ceil(((1 - (status.bufferingFraction ?? 0)) * delayMs) / 1000)} s`
}

function describeAttempt(status: FeedStatus | undefined): string | undefined {
  const { connectAttempt = 1, connectMaxAttempts } = status ?? {}
  return connectAttempt > 1 ? `Attempt ${connectAttempt} of ${connectMaxAttempts}` : undefined
}
