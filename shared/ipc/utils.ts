export interface SecretStorageStatus {
  /** Whether the operating system's encryption can be used now. */
  readonly available: boolean
  /** Linux only: the setting `linuxSecretStore`, and the backend that the web engine selected. */
  readonly requested?: string
  readonly backend?: string
}

export enum UtilsChannel {
  CLEAR_STORAGE = 'utils:clear-storage',
  COPY_TO_CLIPBOARD = 'utils:copy-to-clipboard',
  GET_ARGV = 'utils:get-argv',
  GET_CDM_INFO = 'utils:get-cdm-info',
  GET_COOKIES = 'utils:get-cookies',
  GET_CURSOR_SCREEN_POINT = 'utils:get-cursor-screen-point',
  GET_SECRET_STORAGE = 'utils:get-secret-storage',
  GET_SYSTEM_INFO = 'utils:get-system-info',
  GET_WINDOW_OPACITY = 'utils:get-window-opacity',
  OPEN_CHROME_URI = 'utils:open-chrome-uri',
  PATCH_JSON = 'utils:patch-json',
  RELAUNCH_APP = 'utils:relaunch-app',
  REMOVE_COOKIE = 'utils:remove-cookie',
  RESET_WIDEVINE = 'utils:reset-widevine',
  REVEAL_FILE = 'utils:reveal-file',
  SCREENSHOT_ELEMENT_TO_CLIPBOARD = 'utils:screenshot-element-to-clipboard',
  SCREENSHOT_TO_CLIPBOARD = 'utils:screenshot-to-clipboard',
  SET_WINDOW_ALWAYS_ON_TOP = 'utils:set-window-always-on-top',
  SET_WINDOW_OPACITY = 'utils:set-window-opacity',
  WRITE_FILE = 'utils:write-file',
}

export interface UtilsRequests {
  [UtilsChannel.CLEAR_STORAGE]: () => unknown
  [UtilsChannel.COPY_TO_CLIPBOARD]: (text: string) => unknown
  [UtilsChannel.GET_ARGV]: () => string[]
  [UtilsChannel.GET_CDM_INFO]: () => unknown
  [UtilsChannel.GET_COOKIES]: (filter: unknown) => unknown
  [UtilsChannel.GET_CURSOR_SCREEN_POINT]: () => unknown
  [UtilsChannel.GET_SECRET_STORAGE]: () => SecretStorageStatus
  [UtilsChannel.GET_SYSTEM_INFO]: () => unknown
  [UtilsChannel.GET_WINDOW_OPACITY]: () => unknown
  [UtilsChannel.OPEN_CHROME_URI]: (uri: string) => unknown
  [UtilsChannel.PATCH_JSON]: (path: string, patch: unknown) => unknown
  [UtilsChannel.RELAUNCH_APP]: () => unknown
  [UtilsChannel.REMOVE_COOKIE]: (url: string, name: string) => unknown
  [UtilsChannel.RESET_WIDEVINE]: () => unknown
  [UtilsChannel.REVEAL_FILE]: (path: string) => unknown
  [UtilsChannel.SCREENSHOT_ELEMENT_TO_CLIPBOARD]: (
    selector: string,
    resize?: unknown,
    format?: unknown,
  ) => unknown
  [UtilsChannel.SCREENSHOT_TO_CLIPBOARD]: (options: unknown) => unknown
  [UtilsChannel.SET_WINDOW_ALWAYS_ON_TOP]: (isOnTop: boolean, level?: unknown) => unknown
  [UtilsChannel.SET_WINDOW_OPACITY]: (opacity: number) => unknown
  [UtilsChannel.WRITE_FILE]: (path: string, content: unknown) => unknown
}
