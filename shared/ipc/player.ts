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

export interface PlayerRequests {
  [PlayerChannel.CLOSE_ALL]: () => void
  [PlayerChannel.EXIT_FULLSCREEN]: () => void
  [PlayerChannel.GET_LAYOUTS]: () => unknown
  [PlayerChannel.GET_PLAYERS]: (withLatency: boolean) => unknown
  [PlayerChannel.GET_WINDOWS]: () => unknown
  [PlayerChannel.RESTORE_LAYOUT]: (windows: unknown, contentId: unknown, streams: unknown) => void
  [PlayerChannel.REVEAL_LAYOUTS_FILE]: () => void
  [PlayerChannel.SET_DATA]: (data: unknown) => void
  [PlayerChannel.TOGGLE_FULLSCREEN]: () => void
  [PlayerChannel.WRITE_LAYOUTS]: (layouts: unknown) => unknown
  [PlayerChannel.SET_PLAYBACK_DATA]: (playbackData: unknown) => void
}
