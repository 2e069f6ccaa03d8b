/*
 * Connects the engine to the shared context menu hook without rendering anything. The menu's
 * contents are described by a function that reads the engine when it is called, and choices go
 * back to the engine or, for the audio device, to the page as well.
 */
import { type MenuStream, usePlayerContextMenu } from '../menu/usePlayerContextMenu.ts'
import type { SdkPlayer } from './engine/SdkPlayer.ts'

interface SdkPlayerContextMenuBridgeProps extends MenuStream {
  engine: SdkPlayer | null
  onBoardAudioOutput?: HTMLAudioElement
  onMediaSinkIdChange: (deviceId: string, label: string | undefined) => void
}

/** Fills the player's context menu from the Classic engine, and applies what is chosen there. */
export function SdkPlayerContextMenuBridge(props: SdkPlayerContextMenuBridgeProps) {
  const { engine, onBoardAudioOutput, contentId, channelId, additionalStreams } = props

  usePlayerContextMenu({
    describe: () => ({
      contentId,
      channelId,
      additionalStreams,
      videoQualities: engine?.getAvailableVideoQualities().map(({ id, label }) => ({
        id,
        label: label ?? '(unknown quality)',
        active: id === engine.getVideoQuality().id,
      })),
      audioTracks: engine?.getAvailableAudio().map(({ id, label }) => ({
        id,
        label,
        active: id === engine.getAudio()?.id,
      })),
    }),
    // The on-board output is asked first, as that is where such a stream is heard. With || an
    // empty id also falls through to the video element's.
    getSinkId: () => onBoardAudioOutput?.sinkId || engine?.video.sinkId,
    // The finally tells the page even when the video element refuses the device, and the caller
    // still gets the rejection.
    async setAudioDevice(deviceId, label) {
      try {
        await engine?.video.setSinkId(deviceId)
      } finally {
        // An on-board stream sounds through another element, which may still take the device.
        props.onMediaSinkIdChange(deviceId, label)
      }
    },
    setAudioTrack: (id) => engine?.setAudio(id),
    setVideoQuality: (id) => engine?.setVideoQuality(id),
  })
  return null
}
