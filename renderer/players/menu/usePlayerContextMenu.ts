/*
 * Connects a player page to the context menu that is shown through `window.f1rv`. A right click
 * gathers the engine's description and the sound outputs into one request, and the user's choices
 * come back as separate channel events. Choices that concern the engine go to the `target`, while
 * window size and link copying are handled here. The listeners are registered once on mount and
 * removed together on unmount.
 */
import { useEffect, useEffectEvent } from 'react'
import { PlayerContextMenuChannel } from '../../../shared/ipc/playerContextMenu.ts'
import { getPresetSize, type SizePreset } from '../../../shared/players/windowGeometry.ts'
import { joinRemovers } from '../../../shared/remover.ts'
import { useNotifications } from '../../main_window/kit/notifications.tsx'
import { useAudioOutputs } from './useAudioOutputs.ts'

type MenuRequest = Parameters<typeof window.f1rv.contextMenu.show>[0]

export type MenuStream = Pick<MenuRequest, 'contentId' | 'channelId' | 'additionalStreams'>

/** The part of the context menu that depends on the engine. */
interface MenuTarget {
  describe(): Omit<MenuRequest, 'audioDevices'>
  getSinkId(): string | undefined
  /** A rejection is logged. */
  setAudioDevice(deviceId: string, label: string | undefined): Promise<void>
  /**
   * Optional, like the quality setter below: a choice for an engine without it is ignored.
   */
  setAudioTrack?(id: string): void
  setVideoQuality?(id: string): void
}

/** Asks the main process for the player's menu at a right click, and carries out the page's share of it. */
export function usePlayerContextMenu(target: MenuTarget): void {
  const { enqueue } = useNotifications()
  const outputs = useAudioOutputs()

  // An effect event sees the latest `outputs` and `target`, although the listener is added only
  // once.
  const showMenu = useEffectEvent((event: MouseEvent) => {
    event.preventDefault()
    // An element that plays on the system's default output has an empty id.
    const sinkId = target.getSinkId() || 'default'
    const audioDevices = outputs.map(({ label, deviceId }) => ({
      label,
      deviceId,
      active: deviceId === sinkId,
    }))
    // The spread comes first, and `audioDevices` is left out of the type of `describe()` because
    // it is filled in here.
    window.f1rv.contextMenu.show({ ...target.describe(), audioDevices })
  })

  const setAudioDevice = useEffectEvent(async (deviceId: string) => {
    try {
      // The device may have been unplugged while the menu was open, in which case the label is
      // undefined and the id is still passed on.
      const output = outputs.find((candidate) => candidate.deviceId === deviceId)
      await target.setAudioDevice(deviceId, output?.label)
    } catch (error) {
      console.error('[player] Failed to set audio device', error)
    }
  })

  const copyLink = useEffectEvent(async (link: string) => {
    await navigator.clipboard.writeText(link)
    // Reached only once the clipboard write has succeeded.
    enqueue('Copied URL to clipboard', {
      variant: 'success',
      anchorOrigin: { vertical: 'top', horizontal: 'center' },
    })
  })

  const setAudioTrack = useEffectEvent((id: string) => target.setAudioTrack?.(id))
  const setVideoQuality = useEffectEvent((id: string) => target.setVideoQuality?.(id))

  useEffect(() => {
    const { on } = window.f1rv.contextMenu
    window.addEventListener('contextmenu', showMenu)
    // Each `on` call returns its own remover, and all are joined into the effect's cleanup.
    return joinRemovers(
      () => window.removeEventListener('contextmenu', showMenu),
      on(PlayerContextMenuChannel.SET_SIZE, resizeWindow),
      on(PlayerContextMenuChannel.SET_AUDIO_DEVICE, setAudioDevice),
      on(PlayerContextMenuChannel.SET_AUDIO_TRACK, setAudioTrack),
      on(PlayerContextMenuChannel.SET_VIDEO_QUALITY, setVideoQuality),
      on(PlayerContextMenuChannel.COPY_URL, copyLink),
    )
  }, [])
}

function resizeWindow(preset: SizePreset): void {
  console.info(`[player] Setting the window's size to ${preset.label}`)
  // The preset is worked out against the usable width of the screen that the window is on.
  const { width, height } = getPresetSize(preset, screen.availWidth)
  window.resizeTo(width, height)
}
