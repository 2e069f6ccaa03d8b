import type { F1TVAdditionalStream } from '../f1tv/contentModel.ts'
import type { SyncData } from '../maker/sessionDocument.ts'
import type { Bounds } from '../players/windowGeometry.ts'
import type { TimingPanelName } from '../timingPanels.ts'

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

/** The kinds of window that a setup can hold. */
export type SetupWindowType =
  | 'f1tv.player'
  | `f1.live-timing.${'index' | TimingPanelName}`
  | 'fiawec.player'
  | `fiawec.live-timing.${'index' | 'race-control' | 'track-map'}`
  | 'indycar.onboard'
  | 'indycar.live-timing.index'
  | 'indycarlive.player'

/** The query parameter in which a restored window finds its state, as JSON. */
export const SETUP_WINDOW_STATE_PARAMETER = 'setupWindowState'

export interface SetupWindowEntry {
  readonly id: number
  readonly type: SetupWindowType
  /** Any JSON value of the screen's own choosing. */
  readonly state: unknown
}

/** Where and how a window stands. */
export interface WindowState {
  readonly bounds: Bounds
  readonly isMaximized: boolean
  readonly isFullScreen: boolean
  readonly isAlwaysOnTop: boolean
  readonly displayId: number
  readonly maintainAspectRatio: boolean
}

export interface ListedSetupWindow extends SetupWindowEntry {
  readonly windowState: WindowState
}

export interface SetupDisplay {
  readonly id: number
  readonly label: string
  readonly colorDepth: number
  readonly bounds: Bounds
  readonly workArea: Bounds
  readonly scaleFactor: number
  /** The refresh rate in hertz. */
  readonly displayFrequency: number
  /** In degrees. */
  readonly rotation: number
  readonly touchSupport: string
}

/** The displays and the registered windows at one moment. */
export interface SetupSnapshot {
  readonly displays: readonly SetupDisplay[]
  readonly windows: readonly ListedSetupWindow[]
  readonly version: 1
}

export interface Setup extends SetupSnapshot {
  /** A UUID. */
  readonly id: string
  readonly name: string
  /** In ISO 8601 form, like `updatedAt`. */
  readonly insertedAt: string
  readonly updatedAt: string
}

/** The content that a setup is restored for. A window that needs an absent part is skipped. */
export interface SetupRestoreContext {
  readonly f1?: { readonly sessionInfo?: SyncData }
  readonly f1tv?: { readonly contentId: string; readonly streams: readonly F1TVAdditionalStream[] }
}

export interface SetupManagerRequests {
  [SetupManagerChannel.CLOSE_WINDOWS_OF_TYPE]: (
    types: SetupWindowType | readonly SetupWindowType[],
  ) => void
  [SetupManagerChannel.GET_WINDOW_STATE]: (type: SetupWindowType) => unknown
  [SetupManagerChannel.GET_WINDOWS]: () => readonly ListedSetupWindow[]
  [SetupManagerChannel.REGISTER_WINDOW]: (type: SetupWindowType, state: unknown) => void
  [SetupManagerChannel.REOPEN_WINDOWS_OF_TYPE]: (
    types: SetupWindowType | readonly SetupWindowType[],
    context?: SetupRestoreContext,
  ) => void
  [SetupManagerChannel.UPDATE_STATE]: (type: SetupWindowType, state: unknown) => void
  [SetupManagerChannel.SETUP_GET]: () => SetupSnapshot
  [SetupManagerChannel.SETUP_RESTORE]: (setup: Setup, context: SetupRestoreContext) => void
  [SetupManagerChannel.SETUPS_GET]: () => readonly Setup[]
  /** Answers with the file's path, or with null when there is no file. */
  [SetupManagerChannel.SETUPS_REVEAL_FILE]: () => string | null
  [SetupManagerChannel.SETUPS_WRITE]: (setups: readonly Setup[]) => void
}

export interface SetupManagerEvents {
  [SetupManagerChannel.WINDOWS_CHANGED]: () => void
}
