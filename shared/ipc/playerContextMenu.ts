/*
 * Types both halves of a player's context menu. The page opens it with a request that describes
 * what it can offer, and the choices come back as separate events, most of them carrying the id or
 * value chosen. The open request itself answers nothing, so a page has to listen for those events
 * to act on a choice.
 */
import type { F1TVAdditionalStream } from '../f1tv/contentModel.ts'
import type { SizePreset } from '../players/windowGeometry.ts'

export enum PlayerContextMenuChannel {
  OPEN = 'player-context-menu:player:open',
  SET_SIZE = 'player:set-size',
  SET_AUDIO_DEVICE = 'player:set-audio-device',
  SET_AUDIO_TRACK = 'player:set-audio-track',
  SET_RADIO_GATE = 'player:set-radio-gate',
  OPEN_RADIO_GATE_SENSITIVITY = 'player:open-radio-gate-sensitivity',
  SET_VIDEO_QUALITY = 'player:set-video-quality',
  COPY_URL = 'player:copy-url',
}

/** Stands in place of a quality's id while the engine chooses. */
export const AUTOMATIC_QUALITY = 'auto'

export interface MenuOption {
  readonly label: string
  readonly id: string
  readonly active: boolean
}

/**
 * Replaces `id` with `deviceId`, so a device can't be passed where a `MenuOption` is expected.
 */
export interface AudioDeviceOption extends Omit<MenuOption, 'id'> {
  readonly deviceId: string
}

/** What a player page can offer in its menu; an absent member hides its items. */
export interface PlayerContextMenuRequest {
  readonly additionalStreams?: readonly F1TVAdditionalStream[]
  readonly contentId?: string
  /**
   * Either type may arrive, so a strict comparison of 1 with "1" would miss a match.
   */
  readonly channelId?: string | number
  readonly audioDevices?: readonly AudioDeviceOption[]
  readonly audioTracks?: readonly MenuOption[]
  readonly videoQualities?: readonly MenuOption[]
  /**
   * False still offers the item, as it isn't absent; test for `undefined` to hide it.
   */
  readonly radioGateEnabled?: boolean
}

export interface PlayerContextMenuRequests {
  [PlayerContextMenuChannel.OPEN]: (request: PlayerContextMenuRequest) => void
}

export interface PlayerContextMenuEvents {
  [PlayerContextMenuChannel.SET_SIZE]: (preset: SizePreset) => void
  [PlayerContextMenuChannel.SET_AUDIO_DEVICE]: (deviceId: string) => void
  [PlayerContextMenuChannel.SET_AUDIO_TRACK]: (trackId: string) => void
  /**
   * Carries the state to take on, not a request to toggle.
   */
  [PlayerContextMenuChannel.SET_RADIO_GATE]: (isEnabled: boolean) => void
  [PlayerContextMenuChannel.OPEN_RADIO_GATE_SENSITIVITY]: () => void
  [PlayerContextMenuChannel.SET_VIDEO_QUALITY]: (qualityId: string) => void
  [PlayerContextMenuChannel.COPY_URL]: (link: string) => void
}
