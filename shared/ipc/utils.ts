import type { WindowLevel } from '../config/enumerations.ts'

export interface SecretStorageStatus {
  /** Whether the operating system's encryption can be used now. */
  readonly available: boolean
  /** Linux only: the setting `linuxSecretStore`, and the backend that the web engine selected. */
  readonly requested?: string
  readonly backend?: string
}

export interface SystemInfo {
  readonly platform: string
  readonly arch: string
  /** The version of the main process's runtime. */
  readonly version: string
  readonly appVersion: string
  readonly cpus: readonly ProcessorInfo[]
  /** In bytes, like `freemem`. */
  readonly totalmem: number
  readonly freemem: number
  /** In seconds, like `systemIdleTime`. */
  readonly uptime: number
  readonly runningUnderARM64Translation: boolean
  readonly isOnBatteryPower: boolean
  readonly currentThermalState: 'unknown' | 'nominal' | 'fair' | 'serious' | 'critical'
  readonly systemIdleTime: number
}

interface ProcessorInfo {
  readonly model: string
  /** In MHz. */
  readonly speed: number
  /** Milliseconds spent so far. */
  readonly times: Readonly<Record<'user' | 'nice' | 'sys' | 'idle' | 'irq', number>>
}

/** A shell without an installer for the DRM module has no ids and an empty `status`. */
export interface CDMInformation {
  readonly widevineCdmId?: string
  readonly mediaFoundationWidevineCdmId?: string
  /** By component id. */
  readonly status: Readonly<Record<string, ComponentStatus>>
}

interface ComponentStatus {
  readonly title: string | null
  readonly version: string | null
  readonly status: string
}

export interface SessionCookie {
  readonly name: string
  readonly value: string
  readonly domain?: string
  readonly path?: string
  readonly secure?: boolean
}

export interface CookieFilter extends Partial<Omit<SessionCookie, 'value'>> {
  readonly url?: string
  readonly session?: boolean
}

/** A part of a page, in the page's pixels. */
export type ScreenshotClip = Readonly<Record<'x' | 'y' | 'width' | 'height' | 'scale', number>>

/** With only one of the two, the other follows in proportion. */
export interface ScreenshotSize {
  readonly width?: number
  readonly height?: number
}

export type ScreenshotFormat = 'jpeg' | 'png'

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

/** Paths are relative to the user-data folder. A page without a window gets no answer about its window. */
export interface UtilsRequests {
  [UtilsChannel.CLEAR_STORAGE]: () => void
  [UtilsChannel.COPY_TO_CLIPBOARD]: (text: string) => void
  [UtilsChannel.GET_ARGV]: () => string[]
  [UtilsChannel.GET_CDM_INFO]: () => CDMInformation
  [UtilsChannel.GET_COOKIES]: (filter: CookieFilter) => SessionCookie[] | undefined
  [UtilsChannel.GET_CURSOR_SCREEN_POINT]: () => { readonly x: number; readonly y: number }
  [UtilsChannel.GET_SECRET_STORAGE]: () => SecretStorageStatus
  [UtilsChannel.GET_SYSTEM_INFO]: () => SystemInfo
  [UtilsChannel.GET_WINDOW_OPACITY]: () => number | undefined
  [UtilsChannel.OPEN_CHROME_URI]: (uri: string) => void
  [UtilsChannel.PATCH_JSON]: (path: string, patch: object) => void
  [UtilsChannel.RELAUNCH_APP]: () => void
  [UtilsChannel.REMOVE_COOKIE]: (url: string, name: string) => void
  [UtilsChannel.RESET_WIDEVINE]: () => void
  [UtilsChannel.REVEAL_FILE]: (path: string) => boolean
  /** Whether the picture was copied; the caller tells the user which. */
  [UtilsChannel.SCREENSHOT_ELEMENT_TO_CLIPBOARD]: (
    selector: string,
    size?: ScreenshotSize,
    format?: ScreenshotFormat,
  ) => boolean
  [UtilsChannel.SCREENSHOT_TO_CLIPBOARD]: (clip: Partial<ScreenshotClip>) => void
  [UtilsChannel.SET_WINDOW_ALWAYS_ON_TOP]: (isOnTop: boolean, level?: WindowLevel) => void
  [UtilsChannel.SET_WINDOW_OPACITY]: (opacity: number) => void
  [UtilsChannel.WRITE_FILE]: (path: string, content: string | Uint8Array) => void
}
