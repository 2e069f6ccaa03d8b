import type { Bounds } from '../players/windowGeometry.ts'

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

type LiveTimingPanel =
  | 'championship-predictions'
  | 'circle-of-doom'
  | 'driver-of-the-day'
  | 'investigations'
  | 'lap-chart'
  | 'lap-time-chart'
  | 'lap-time-series'
  | 'race-control'
  | 'race-trace'
  | 'radio-transcriptions'
  | 'sectors-leaderboard'
  | 'speedtrap-leaderboard'
  | 'team-radio'
  | 'telemetry-comparison'
  | 'track-limits'
  | 'track-map'
  | 'tyre-stints'

/** The kinds of window that a setup can hold. */
export type SetupWindowType =
  | 'f1tv.player'
  | `f1.live-timing.${'index' | LiveTimingPanel}`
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

export interface SetupManagerRequests {
  [SetupManagerChannel.CLOSE_WINDOWS_OF_TYPE]: (
    types: SetupWindowType | readonly SetupWindowType[],
  ) => void
  [SetupManagerChannel.GET_WINDOW_STATE]: (type: SetupWindowType) => unknown
  [SetupManagerChannel.GET_WINDOWS]: () => readonly ListedSetupWindow[]
  [SetupManagerChannel.REGISTER_WINDOW]: (type: SetupWindowType, state: unknown) => void
  [SetupManagerChannel.REOPEN_WINDOWS_OF_TYPE]: (
    types: SetupWindowType | readonly SetupWindowType[],
    options?: unknown,
  ) => void
  [SetupManagerChannel.UPDATE_STATE]: (type: SetupWindowType, state: unknown) => void
  [SetupManagerChannel.SETUP_GET]: () => unknown
  [SetupManagerChannel.SETUP_RESTORE]: (setup: unknown, options?: unknown) => void
  [SetupManagerChannel.SETUPS_GET]: () => unknown
  [SetupManagerChannel.SETUPS_REVEAL_FILE]: () => void
  [SetupManagerChannel.SETUPS_WRITE]: (setups: unknown) => void
}

export interface SetupManagerEvents {
  [SetupManagerChannel.WINDOWS_CHANGED]: () => void
}
