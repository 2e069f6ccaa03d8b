/*
 * Types the exchange between pages and the main process about live timing: state by topic, the
 * timing of a driver, the clock and the delay. A page names the topics it wants with a request,
 * and state, driver timing and clock come back as separate events.
 */
import type { ArchiveAccessResult } from '../liveTiming/archiveAccess.ts'
import type { LiveTimingClock } from '../liveTiming/clock.ts'
import type { DriverTiming } from '../liveTiming/driverTiming.ts'
import type { F1LiveTimingState, LiveTimingTopic } from '../liveTiming/state.ts'

/**
 * The last three members are events and the others are requests. `UPDATE_STATE` and
 * `UPDATE_DRIVER_STATE` look alike but run in opposite directions: a page sends the first and
 * hears the second.
 */
export enum LiveTimingChannel {
  CHECK_ARCHIVE_ACCESS = 'livetiming:check-archive-access',
  CLEAR_STATE = 'livetiming:clear-state',
  DELETE_DRIVER_NUMBER = 'livetiming:delete-driver-number',
  GET_CLOCK = 'livetiming:get-clock',
  GET_DELAY = 'livetiming:get-delay',
  SET_CLOCK = 'livetiming:set-clock',
  SET_DELAY = 'livetiming:set-delay',
  SET_DRIVER_NUMBER = 'livetiming:set-driver-number',
  STATUS = 'livetiming:status',
  SUBSCRIBE = 'livetiming:subscribe',
  UNSUBSCRIBE = 'livetiming:unsubscribe',
  UPDATE_STATE = 'livetiming:update-state',
  STATE = 'livetiming:state',
  UPDATE_DRIVER_STATE = 'livetiming:update-driver-state',
  CLOCK = 'livetiming:clock',
}

export interface LiveTimingRequests {
  [LiveTimingChannel.CHECK_ARCHIVE_ACCESS]: () => ArchiveAccessResult
  [LiveTimingChannel.CLEAR_STATE]: () => void
  [LiveTimingChannel.DELETE_DRIVER_NUMBER]: (driverNumber: string) => void
  [LiveTimingChannel.GET_CLOCK]: () => LiveTimingClock | undefined
  /**
   * Zero and `undefined` are different answers, so test for `undefined` rather than for a falsy
   * value.
   */
  [LiveTimingChannel.GET_DELAY]: () => number | undefined
  [LiveTimingChannel.SET_CLOCK]: (clock: LiveTimingClock) => void
  [LiveTimingChannel.SET_DELAY]: (delayMs: number) => void
  [LiveTimingChannel.SET_DRIVER_NUMBER]: (driverNumber: string) => void
  [LiveTimingChannel.STATUS]: () => boolean
  [LiveTimingChannel.SUBSCRIBE]: (topics: readonly LiveTimingTopic[]) => void
  /**
   * Unlike in `SUBSCRIBE`, the topics may be left out, so a handler can't assume a list.
   */
  [LiveTimingChannel.UNSUBSCRIBE]: (topics?: readonly LiveTimingTopic[]) => void
  [LiveTimingChannel.UPDATE_STATE]: (state: F1LiveTimingState | undefined) => void
}

export interface LiveTimingEvents {
  [LiveTimingChannel.STATE]: (topics: F1LiveTimingState) => void
  [LiveTimingChannel.UPDATE_DRIVER_STATE]: (timing: DriverTiming) => void
  [LiveTimingChannel.CLOCK]: (clock: LiveTimingClock) => void
}
