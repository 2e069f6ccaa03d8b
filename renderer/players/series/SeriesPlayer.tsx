/*
 * Shows one platform item, chosen by the route's id, in the plain player frame. `usePlatformItem`
 * supplies the item, its stream, a failure text and a reload function; the first two arrive
 * separately, so the video, the header and the error dialog each appear on their own condition.
 * The instance ref connects the video with the frame, the latency tracker and the shortcuts.
 */
import Button from '@mui/material/Button'
import { type ComponentType, useRef } from 'react'
import { useParams } from 'react-router'
import { EmptyState } from '../../main_window/kit/EmptyState.tsx'
import { ErrorBoundary } from '../../main_window/kit/ErrorBoundary.tsx'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { useDocumentTitle } from '../../main_window/kit/useDocumentTitle.ts'
import { StreamErrorDialog } from '../dialogs/StreamErrorDialog.tsx'
import type { OpenPlayerInstance } from '../engine/playerInstance.ts'
import { useLatencyTracker } from '../latency/useLatencyTracker.ts'
import { PlainPlayerFrame, PlainVideo } from '../PlainPlayer.tsx'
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
  const { item, stream, failure, reload } = usePlatformItem(source, useParams().id)
  useDocumentTitle(item ? `${item.name} — Ravelton` : 'Ravelton')
  const playerInstanceRef = useRef<OpenPlayerInstance>(null)
  const latencyTracker = useLatencyTracker({
    playerInstanceRef,
    precision: config.targetLatencyPrecision,
    defaultTargetLatency: config.baseTargetLatency,
  })
  usePlayerShortcuts({ playerInstanceRef, latencyTracker })

  // Replaces the player only when there is nothing to play and the platform explicitly says
  // `false`; missing region data doesn't count as a restriction. The check stands after the hooks,
  // because React needs them to run in the same order on every render.
  if (!stream && !item?.playback_url && item?.geo_restricted?.allowed === false) {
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
  // A failure doesn't remove the video: `stream` may still hold the previous item, which then
  // stays under the dialog. The header's error boundary falls back to nothing, so a header that
  // throws vanishes without taking the player along.
  return (
    <PlainPlayerFrame
      playerInstanceRef={playerInstanceRef}
      latencyTracker={latencyTracker}
      offersReturnToLive={isLive}
    >
      {stream && (
        <PlainVideo
          // The platform may give a new address for each attempt at the same item.
          key={stream.handle}
          source={{ src: stream.src }}
          playerInstanceRef={playerInstanceRef}
          reload={reload}
        />
      )}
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
    </PlainPlayerFrame>
  )
}
