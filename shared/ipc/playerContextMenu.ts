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

export interface PlayerContextMenuRequests {
  [PlayerContextMenuChannel.OPEN]: (menuData: unknown) => void
}

export interface PlayerContextMenuEvents {
  [PlayerContextMenuChannel.SET_SIZE]: (...choice: unknown[]) => void
  [PlayerContextMenuChannel.SET_AUDIO_DEVICE]: (...choice: unknown[]) => void
  [PlayerContextMenuChannel.SET_AUDIO_TRACK]: (...choice: unknown[]) => void
  [PlayerContextMenuChannel.SET_RADIO_GATE]: (...choice: unknown[]) => void
  [PlayerContextMenuChannel.OPEN_RADIO_GATE_SENSITIVITY]: (...choice: unknown[]) => void
  [PlayerContextMenuChannel.SET_VIDEO_QUALITY]: (...choice: unknown[]) => void
  [PlayerContextMenuChannel.COPY_URL]: (...choice: unknown[]) => void
}
