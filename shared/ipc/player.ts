import type { F1TVAdditionalStream } from '../f1tv/contentModel.ts'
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

/** A player window as the layouts file holds it. Older and hand-written files leave members out. */
export interface LayoutWindow extends Partial<Omit<SerializedPlayerWindow, 'streamData'>> {
  readonly streamData: Partial<StreamData> & Pick<StreamData, 'title' | 'channelId' | 'type'>
  readonly bounds: Bounds
  readonly isFullScreen: boolean
}

/** The older form of a saved arrangement, which holds players only. */
export interface Layout {
  readonly id: number
  readonly title: string
  readonly windows: readonly LayoutWindow[]
}

export interface Layouts {
  readonly version: '1' | '2'
  readonly layouts: readonly Layout[]
}

export interface PlayerRequests {
  [PlayerChannel.CLOSE_ALL]: () => void
  [PlayerChannel.EXIT_FULLSCREEN]: () => void
  [PlayerChannel.GET_LAYOUTS]: () => Layouts | null
  [PlayerChannel.GET_PLAYERS]: (withLatency: boolean) => readonly PlayerStateEntry[]
  [PlayerChannel.GET_WINDOWS]: () => readonly SerializedPlayerWindow[]
  [PlayerChannel.RESTORE_LAYOUT]: (
    windows: readonly LayoutWindow[],
    contentId: string,
    streams: readonly F1TVAdditionalStream[],
  ) => void
  [PlayerChannel.REVEAL_LAYOUTS_FILE]: () => null | undefined
  [PlayerChannel.SET_DATA]: (data: PlayerWindowData) => void
  [PlayerChannel.TOGGLE_FULLSCREEN]: () => void
  [PlayerChannel.WRITE_LAYOUTS]: (layouts: Layouts) => true | null
  [PlayerChannel.SET_PLAYBACK_DATA]: (playbackData: PlaybackData) => void
}
