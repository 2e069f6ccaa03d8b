import Button from '@mui/material/Button'
import { type ComponentType, useRef, useState } from 'react'
import { useParams } from 'react-router'
import { EmptyState } from '../../main_window/kit/EmptyState.tsx'
import { ErrorBoundary } from '../../main_window/kit/ErrorBoundary.tsx'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { PlaybackErrorDialog } from '../dialogs/PlaybackErrorDialog.tsx'
import { StreamErrorDialog } from '../dialogs/StreamErrorDialog.tsx'
import { isEngineError } from '../engine/engineErrors.ts'
import { OpenVideoPlayer } from '../engine/OpenVideoPlayer.tsx'
import type { OpenPlayerInstance, PlayerInstanceRef } from '../engine/playerInstance.ts'
import { getResumePoint, type ResumePoint } from '../engine/resumePoint.ts'
import { shaka } from '../engine/shaka.ts'
import { useLatencyTracker } from '../latency/useLatencyTracker.ts'
import { OpenPlayerContextMenuBridge } from '../menu/OpenPlayerContextMenuBridge.tsx'
import { PlayerContainer } from '../PlayerContainer.tsx'
import { ReturnToLivePill } from '../ReturnToLivePill.tsx'
import { usePlayerShortcuts } from '../shortcuts/usePlayerShortcuts.ts'
import { type ItemSource, usePlatformItem } from './usePlatformItem.ts'

interface SeriesPlayerProps extends ItemSource {
  readonly isLive?: boolean
  /** Lies over the video. */
  readonly Header?: ComponentType<{ streamName: string }>
}

/** Plays a video or a livestream of the platform that IndyCar and FIA WEC+ share. */
export function SeriesPlayer({ isLive, Header, ...source }: SeriesPlayerProps) {
  const { config } = useConfig()
  const { item, src, failure, reload } = usePlatformItem(source, useParams().id)
  const [isIdle, setIsIdle] = useState(true)
  const playerInstanceRef = useRef<OpenPlayerInstance>(null)
  const latencyTracker = useLatencyTracker({
    playerInstanceRef,
    precision: config.targetLatencyPrecision,
    defaultTargetLatency: config.baseTargetLatency,
  })
  usePlayerShortcuts({ playerInstanceRef, latencyTracker })

  if (!src && !item?.playback_url && item?.geo_restricted?.allowed === false) {
    return (
      <EmptyState
        title="This content is georestricted"
        description={`This content is georestricted and cannot be played in your region (${item.geo_restricted.currentCountry})`}
        containerProps={{ sx: { minHeight: '100vh', gap: 2, p: 2 } }}
        action={
          <Button variant="contained" onClick={() => window.close()}>
            Close window
          </Button>
        }
      />
    )
  }
  return (
    <PlayerContainer onIdleStateChange={setIsIdle}>
      <OpenPlayerContextMenuBridge playerInstanceRef={playerInstanceRef} />
      {isLive && <ReturnToLivePill idle={isIdle} latencyTracker={latencyTracker} />}
      {src && <Video key={src} src={src} playerInstanceRef={playerInstanceRef} reload={reload} />}
      {Header && item && (
        <ErrorBoundary fallback={null}>
          <Header streamName={item.name} />
        </ErrorBoundary>
      )}
      {failure && (
        <StreamErrorDialog
          playbackData={{ errorDescription: 'Error', message: failure }}
          onRetry={reload}
        />
      )}
    </PlayerContainer>
  )
}

function Video(props: {
  src: string
  playerInstanceRef: PlayerInstanceRef
  reload: () => Promise<unknown>
}) {
  const { src, playerInstanceRef } = props
  const [error, setError] = useState<unknown>()
  const [restart, setRestart] = useState<{ attempt: number; resumeAt?: ResumePoint }>({
    attempt: 0,
  })

  function report(failure: unknown): void {
    const isRecoverable =
      isEngineError(failure) && failure.severity === shaka.util.Error.Severity.RECOVERABLE
    if (!isRecoverable) setError(failure)
  }

  /** The stream's address may have expired, so the item is fetched again first. */
  async function tryAgain(): Promise<void> {
    const instance = playerInstanceRef.current
    const resumeAt = (instance && getResumePoint(instance)) ?? restart.resumeAt
    await props.reload()
    setRestart({ attempt: restart.attempt + 1, resumeAt })
  }

  return (
    <>
      <OpenVideoPlayer
        key={restart.attempt}
        ref={playerInstanceRef}
        source={{ src }}
        resumeAt={restart.resumeAt}
        onError={report}
      />
      <PlaybackErrorDialog error={error} onRetry={tryAgain} onClose={() => setError(undefined)} />
    </>
  )
}
