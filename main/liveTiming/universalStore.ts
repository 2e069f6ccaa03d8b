/*
 * Holds the latest state, delay and clock of each series and pushes them to the windows that
 * subscribe. A setter stores its value before it publishes, because the publishing functions read
 * from the maps. Subscriptions are kept by series and then by window, as a list of key selections
 * that are merged into one message per window. When a window subscribes, unsubscribes or goes
 * away, the count listeners hear how many windows remain, so a producer can start and stop with
 * demand.
 */
import type { BrowserWindow } from 'electron'
import {
  UniversalLiveTimingChannel as Channel,
  universalLiveTimingPublishChannel,
  universalLiveTimingPublishClockChannel,
  universalLiveTimingPublishDelayChannel,
} from '../../shared/ipc/universalLiveTiming.ts'
import type { SeriesClock } from '../../shared/liveTiming/clock.ts'
import { isDeepEqual, pickKeys } from '../../shared/records.ts'
import { joinRemovers, type Remover } from '../../shared/remover.ts'
import { sendToWindow } from '../ipc/events.ts'
import { PageRegistry } from '../ipc/PageRegistry.ts'
import { type Caller, handleRequest, requireCallerWindow } from '../ipc/requests.ts'

/** The top-level keys of the state that a subscription wants; absent for the whole state. */
type Keys = readonly string[] | undefined
type SubscriberCountListener = (series: string, count: number) => void

const NO_WINDOW = 'Calling browser window not found'

const states = new Map<string, object>()
const delays = new Map<string, number>()
const clocks = new Map<string, SeriesClock | undefined>()
/** By series. A page may subscribe several times, once for each of its widgets. */
const subscribers = new Map<string, PageRegistry<readonly Keys[]>>()
const countListeners = new Set<SubscriberCountListener>()

export function getUniversalLiveTiming(series: string): object | undefined {
  return states.get(series)
}

export function getUniversalLiveTimingDelay(series: string): number | undefined {
  return delays.get(series)
}

export function getUniversalLiveTimingClock(series: string): SeriesClock | undefined {
  return clocks.get(series)
}

/** With `changedKeys`, subscriptions that want none of them aren't told. */
export function setUniversalLiveTiming(series: string, state: object, changedKeys?: Keys): void {
  states.set(series, state)
  // A subscription to the whole state is always concerned, and so is each one when the setter
  // names no changed keys. Otherwise one shared key is enough: `['session']` isn't told of a
  // change to `['positions']`.
  const isConcerned = (keys: Keys) =>
    !keys || !changedKeys || keys.some((key) => changedKeys.includes(key))

  for (const [target, subscriptions] of subscribersOf(series).entries()) {
    // Only the concerned subscriptions shape the message. A window with one for the session and
    // one for the positions gets just the positions when only those changed.
    const concerned = subscriptions.filter(isConcerned)
    if (concerned.length > 0) publishState(target, series, concerned)
  }
}

export function setUniversalLiveTimingDelay(series: string, delayMs: number): void {
  delays.set(series, delayMs)
  // Delay and clock go to every window that follows the series, whatever keys it asked for.
  for (const [target] of subscribersOf(series).entries()) publishDelay(target, series)
}

export function setUniversalLiveTimingClock(series: string, clock: SeriesClock | undefined): void {
  clocks.set(series, clock)
  for (const [target] of subscribersOf(series).entries()) publishClock(target, series)
}

/** How many windows follow a series. */
export function getUniversalLiveTimingSubscriberCount(series: string): number {
  return subscribersOf(series).size
}

/** Lets a producer work only while somebody watches. */
export function onUniversalLiveTimingSubscribersChanged(
  listener: SubscriberCountListener,
): Remover {
  // The listener isn't called with the present count, only at the next change. A producer that
  // starts late can ask for the count itself.
  countListeners.add(listener)
  return () => void countListeners.delete(listener)
}

export function registerUniversalLiveTimingIPCHandlers(): Remover {
  return joinRemovers(
    handleRequest(Channel.GET, (_, series) => getUniversalLiveTiming(series)),
    handleRequest(Channel.SET, (_, ...args) => setUniversalLiveTiming(...args)),
    handleRequest(Channel.GET_DELAY, (_, series) => getUniversalLiveTimingDelay(series)),
    handleRequest(Channel.SET_DELAY, (_, ...args) => setUniversalLiveTimingDelay(...args)),
    handleRequest(Channel.GET_CLOCK, (_, series) => getUniversalLiveTimingClock(series)),
    handleRequest(Channel.SET_CLOCK, (_, ...args) => setUniversalLiveTimingClock(...args)),
    handleRequest(Channel.SUBSCRIBE, handleSubscribe),
    handleRequest(Channel.UNSUBSCRIBE, handleUnsubscribe),
  )
}

function handleSubscribe(caller: Caller, series: string, keys?: Keys): void {
  const target = requireCallerWindow(caller, NO_WINDOW)
  const pages = subscribersOf(series)
  // Equal keys are added again rather than merged, so that one widget's leaving doesn't end the
  // subscription of another.
  const subscriptions = [...(pages.get(target) ?? []), keys]
  pages.set(target, subscriptions)
  // Comes before the first message, so a state that a listener sets synchronously is already in
  // it.
  tellSubscriberCount(series)

  // A subscription without keys takes whatever its window hears for the whole state.
  publishState(target, series, subscriptions.includes(undefined) ? subscriptions : [keys])
  // Sent even when nothing has been set yet, in which case the value is undefined.
  publishDelay(target, series)
  publishClock(target, series)
}

function handleUnsubscribe(caller: Caller, series: string, keys?: Keys): void {
  const target = requireCallerWindow(caller, NO_WINDOW)
  const pages = subscribersOf(series)
  const subscriptions = pages.get(target) ?? []
  // Keys arrive over IPC as new arrays, so they are compared by content. Only the first match is
  // removed; without a match the index is -1 and the filter keeps everything.
  const index = subscriptions.findIndex((subscribed) => isDeepEqual(subscribed, keys))
  const remaining = subscriptions.filter((_, position) => position !== index)

  // A window with an empty list would still count as a subscriber, so its entry is deleted
  // instead.
  if (remaining.length > 0) pages.set(target, remaining)
  else pages.delete(target)
  // The registry's callback covers only pages that go away, so an unsubscribe has to report the
  // count itself.
  tellSubscriberCount(series)
}

function subscribersOf(series: string): PageRegistry<readonly Keys[]> {
  // The registry is created on first use, even when a setter or a count is what asks for it, and
  // then kept for the series. Its callback reports the new count when a page closes or reloads.
  const pages = subscribers.get(series) ?? new PageRegistry(() => tellSubscriberCount(series))
  subscribers.set(series, pages)
  return pages
}

/** One message serves all the given subscriptions of a window. */
function publishState(target: BrowserWindow, series: string, subscriptions: readonly Keys[]): void {
  // For a state with `session` and `positions`, the subscriptions `['session']` and `['weather']`
  // give the session and an undefined `weather`. If one of them wants everything, the whole state
  // is laid over that. While the series has no state, the message goes out with undefined.
  const state = states.get(series) as Record<string, unknown> | undefined
  const namedKeys = subscriptions.flatMap((keys) => keys ?? [])
  const wantsAll = subscriptions.includes(undefined)
  // A named key that the state lacks goes out without a value, which clears it in the page.
  const payload = state && { ...pickKeys(state, namedKeys), ...(wantsAll && state) }
  sendToWindow(target, universalLiveTimingPublishChannel(series), payload)
}

function publishDelay(target: BrowserWindow, series: string): void {
  sendToWindow(target, universalLiveTimingPublishDelayChannel(series), delays.get(series))
}

function publishClock(target: BrowserWindow, series: string): void {
  sendToWindow(target, universalLiveTimingPublishClockChannel(series), clocks.get(series))
}

function tellSubscriberCount(series: string): void {
  // Goes through a copy, so a listener that adds or removes listeners doesn't alter the round in
  // progress.
  for (const listener of [...countListeners]) {
    // A failing listener is logged and must not keep the others from hearing the count, nor break
    // off the subscribe or unsubscribe that led here.
    try {
      listener(series, getUniversalLiveTimingSubscriberCount(series))
    } catch (error) {
      console.error('universal-lt subscriber listener failed', error)
    }
  }
}
