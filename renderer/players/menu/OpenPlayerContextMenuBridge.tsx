import { useEffect, useEffectEvent } from 'react'
import type { F1TVAdditionalStream } from '../../../shared/f1tv/contentModel.ts'
import {
  AUTOMATIC_QUALITY,
  PlayerContextMenuChannel,
} from '../../../shared/ipc/playerContextMenu.ts'
import { getPresetSize, type SizePreset } from '../../../shared/players/windowGeometry.ts'
import { joinRemovers } from '../../../shared/remover.ts'
import { useNotifications } from '../../main_window/kit/notifications.tsx'
import type { ChannelPannerControls } from '../channelPanner.ts'
import type { PlayerInstanceRef } from '../engine/playerInstance.ts'
import type { shaka } from '../engine/shaka.ts'
import { getAudioTrackOptions, getQualityOptions } from './menuOptions.ts'
import { useAudioOutputs } from './useAudioOutputs.ts'

interface OpenPlayerContextMenuBridgeProps {
  playerInstanceRef: PlayerInstanceRef
  channelPanner?: ChannelPannerControls
  onMediaSinkIdChange?: (deviceId: string, label: string | undefined) => void
  /** Absent when the page has no radio gate. */
  radioGateEnabled?: boolean
  onRadioGateChange?: (isEnabled: boolean) => void
  onOpenRadioGateSensitivity?: () => void
  additionalStreams?: readonly F1TVAdditionalStream[]
  contentId?: string
  channelId?: string | number
}

/** Asks the main process for the player's menu at a right click, and carries out the page's share of it. */
export function OpenPlayerContextMenuBridge(props: OpenPlayerContextMenuBridgeProps) {
  const { playerInstanceRef, channelPanner } = props
  const { enqueue } = useNotifications()
  const outputs = useAudioOutputs()

  const showMenu = useEffectEvent((event: MouseEvent) => {
    event.preventDefault()
    const { contentId, channelId, additionalStreams, radioGateEnabled } = props
    const { player, video } = playerInstanceRef.current ?? {}
    // An element that plays on the system's default output has an empty id.
    const sinkId = (channelPanner ?? video)?.sinkId || 'default'
    window.f1rv.contextMenu.show({
      contentId,
      channelId,
      additionalStreams,
      radioGateEnabled,
      videoQualities:
        player &&
        getQualityOptions(player.getVariantTracks(), player.getConfiguration().abr.enabled),
      audioTracks: player && getAudioTrackOptions(player.getAudioTracks()),
      audioDevices: outputs.map(({ label, deviceId }) => ({
        label,
        deviceId,
        active: deviceId === sinkId,
      })),
    })
  })

  const setAudioDevice = useEffectEvent(async (deviceId: string) => {
    try {
      await (channelPanner ?? playerInstanceRef.current?.video)?.setSinkId(deviceId)
      const output = outputs.find((candidate) => candidate.deviceId === deviceId)
      props.onMediaSinkIdChange?.(deviceId, output?.label)
    } catch (error) {
      console.error('[player] Failed to set audio device', error)
    }
  })

  const copyLink = useEffectEvent(async (link: string) => {
    await navigator.clipboard.writeText(link)
    enqueue('Copied URL to clipboard', {
      variant: 'success',
      anchorOrigin: { vertical: 'top', horizontal: 'center' },
    })
  })

  const setRadioGate = useEffectEvent((isEnabled: boolean) => props.onRadioGateChange?.(isEnabled))
  const openRadioGateSettings = useEffectEvent(() => props.onOpenRadioGateSensitivity?.())

  useEffect(() => {
    const { on } = window.f1rv.contextMenu
    const withPlayer = (act: (player: shaka.Player, id: string) => void) => (id: string) => {
      if (playerInstanceRef.current) act(playerInstanceRef.current.player, id)
    }
    window.addEventListener('contextmenu', showMenu)
    return joinRemovers(
      () => window.removeEventListener('contextmenu', showMenu),
      on(PlayerContextMenuChannel.SET_SIZE, resizeWindow),
      on(PlayerContextMenuChannel.SET_AUDIO_DEVICE, setAudioDevice),
      on(PlayerContextMenuChannel.SET_AUDIO_TRACK, withPlayer(selectLanguage)),
      on(PlayerContextMenuChannel.SET_VIDEO_QUALITY, withPlayer(selectQuality)),
      on(PlayerContextMenuChannel.SET_RADIO_GATE, setRadioGate),
      on(PlayerContextMenuChannel.OPEN_RADIO_GATE_SENSITIVITY, openRadioGateSettings),
      on(PlayerContextMenuChannel.COPY_URL, copyLink),
    )
  }, [playerInstanceRef])

  return null
}

function resizeWindow(preset: SizePreset): void {
  console.info(`[player] Setting the window's size to ${preset.label}`)
  const { width, height } = getPresetSize(preset, screen.availWidth)
  window.resizeTo(width, height)
}

function selectLanguage(player: shaka.Player, language: string): void {
  const track = player.getAudioTracks().find((candidate) => candidate.language === language)
  if (track) player.selectAudioTrack(track)
  else console.warn('[player] Audio track not found', language)
}

function selectQuality(player: shaka.Player, id: string): void {
  player.configure({ abr: { enabled: id === AUTOMATIC_QUALITY } })
  if (id === AUTOMATIC_QUALITY) return

  const variants = player.getVariantTracks()
  const variant = variants.find((candidate) => String(candidate.id) === id)
  if (variant) player.selectVariantTrack(variant)
  else console.warn('[player] Track not found', id, variants)
}
