import type { ArchiveAccessResult } from '../liveTiming/archiveAccess.ts'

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
  [LiveTimingChannel.DELETE_DRIVER_NUMBER]: (driverNumber: unknown) => void
  [LiveTimingChannel.GET_CLOCK]: () => unknown
  [LiveTimingChannel.GET_DELAY]: () => unknown
  [LiveTimingChannel.SET_CLOCK]: (clock: unknown) => void
  [LiveTimingChannel.SET_DELAY]: (delay: unknown) => void
  [LiveTimingChannel.SET_DRIVER_NUMBER]: (driverNumber: unknown) => void
  [LiveTimingChannel.STATUS]: () => boolean
  [LiveTimingChannel.SUBSCRIBE]: (topics: unknown) => void
  [LiveTimingChannel.UNSUBSCRIBE]: (topics?: unknown) => void
  [LiveTimingChannel.UPDATE_STATE]: (state: unknown) => void
}

export interface LiveTimingEvents {
  [LiveTimingChannel.STATE]: (state: unknown) => void
  [LiveTimingChannel.UPDATE_DRIVER_STATE]: (state: unknown) => void
}
