/*
 * Connects the live timing request channels to the functions that answer them, and returns one
 * remover for the whole set. Requests that concern a particular window go through
 * `forCallerWindow`, which finds the window from the sender and puts it in front of the page's
 * arguments. The others ignore the caller and read or change values that all pages share.
 */
import { BrowserWindow } from 'electron'
import { LiveTimingChannel } from '../../shared/ipc/liveTiming.ts'
import { joinRemovers, type Remover } from '../../shared/remover.ts'
import { type Caller, handleRequest } from '../ipc/requests.ts'
import { isF1LiveTimingAvailable } from './activeTiming.ts'
import { checkArchiveAccess } from './archiveAccessCheck.ts'
import {
  clearRelayState,
  followDriver,
  liveTimingClock,
  liveTimingDelay,
  releaseDriver,
  setRelayClock,
  setRelayDelay,
  subscribeToTopics,
  unsubscribeFromTopics,
  updateRelayState,
} from './legacyRelay.ts'

export function registerLiveTimingIPCHandlers(): Remover {
  // The clock and the delay are read inside arrow functions because the relay reassigns those
  // exports. Passing their values here would fix them as they were at registration.
  return joinRemovers(
    handleRequest(LiveTimingChannel.STATUS, isF1LiveTimingAvailable),
    handleRequest(LiveTimingChannel.SET_DRIVER_NUMBER, forCallerWindow(followDriver)),
    handleRequest(LiveTimingChannel.DELETE_DRIVER_NUMBER, (_, number) => releaseDriver(number)),
    handleRequest(LiveTimingChannel.UPDATE_STATE, (_, state) => {
      // An absent state leaves the last one in place; emptying it has a channel of its own.
      if (state) updateRelayState(state)
    }),
    handleRequest(LiveTimingChannel.CLEAR_STATE, clearRelayState),
    handleRequest(LiveTimingChannel.SUBSCRIBE, forCallerWindow(subscribeToTopics)),
    handleRequest(LiveTimingChannel.UNSUBSCRIBE, forCallerWindow(unsubscribeFromTopics)),
    handleRequest(LiveTimingChannel.SET_CLOCK, (_, clock) => setRelayClock(clock)),
    handleRequest(LiveTimingChannel.GET_CLOCK, () => liveTimingClock),
    handleRequest(LiveTimingChannel.SET_DELAY, (_, delayMs) => setRelayDelay(delayMs)),
    handleRequest(LiveTimingChannel.GET_DELAY, () => liveTimingDelay),
    handleRequest(LiveTimingChannel.CHECK_ARCHIVE_ACCESS, () => checkArchiveAccess()),
  )
}

/** A page without a window is ignored. */
function forCallerWindow<Args extends unknown[]>(
  handler: (target: BrowserWindow, ...args: Args) => void,
) {
  return ({ sender }: Caller, ...args: Args): void => {
    const target = BrowserWindow.fromWebContents(sender)
    if (target) handler(target, ...args)
  }
}
