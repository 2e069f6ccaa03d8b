export enum SetupManagerChannel {
  CLOSE_WINDOWS_OF_TYPE = 'rv:setup-manager:close-windows-of-type',
  GET_WINDOW_STATE = 'rv:setup-manager:get-window-state',
  GET_WINDOWS = 'rv:setup-manager:get-windows',
  REGISTER_WINDOW = 'rv:setup-manager:register-window',
  REOPEN_WINDOWS_OF_TYPE = 'rv:setup-manager:reopen-windows-of-type',
  UPDATE_STATE = 'rv:setup-manager:update-state',
  SETUP_GET = 'rv:setup-manager:setup:get',
  SETUP_RESTORE = 'rv:setup-manager:setup:restore',
  SETUPS_GET = 'rv:setup-manager:setups:get',
  SETUPS_REVEAL_FILE = 'rv:setup-manager:setups:reveal-file',
  SETUPS_WRITE = 'rv:setup-manager:setups:write',
  WINDOWS_CHANGED = 'rv:setup-manager:windows-changed',
}

export interface SetupManagerRequests {
  [SetupManagerChannel.CLOSE_WINDOWS_OF_TYPE]: (types: string | readonly string[]) => void
  [SetupManagerChannel.GET_WINDOW_STATE]: (type: string) => unknown
  [SetupManagerChannel.GET_WINDOWS]: () => unknown
  [SetupManagerChannel.REGISTER_WINDOW]: (type: string, state: unknown) => void
  [SetupManagerChannel.REOPEN_WINDOWS_OF_TYPE]: (
    types: string | readonly string[],
    options?: unknown,
  ) => void
  [SetupManagerChannel.UPDATE_STATE]: (type: string, state: unknown) => void
  [SetupManagerChannel.SETUP_GET]: () => unknown
  [SetupManagerChannel.SETUP_RESTORE]: (setup: unknown, options?: unknown) => void
  [SetupManagerChannel.SETUPS_GET]: () => unknown
  [SetupManagerChannel.SETUPS_REVEAL_FILE]: () => void
  [SetupManagerChannel.SETUPS_WRITE]: (setups: unknown) => void
}

export interface SetupManagerEvents {
  [SetupManagerChannel.WINDOWS_CHANGED]: () => void
}
