import { useRef, useState } from 'react'
import { useParams } from 'react-router'
import { getStreamLatencyOffset } from '../../shared/players/streamData.ts'
import { useConfig } from '../main_window/kit/useConfig.tsx'
import type { OpenPlayerInstance } from './engine/playerInstance.ts'
import { useLatencyTracker } from './latency/useLatencyTracker.ts'
import { PlayerContainer } from './PlayerContainer.tsx'
import { NoSourceDialog } from './page/NoSourceDialog.tsx'
import { PlayerView } from './page/PlayerView.tsx'
import type { PlayerRouteParams } from './page/playerContentRequest.ts'
import { trackPlaybackStart, trackRefusedPlayRequest } from './page/playerEvents.ts'
import { useOpenPlayer } from './page/useOpenPlayer.ts'
import { usePlayerCommands } from './page/usePlayerCommands.ts'
import { usePlayerContent } from './page/usePlayerContent.ts'
import { readOpenerPlayerData, usePlayerData } from './page/usePlayerData.ts'
import { usePlayerWindowState } from './page/usePlayerWindowState.ts'
import { usePlayerShortcuts } from './shortcuts/usePlayerShortcuts.ts'
import { useOpenPlayerSync } from './sync/useOpenPlayerSync.ts'
import { useRunOnce } from './useRunOnce.ts'

/** The page of a player window: one stream of the streaming service on the open-source engine. */
export function PlayerV2() {
  const { contentId, channelId } = useParams()
  // A switch of stream may change nothing but the route, and is a fresh start all the same.
  return (
    <StreamPage key={`${contentId}/${channelId}`} contentId={contentId} channelId={channelId} />
  )
}

function StreamPage(params: PlayerRouteParams) {
  const { config } = useConfig()
  const [openerData] = useState(readOpenerPlayerData)
  const playFromStart = openerData.playFromStart ?? config.playFromStart

  const content = usePlayerContent(params, playFromStart)
  const playerWindow = usePlayerWindowState(content)
  const [playerData, changePlayerData] = usePlayerData(openerData, playerWindow)
  const [idle, setIdle] = useState(true)

  const playerInstanceRef = useRef<OpenPlayerInstance>(null)
  const [instance, setInstance] = useState<OpenPlayerInstance | null>(null)
  const latencyTracker = useLatencyTracker({
    playerInstanceRef,
    precision: config.targetLatencyPrecision,
    defaultTargetLatency: config.baseTargetLatency + getStreamLatencyOffset(content.stream),
    defaultEnabled: !playFromStart,
  })
  const player = useOpenPlayer(instance, latencyTracker)
  const syncManager = useOpenPlayerSync(player, content.streamData, latencyTracker)
  usePlayerCommands(player, playerWindow, () => {
    syncManager.sync()
    return true
  })
  usePlayerShortcuts({
    playerInstanceRef,
    latencyTracker,
    syncManager,
    windowState: playerWindow.state,
    updateState: playerWindow.updateState,
  })

  const { playbackData, contentDetails, isRefused, source } = content
  useRunOnce(() => trackPlaybackStart(content, playFromStart), !playbackData || !contentDetails)
  useRunOnce(() => trackRefusedPlayRequest(content), !isRefused)

  return (
    <PlayerContainer onIdleStateChange={setIdle}>
      {source ? (
        <PlayerView
          content={content}
          source={source}
          playerWindow={playerWindow}
          playerData={playerData}
          onPlayerDataChange={changePlayerData}
          playerInstanceRef={playerInstanceRef}
          onInstanceChange={setInstance}
          latencyTracker={latencyTracker}
          idle={idle}
        />
      ) : (
        <NoSourceDialog content={content} />
      )}
    </PlayerContainer>
  )
}
