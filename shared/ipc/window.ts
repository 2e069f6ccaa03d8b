/**
 * Names the requests about a window's full-screen state, its moving and whether it is alone, and
 * types their answers.
 */
export enum WindowChannel {
  IS_ALONE = 'window:is-alone',
  IS_FULL_SCREEN = 'window:is-full-screen',
  SET_FULL_SCREEN = 'window:set-full-screen',
  TOGGLE_FULL_SCREEN = 'window:toggle-full-screen',
  START_MOVING = 'window:start-moving',
  STOP_MOVING = 'window:stop-moving',
}

export interface WindowRequests {
  /** Whether no other window is open. */
  [WindowChannel.IS_ALONE]: () => boolean
  [WindowChannel.IS_FULL_SCREEN]: () => boolean
  [WindowChannel.SET_FULL_SCREEN]: (isFullScreen: boolean) => boolean
  /**
   * This takes no target, so a caller that needs a certain state uses `SET_FULL_SCREEN`.
   */
  [WindowChannel.TOGGLE_FULL_SCREEN]: () => boolean
  [WindowChannel.START_MOVING]: () => void
  [WindowChannel.STOP_MOVING]: () => void
}
