/*
 * Connects the open engine's video element to the rest of the player page. Choices made in the
 * player, such as volume, language, quality and sound output, are written back as player data, and
 * that data is passed to the video again. Errors are collected by a hook whose attempt number is
 * part of the video's key, so a retry builds a new player and can resume where the old one
 * stopped. The instance ref is shared between the video, the menu and the error handling.
 */
import { PlayerType } from '../../../shared/config/enumerations.ts'
import { AdditionalStreamType } from '../../../shared/f1tv/enumerations.ts'
import { pickOpenPlayerAudioTrack } from '../../../shared/players/audioLanguages.ts'
import type { PlayerData } from '../../../shared/players/playerData.ts'
import { codeGroup } from '../../main_window/kit/codeGroup.tsx'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import type { PlayerAudio } from '../audio/usePlayerAudio.tsx'
import { getBoostedVolumePercent } from '../engine/boostedVolume.ts'
import { OpenVideoPlayer } from '../engine/OpenVideoPlayer.tsx'
import type { OpenPlayerInstance, PlayerInstanceRef } from '../engine/playerInstance.ts'
import { getResumePoint } from '../engine/resumePoint.ts'
import type { ChosenQuality } from '../engine/tracks.ts'
import type { LatencyTracker } from '../latency/useLatencyTracker.ts'
import { OpenPlayerContextMenuBridge } from '../menu/OpenPlayerContextMenuBridge.tsx'
import type { OpenPlayerSource } from '../sources/openPlayerSource.ts'
import { usePlayerErrors } from './usePlayerErrors.tsx'
import type { PlayerPage } from './usePlayerPage.ts'

/**
 * Loaded through a dynamic import, and rendered only once the page has woken.
 */
const ReturnToLivePill = codeGroup(() => import('../ReturnToLivePill.tsx'))('ReturnToLivePill')

interface OpenPlayerViewProps {
  page: PlayerPage
  source: OpenPlayerSource
  playerInstanceRef: PlayerInstanceRef
  onInstanceChange: (instance: OpenPlayerInstance | null) => void
  latencyTracker: LatencyTracker
  audio: PlayerAudio
}

/** The video on the open-source engine, with the controls and dialogs that only this engine has. */
export function OpenPlayerView(props: OpenPlayerViewProps) {
  const { page, playerInstanceRef, audio } = props
  const { content, playerData, changePlayerData } = page
  const { contentId, channelId, contentDetails, stream } = content
  const { config } = useConfig()
  // The resume point is read from the ref when the hook asks for it, not at render, so it reflects
  // the player as it is then. Without an instance there is no point to resume from.
  const errors = usePlayerErrors(content, PlayerType.OPEN, () =>
    playerInstanceRef.current ? getResumePoint(playerInstanceRef.current) : undefined,
  )
  // Part of the video's key as well: moving between an on-board and another stream replaces the
  // player instead of giving it a new source.
  const isOnBoard = stream?.type === AdditionalStreamType.Obc

  // The reported volume is ignored. The value to keep is the boosted percentage, which is read
  // from the video element itself.
  function onVolumeChange(_volume: number, muted: boolean): void {
    const video = playerInstanceRef.current?.video
    // Without a video nothing is stored, so the earlier volume and mute state remain.
    if (video) changePlayerData({ volume: getBoostedVolumePercent(video), muted })
  }

  // The menu bridge and the video get the same ref and channel panner, so a choice in the menu
  // acts on the player that is on screen. A changed `key` unmounts the video and mounts a new one.
  return (
    <>
      <OpenPlayerContextMenuBridge
        playerInstanceRef={playerInstanceRef}
        channelPanner={audio.channelPanner}
        {...audio.menuProps}
        contentId={contentId}
        channelId={channelId}
        additionalStreams={contentDetails?.metadata?.additionalStreams ?? []}
        onMediaSinkIdChange={(mediaSinkId, mediaSinkLabel) =>
          changePlayerData({ mediaSinkId, mediaSinkLabel })
        }
      />
      {audio.overlays}
      {page.hasWoken && <ReturnToLivePill idle={page.idle} latencyTracker={props.latencyTracker} />}
      <OpenVideoPlayer
        key={`${errors.attempt}-${isOnBoard ? 'obc' : 'std'}`}
        ref={playerInstanceRef}
        onInstanceChange={props.onInstanceChange}
        source={props.source}
        resumeAt={errors.resumeAt}
        playerData={playerData}
        objectFit={page.playerWindow.state.videoSizing}
        getDefaultAudioTrack={(tracks) =>
          pickOpenPlayerAudioTrack(tracks, config.audioTrackLanguagePriority)
        }
        volumeBoost={audio.volumeBoost}
        onLoad={audio.channelPanner.onPlayerLoad}
        onAudioChange={({ language }) => changePlayerData({ audioLanguage: language })}
        onVideoQualityChange={(quality) => changePlayerData(toQualityPreference(quality))}
        onVolumeChange={onVolumeChange}
        {...errors.listeners}
      />
      {errors.dialogs}
    </>
  )
}

/**
 * Without a chosen quality both fields come out undefined, so no particular quality is named as
 * the preference.
 */
function toQualityPreference(quality: ChosenQuality | undefined): PlayerData {
  // The resolution is kept only as a complete pair: 1920 and 1080 give [1920, 1080], while a
  // missing or zero side gives undefined.
  const { width, height, bitrate } = quality ?? {}
  return {
    videoQualityBitrate: bitrate,
    videoQualityResolution: width && height ? [width, height] : undefined,
  }
}
