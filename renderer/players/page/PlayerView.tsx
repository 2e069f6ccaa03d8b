/*
 * Draws everything in the window of the open-source player: the video and, over it, the title bar,
 * control bar, live pill, driver header and dialogs. Content, preferences and window state come in
 * as props, and choices made on the engine or in the context menu go back through
 * `onPlayerDataChange`, to return as new `playerData`. The engine is reached through
 * `playerInstanceRef`, which the volume handler and the context menu share. Its failures go to the
 * listeners of `usePlayerErrors`, whose attempt number is part of the engine's key, so that trying
 * again mounts a new engine.
 */
import { styled } from '@mui/material/styles'
import { PlayerType } from '../../../shared/config/enumerations.ts'
import { AdditionalStreamType } from '../../../shared/f1tv/enumerations.ts'
import { getContentDetailContainerTitle, getStreamTitle } from '../../../shared/f1tv/titles.ts'
import { pickOpenPlayerAudioTrack } from '../../../shared/players/audioLanguages.ts'
import type { PlayerData } from '../../../shared/players/playerData.ts'
import { DriverHeaderMode } from '../../../shared/players/records.ts'
import { ErrorBoundary } from '../../main_window/kit/ErrorBoundary.tsx'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { DriverHeader } from '../DriverHeader.tsx'
import { getBoostedVolumePercent } from '../engine/boostedVolume.ts'
import { OpenVideoPlayer } from '../engine/OpenVideoPlayer.tsx'
import type { OpenPlayerInstance, PlayerInstanceRef } from '../engine/playerInstance.ts'
import type { ChosenQuality } from '../engine/tracks.ts'
import type { LatencyTracker } from '../latency/useLatencyTracker.ts'
import { OpenPlayerContextMenuBridge } from '../menu/OpenPlayerContextMenuBridge.tsx'
import { PlayerControlBar } from '../PlayerControlBar.tsx'
import { PlayerDataReporter } from '../PlayerDataReporter.tsx'
import { PlayerTitleBar } from '../PlayerTitleBar.tsx'
import { ReturnToLivePill } from '../ReturnToLivePill.tsx'
import { KeyboardShortcutsDialog } from '../shortcuts/KeyboardShortcutsDialog.tsx'
import type { OpenPlayerSource } from '../sources/openPlayerSource.ts'
import type { PlayerContent } from './usePlayerContent.ts'
import { usePlayerErrors } from './usePlayerErrors.tsx'
import type { PlayerWindow } from './usePlayerWindowState.ts'

interface PlayerViewProps {
  content: PlayerContent
  source: OpenPlayerSource
  playerWindow: PlayerWindow
  playerData: PlayerData
  /**
   * Takes only the preferences that change. The owner merges them by spreading, so a key that is
   * present with the value undefined clears the stored one, while an absent key leaves it alone.
   */
  onPlayerDataChange: (change: PlayerData) => void
  playerInstanceRef: PlayerInstanceRef
  onInstanceChange: (instance: OpenPlayerInstance | null) => void
  latencyTracker: LatencyTracker
  idle: boolean
}

/**
 * Stands in when the content's metadata is absent or names no season. It is a string because the
 * driver header gets its season as text.
 */
const FALLBACK_SEASON = '2022'

/** Here the system itself moves the window, which also works where an application may not. */
const DragCorner = styled('div')(({ theme }) => ({
  position: 'absolute',
  top: 0,
  right: 0,
  zIndex: theme.zIndex.fab,
  width: 5,
  height: 5,
  WebkitAppRegion: 'drag',
}))

/** The video with all that lies over it. */
export function PlayerView(props: PlayerViewProps) {
  const { content, playerData, onPlayerDataChange, playerInstanceRef, idle } = props
  const { contentId, channelId, contentDetails, stream, streamData } = content
  const { state, updateState } = props.playerWindow
  const { config } = useConfig()
  const errors = usePlayerErrors(content)

  const metadata = contentDetails?.metadata
  // False as long as the stream is unknown. For an on-board stream the engine's key therefore goes
  // from `0-std` to `0-obc` once the content arrives, and React then mounts a new engine instead
  // of updating the first.
  const isOnBoard = stream?.type === AdditionalStreamType.Obc

  function onVolumeChange(_volume: number, muted: boolean): void {
    // The reported volume is ignored: a media element's own volume ends at 1 and can't express a
    // boost, so the percentage is read from the video with the boost included. Without an instance
    // there is nothing to read, and the muting isn't stored either.
    const video = playerInstanceRef.current?.video
    if (video) onPlayerDataChange({ volume: getBoostedVolumePercent(video), muted })
  }

  return (
    <>
      <DragCorner />
      <PlayerTitleBar title={getTitle(content)} />
      <OpenPlayerContextMenuBridge
        playerInstanceRef={playerInstanceRef}
        contentId={contentId}
        channelId={channelId}
        additionalStreams={metadata?.additionalStreams ?? []}
        onMediaSinkIdChange={(mediaSinkId, mediaSinkLabel) =>
          onPlayerDataChange({ mediaSinkId, mediaSinkLabel })
        }
      />
      <ReturnToLivePill idle={idle} latencyTracker={props.latencyTracker} />
      <PlayerControlBar idle={idle} windowState={state} updateState={updateState} />
      {stream && streamData && (
        <ErrorBoundary fallback={null}>
          <PlayerDataReporter
            contentId={contentId}
            stream={stream}
            playerData={playerData}
            meetingKey={streamData.meetingKey}
            sessionKey={streamData.sessionKey}
            manifestV2={streamData.manifestV2}
          />
        </ErrorBoundary>
      )}
      {isOnBoard && state.driverHeaderMode !== DriverHeaderMode.NONE && (
        <DriverHeader stream={stream} season={String(metadata?.season ?? FALLBACK_SEASON)} />
      )}
      <OpenVideoPlayer
        key={`${errors.attempt}-${isOnBoard ? 'obc' : 'std'}`}
        ref={playerInstanceRef}
        onInstanceChange={props.onInstanceChange}
        source={props.source}
        playerData={playerData}
        objectFit={state.videoSizing}
        getDefaultAudioTrack={(tracks) =>
          pickOpenPlayerAudioTrack(tracks, config.audioTrackLanguagePriority)
        }
        onLoad={(instance) => restoreAudioOutput(instance, playerData)}
        onAudioChange={({ language }) => onPlayerDataChange({ audioLanguage: language })}
        onVideoQualityChange={(quality) => onPlayerDataChange(toQualityPreference(quality))}
        onVolumeChange={onVolumeChange}
        {...errors.listeners}
      />
      {errors.dialogs}
      <KeyboardShortcutsDialog player={PlayerType.OPEN} />
    </>
  )
}

/**
 * The stream's own title wins over that of the whole content. Until the content details have
 * arrived there is no title at all.
 */
function getTitle({ stream, contentDetails }: PlayerContent): string | undefined {
  if (stream) return getStreamTitle(stream)
  return contentDetails && getContentDetailContainerTitle(contentDetails)
}

/**
 * Without a chosen quality all fields come out undefined but present, which wipes the earlier
 * preference when the change is merged. A resolution needs both sides: 1920 and 1080 become [1920,
 * 1080], whereas a width alone gives none.
 */
function toQualityPreference(quality: ChosenQuality | undefined): PlayerData {
  const { width, height, bitrate } = quality ?? {}
  return {
    videoQualityBitrate: bitrate,
    videoQualityResolution: width && height ? [width, height] : undefined,
  }
}

/** A device that has been unplugged since leaves the sound on the default output. */
function restoreAudioOutput({ video }: OpenPlayerInstance, { mediaSinkId }: PlayerData): void {
  if (!mediaSinkId) return
  // Nobody awaits this, so loading goes on while the output is switched. The promise rejects when
  // the device can't be used, and the catch keeps that from becoming an unhandled rejection.
  video.setSinkId(mediaSinkId).catch((error) => {
    console.warn("[player] Couldn't use the saved audio device", error)
  })
}
