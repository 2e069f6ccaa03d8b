import type { PlayerData } from '../players/playerData.ts'
import type { DriverData, PlaybackData, StreamData } from '../players/records.ts'
import type { Bounds } from '../players/windowGeometry.ts'

export enum PlayerChannel {
  CLOSE_ALL = 'player:close-all',
  EXIT_FULLSCREEN = 'player:exit-fullscreen',
  GET_LAYOUTS = 'player:get-layouts',
  GET_PLAYERS = 'player:get-players',
  GET_WINDOWS = 'player:get-windows',
  RESTORE_LAYOUT = 'player:restore-layout',
  REVEAL_LAYOUTS_FILE = 'player:reveal-layouts-file',
  SET_DATA = 'player:set-data',
  TOGGLE_FULLSCREEN = 'player:toggle-fullscreen',
  WRITE_LAYOUTS = 'player:write-layouts',
  SET_PLAYBACK_DATA = 'player:set-playback-data',
}

/** What a player page tells of itself. */
export interface PlayerWindowData {
  readonly playerData: PlayerData
  readonly streamData: StreamData
  /** Of on-board streams only. */
  readonly driverData?: DriverData
}

export interface PlayerStateEntry extends Omit<PlayerWindowData, 'playerData'> {
  readonly playbackData?: PlaybackData
  /** Seconds behind the live edge, when asked for. Absent or not finite when the page can't tell. */
  readonly liveLatency?: number
}

export interface SerializedPlayerWindow extends PlayerWindowData {
  /** The place of the frame, and the size of the content. */
  readonly bounds: Bounds
  readonly isFullScreen: boolean
  readonly isAlwaysOnTop: boolean
  readonly maintainAspectRatio: boolean
}

export interface PlayerRequests {
  [PlayerChannel.CLOSE_ALL]: () => void
  [PlayerChannel.EXIT_FULLSCREEN]: () => void
  [PlayerChannel.GET_LAYOUTS]: () => unknown
  [PlayerChannel.GET_PLAYERS]: (withLatency: boolean) => readonly PlayerStateEntry[]
  [PlayerChannel.GET_WINDOWS]: () => readonly SerializedPlayerWindow[]
  [PlayerChannel.RESTORE_LAYOUT]: (windows: unknown, contentId: unknown, streams: unknown) => void
  [PlayerChannel.REVEAL_LAYOUTS_FILE]: () => void
  [PlayerChannel.SET_DATA]: (data: PlayerWindowData) => void
  [PlayerChannel.TOGGLE_FULLSCREEN]: () => void
  [PlayerChannel.WRITE_LAYOUTS]: (layouts: unknown) => unknown
  [PlayerChannel.SET_PLAYBACK_DATA]: (playbackData: PlaybackData) => void
}
