/*
 * Connects the player's context menu to the engine, without rendering anything itself. When the
 * menu asks for a description, the current tracks and qualities are read from the player; a choice
 * comes back as an id or a language, which is looked up among the tracks again. Sound output goes
 * to the channel panner if there is one, else to the video element. The radio gate's entries
 * arrive on separate channels and are passed to the page's callbacks.
 */
import { useEffect, useEffectEvent } from 'react'
import {
  AUTOMATIC_QUALITY,
  PlayerContextMenuChannel,
} from '../../../shared/ipc/playerContextMenu.ts'
import { joinRemovers } from '../../../shared/remover.ts'
import type { ChannelPannerControls } from '../channelPanner.ts'
import type { PlayerInstanceRef } from '../engine/playerInstance.ts'
import type { shaka } from '../engine/shaka.ts'
import { findQuality, getAudioTrackOptions, getQualityOptions } from './menuOptions.ts'
import { type MenuStream, usePlayerContextMenu } from './usePlayerContextMenu.ts'

interface OpenPlayerContextMenuBridgeProps extends MenuStream {
  playerInstanceRef: PlayerInstanceRef
  channelPanner?: ChannelPannerControls
  onMediaSinkIdChange?: (deviceId: string, label: string | undefined) => void
  /** Absent when the page has no radio gate. */
  radioGateEnabled?: boolean
  onRadioGateChange?: (isEnabled: boolean) => void
  onOpenRadioGateSensitivity?: () => void
}

/** Fills the player's context menu from the open-source engine, and applies what is chosen there. */
export function OpenPlayerContextMenuBridge(props: OpenPlayerContextMenuBridgeProps) {
  const { playerInstanceRef, channelPanner } = props
  const getOutput = () => channelPanner ?? playerInstanceRef.current?.video
  // Looks the player up when a choice is made, not when the handler is built, so a replaced player
  // gets it. Without a player the choice is dropped.
  const withPlayer = (act: (player: shaka.Player, id: string) => void) => (id: string) => {
    if (playerInstanceRef.current) act(playerInstanceRef.current.player, id)
  }

  usePlayerContextMenu({
    describe() {
      const { contentId, channelId, additionalStreams, radioGateEnabled } = props
      const player = playerInstanceRef.current?.player
      // Before there is a player, `videoQualities` and `audioTracks` are undefined and the rest is
      // still filled in.
      return {
        contentId,
        channelId,
        additionalStreams,
        radioGateEnabled,
        videoQualities:
          player &&
          getQualityOptions(player.getVariantTracks(), player.getConfiguration().abr.enabled),
        audioTracks: player && getAudioTrackOptions(player.getAudioTracks()),
      }
    },
    getSinkId: () => getOutput()?.sinkId,
    async setAudioDevice(deviceId, label) {
      // Awaited so that the page hears of the device only after the switch; if the switch fails,
      // the callback isn't called.
      await getOutput()?.setSinkId(deviceId)
      props.onMediaSinkIdChange?.(deviceId, label)
    },
    setAudioTrack: withPlayer(selectLanguage),
    setVideoQuality: withPlayer(selectQuality),
  })

  // An effect event calls the callback of the latest render, which lets the subscription below run
  // once with no dependencies.
  const setRadioGate = useEffectEvent((isEnabled: boolean) => props.onRadioGateChange?.(isEnabled))
  const openRadioGateSettings = useEffectEvent(() => props.onOpenRadioGateSensitivity?.())
  useEffect(() => {
    const { on } = window.f1rv.contextMenu
    return joinRemovers(
      on(PlayerContextMenuChannel.SET_RADIO_GATE, setRadioGate),
      on(PlayerContextMenuChannel.OPEN_RADIO_GATE_SENSITIVITY, openRadioGateSettings),
    )
  }, [])

  return null
}

function selectLanguage(player: shaka.Player, language: string): void {
  // If several tracks share the language, the first one is taken.
  const track = player.getAudioTracks().find((candidate) => candidate.language === language)
  if (track) player.selectAudioTrack(track)
  else console.warn('[player] Audio track not found', language)
}

function selectQuality(player: shaka.Player, id: string): void {
  // Adaptation goes off before a variant is picked, since it could otherwise switch away from the
  // choice. For the automatic entry, turning it on is all there is to do.
  player.configure({ abr: { enabled: id === AUTOMATIC_QUALITY } })
  if (id === AUTOMATIC_QUALITY) return

  const variants = player.getVariantTracks()
  const variant = findQuality(variants, id)
  if (variant) player.selectVariantTrack(variant)
  else console.warn('[player] Track not found', id, variants)
}
