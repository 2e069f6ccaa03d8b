/*
 * Builds the page of one stream by passing shared objects from hook to hook. `usePlayerPage`
 * supplies content and window state; the view hands back an engine instance, and the hooks for
 * latency, sync, commands and shortcuts act on that instance. The frame, the view and the overlays
 * then receive the same objects, so buttons, keys and the main process all steer one player.
 */
import { useEffect, useRef, useState } from 'react'
import { useParams } from 'react-router'
import { PlayerType } from '../../shared/config/enumerations.ts'
import { codeGroup } from '../main_window/kit/codeGroup.tsx'
import { useConfig } from '../main_window/kit/useConfig.tsx'
import { usePlayerAudio } from './audio/usePlayerAudio.tsx'
import { PlayerDebugOverlay } from './debug/PlayerDebugOverlay.tsx'
import type { OpenPlayerInstance } from './engine/playerInstance.ts'
import { usePlaybackHealth } from './health/usePlaybackHealth.ts'
import { useLatencyTracker } from './latency/useLatencyTracker.ts'
import { OpenPlayerView } from './page/OpenPlayerView.tsx'
import { PlayerFrame } from './page/PlayerFrame.tsx'
import type { PlayerRouteParams } from './page/playerContentRequest.ts'
import { useOpenPlayer } from './page/useOpenPlayer.ts'
import { usePlayerCommands } from './page/usePlayerCommands.ts'
import type { PlayerContent } from './page/usePlayerContent.ts'
import { usePlayerPage } from './page/usePlayerPage.ts'
import { usePlayerShortcuts } from './shortcuts/usePlayerShortcuts.ts'
import { openPlayerGetSourceConfig } from './sources/openPlayerSource.ts'
import { useOpenPlayerSync } from './sync/useOpenPlayerSync.ts'
import { useSessionStart } from './sync/useSessionStart.ts'

const SkipToSessionStartButton = codeGroup(() => import('./sync/SkipToSessionStartButton.tsx'))(
  'SkipToSessionStartButton',
)

/** The page of a player window: one stream of the streaming service on the open-source engine. */
export function PlayerV2() {
  const { contentId, channelId } = useParams()
  // A switch of stream may change nothing but the route, and is a fresh start all the same.
  return (
    <StreamPage key={`${contentId}/${channelId}`} contentId={contentId} channelId={channelId} />
  )
}

/**
 * Holds everything that belongs to one stream. Its key changes with the route, so all state and
 * refs below start afresh with another stream.
 */
function StreamPage(params: PlayerRouteParams) {
  const { config } = useConfig()
  const page = usePlayerPage(params, openPlayerGetSourceConfig)
  const { content, playerWindow } = page

  // The engine is kept twice. The ref lets callbacks reach the current one at any time, while the
  // state renders the page again, so that hooks which take the instance itself notice a new one.
  const playerInstanceRef = useRef<OpenPlayerInstance>(null)
  const [instance, setInstance] = useState<OpenPlayerInstance | null>(null)
  // A stream that plays from its start begins with latency tracking off.
  const latencyTracker = useLatencyTracker({
    playerInstanceRef,
    precision: config.targetLatencyPrecision,
    defaultTargetLatency: page.defaultTargetLatency,
    defaultEnabled: !page.playFromStart,
  })
  const playbackHealth = usePlaybackHealth({
    playerInstanceRef,
    latencyTracker,
    label: playerLogLabel(content),
    actualLatency: config.liveSyncWithActualLatency,
    enabled: config.playbackHealthLogging,
  })
  const audio = usePlayerAudio(page)
  const player = useOpenPlayer(instance, latencyTracker, audio.volumeBoost)
  const syncManager = useOpenPlayerSync(player, content.streamData, latencyTracker)
  const sessionStart = useSessionStart(
    instance,
    content.streamData,
    content.contentDetails?.metadata?.contentSubtype,
  )
  // Starts a sync and returns true, whatever `sync` itself gives back.
  usePlayerCommands(player, playerWindow, () => {
    syncManager.sync()
    return true
  })
  usePlayerShortcuts({
    playerInstanceRef,
    latencyTracker,
    syncManager,
    sessionStart,
    windowState: playerWindow.state,
    updateState: playerWindow.updateState,
    channelPanner: audio.channelPanner,
    volumeBoost: audio.volumeBoost,
    onToggleRadioGatePanel: audio.toggleRadioGateDialog,
  })

  const [isPollOpen, setIsPollOpen] = useState(false)
  // Frames that are dropped for the sake of the dialog are no reason to lower the quality.
  useEffect(() => {
    // If the setting is already off, the effect leaves it alone and registers no cleanup, so
    // closing the poll won't switch it on.
    if (!isPollOpen || !instance?.player.getConfiguration().abr.droppedFrames) return
    instance.player.configure('abr.droppedFrames', false)
    return () => {
      // The cleanup also runs when the engine is replaced while the poll is open. The old engine
      // is then left untouched, and the effect runs again for the new one.
      if (playerInstanceRef.current === instance)
        instance.player.configure('abr.droppedFrames', true)
    }
  }, [isPollOpen, instance])

  return (
    <PlayerFrame
      page={page}
      onDriverOfTheDayOpenChange={setIsPollOpen}
      engine={PlayerType.OPEN}
      syncControls={{
        player,
        defaultTargetLatency: page.defaultTargetLatency,
        sync: syncManager.sync,
      }}
    >
      {content.source && (
        <OpenPlayerView
          page={page}
          source={content.source}
          playerInstanceRef={playerInstanceRef}
          onInstanceChange={setInstance}
          latencyTracker={latencyTracker}
          audio={audio}
        />
      )}
      <PlayerDebugOverlay
        playerInstanceRef={playerInstanceRef}
        latencyTracker={latencyTracker}
        playbackHealth={playbackHealth}
        channelPanner={audio.channelPanner}
        streamData={content.streamData}
        source={content.source}
      />
      {page.hasWoken && <SkipToSessionStartButton idle={page.idle} sessionStart={sessionStart} />}
    </PlayerFrame>
  )
}

/**
 * Prefers the identity of the stream and falls back to what else is known. Channel 1001 titled VAR
 * gives "1001 VAR", a bare channel 9 gives "9 player", and with nothing known it is "? player".
 */
function playerLogLabel({ streamData, stream, channelId, contentId }: PlayerContent): string {
  const id = streamData?.channelId ?? channelId ?? contentId ?? '?'
  return `${id} ${streamData?.title ?? stream?.title ?? 'player'}`
}
