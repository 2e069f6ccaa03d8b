/*
 * Ties one stream's page together: the page hook resolves the route to content and a source, the
 * source mounts the video player, and the video player hands its engine back through a ref. The
 * engine then feeds the sync, the shortcuts, the on-board audio, the watch party and the context
 * menu, which all have to cope with null until it exists. Events from the video player flow back
 * into the stored player data.
 */
import { useState } from 'react'
import { useParams } from 'react-router'
import { PlayerType } from '../../../shared/config/enumerations.ts'
import { AdditionalStreamType } from '../../../shared/f1tv/enumerations.ts'
import { codeGroup } from '../../main_window/kit/codeGroup.tsx'
import { LoadingIndicator } from '../../main_window/kit/LoadingIndicator.tsx'
import { PlayerFrame } from '../page/PlayerFrame.tsx'
import type { PlayerRouteParams } from '../page/playerContentRequest.ts'
import { trackPlayerFeature, trackStall } from '../page/playerEvents.ts'
import type { SourceBuilder } from '../page/usePlayerContent.ts'
import { usePlayerErrors } from '../page/usePlayerErrors.tsx'
import { usePlayerPage } from '../page/usePlayerPage.ts'
import { type SdkPlayerSource, sdkGetSourceConfig } from '../sources/sdkSource.ts'
import { useWatchPartySync } from '../watchParty/useWatchPartySync.ts'
import { LowLatencyMode } from './engine/LowLatency.ts'
import { toQualityPreference } from './engine/qualities.ts'
import type { SdkPlayer } from './engine/SdkPlayer.ts'
import { SdkVideoPlayer } from './engine/SdkVideoPlayer.tsx'
import { moveByFrames } from './frames.ts'
import { useOnBoardAudio } from './OnBoardAudio.ts'
import { SdkPlayerContextMenuBridge } from './SdkPlayerContextMenuBridge.tsx'
import { useClassicShortcuts } from './useClassicShortcuts.ts'
import { useClassicSync } from './useClassicSync.ts'

const LowLatencyRow = codeGroup(() => import('./LowLatencyRow.tsx'))('LowLatencyRow')
const PlayerDebugPanel = codeGroup(() => import('./PlayerDebugPanel.tsx'))('PlayerDebugPanel')

const DEVELOPMENT_PROXY = 'http://localhost:4000/proxy/'

const loadingIndicator = <LoadingIndicator sx={{ WebkitAppRegion: 'drag' }} />

/** The page of a player window: one stream of the streaming service on the Classic engine. */
export function Player() {
  const { contentId, channelId } = useParams()
  // A switch of stream may change nothing but the route, and is a fresh start all the same.
  return (
    <ClassicPage key={`${contentId}/${channelId}`} contentId={contentId} channelId={channelId} />
  )
}

function ClassicPage(params: PlayerRouteParams) {
  const [usesProxy, setUsesProxy] = useState(false)
  // Toggling the proxy changes only this argument.
  const page = usePlayerPage(params, buildSource, usesProxy ? DEVELOPMENT_PROXY : undefined)
  const { content, playerData, changePlayerData } = page
  const { contentId, channelId, contentDetails, stream, source } = content

  // State and not a ref object, because the hooks below must run again when an engine arrives or
  // is replaced. React sets it to null when the video player unmounts.
  const [engine, setEngine] = useState<SdkPlayer | null>(null)
  // Holds until the engine reports its first mode.
  const [lowLatencyMode, setLowLatencyMode] = useState(LowLatencyMode.SUSPENDED)
  const [showsDebugPanel, setShowsDebugPanel] = useState(false)
  const isOnBoard = stream?.type === AdditionalStreamType.Obc
  // Null for other streams keeps the hook from building a graph, so their sound comes straight
  // from the video element.
  const onBoardAudio = useOnBoardAudio(isOnBoard ? engine : null, playerData.mediaSinkId)
  // The resume point is passed as a function, so the engine is asked at the time of need and not
  // on each render. What comes back as resumeAt goes to the next video player, which a new attempt
  // number mounts through its key.
  const errors = usePlayerErrors(content, PlayerType.COMMERCIAL, () => engine?.getResumePoint())
  const sync = useClassicSync(engine, page)

  // Both keys are read with optional chaining, as the content's details may not be there yet.
  useWatchPartySync({
    contentId,
    channelId,
    meetingKey: contentDetails?.metadata?.meetingKey,
    sessionKey: contentDetails?.metadata?.emfAttributes?.MeetingSessionKey,
    engine,
    onSync: sync.syncAllPlayers,
  })
  useClassicShortcuts({
    engine,
    page,
    sync,
    onBoardAudio,
    // The updater form reads the current value, so the toggle works even from a callback that was
    // created in an earlier render.
    onToggleDebugPanel: () => setShowsDebugPanel((isShown) => !isShown),
    onToggleProxy: () => setUsesProxy((isUsed) => !isUsed),
  })

  function onPaused(): void {
    changePlayerData({ isPaused: true })
    // Moving by zero frames keeps the frame but settles the position on the frame grid, so that a
    // paused picture has a well-defined time.
    if (engine) moveByFrames(engine, 0)
  }

  // Without an engine both times are undefined, and the stall is still logged and tracked.
  function onStall(type: 'started' | 'ended'): void {
    console.info(`[player] stall ${type}`)
    trackStall(
      content,
      type,
      engine?.getCurrentTime('relative'),
      engine?.getCurrentTime('absolute'),
    )
  }

  // The choice is stored for the next engine, and the running on-board graph is told directly,
  // because it reads the stored device only when it is built. For other streams there is no graph,
  // and the last call does nothing.
  function onMediaSinkIdChange(mediaSinkId: string, mediaSinkLabel: string | undefined): void {
    changePlayerData({ mediaSinkId, mediaSinkLabel })
    // Only the kind of choice is tracked, not the device's id or label.
    const action = mediaSinkId === 'default' ? 'default' : 'custom'
    trackPlayerFeature(content, 'player.audio_source_change', { action })
    onBoardAudio?.setSinkId(mediaSinkId)
  }

  return (
    <PlayerFrame
      page={page}
      engine={PlayerType.COMMERCIAL}
      loading={loadingIndicator}
      syncControls={{
        player: sync.player,
        defaultTargetLatency: page.defaultTargetLatency,
        sync: sync.syncAllPlayers,
        engineRows: <LowLatencyRow mode={lowLatencyMode} />,
      }}
    >
      {engine && showsDebugPanel && (
        <PlayerDebugPanel
          engine={engine}
          currentAdditionalStream={stream}
          getInputs={() => ({
            ...sync.getInputs(),
            contentDetails,
            panDirection: onBoardAudio?.direction,
          })}
        />
      )}
      <SdkPlayerContextMenuBridge
        engine={engine}
        onBoardAudioOutput={onBoardAudio?.output}
        contentId={contentId}
        channelId={channelId}
        additionalStreams={contentDetails?.metadata?.additionalStreams ?? []}
        onMediaSinkIdChange={onMediaSinkIdChange}
      />
      {source && (
        <SdkVideoPlayer
          // A video element can join only one audio graph, so each engine gets its own.
          key={`${errors.attempt}-${source.manifest?.url}`}
          ref={setEngine}
          source={source}
          resumeAt={errors.resumeAt}
          playerData={playerData}
          playFromStart={page.playFromStart}
          targetLatency={page.defaultTargetLatency}
          objectFit={page.playerWindow.state.videoSizing}
          onPlaying={() => changePlayerData({ isPaused: false })}
          onPaused={onPaused}
          onVolumeChange={(volume) => changePlayerData({ volume })}
          onMutedChange={(muted) => changePlayerData({ muted })}
          onAudioChange={({ lang }) => changePlayerData({ audioLanguage: lang })}
          onVideoQualityChange={(quality) => changePlayerData(toQualityPreference(quality))}
          onStallStarted={() => onStall('started')}
          onStallEnded={() => onStall('ended')}
          onLatencyModeChange={setLowLatencyMode}
          {...sync.handlers}
          {...errors.listeners}
        />
      )}
      {errors.dialogs}
    </PlayerFrame>
  )
}

/** A source without a manifest would leave the window black, so it counts as a failure. */
const buildSource: SourceBuilder<SdkPlayerSource> = async (config, response, ...options) => {
  const source = await sdkGetSourceConfig(config, response, ...options)
  if (source.manifest) return source
  // The function is async, so this reaches the caller as a rejected promise. The optional chaining
  // keeps a response without a result from failing while the message is being put together.
  throw new Error(`Unsupported stream type: ${response.resultObj?.streamType}`)
}
