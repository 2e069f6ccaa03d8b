// What windows and the local API read while `experimentalLiveTimingEngine` is off: the last F1
// state, clock and delay that the engine host or a page has handed in.

import type { BrowserWindow } from 'electron'
import { LiveTimingChannel } from '../../shared/ipc/liveTiming.ts'
import type { LiveTimingClock } from '../../shared/liveTiming/clock.ts'
import {
  getDriverTiming,
  getOverallFastestLapTime,
  hasDriverTimingTopics,
} from '../../shared/liveTiming/driverTiming.ts'
import type { F1LiveTimingState, LiveTimingTopic } from '../../shared/liveTiming/state.ts'
import { isDeepEqual, pickKeys } from '../../shared/records.ts'
import { sendToWindow } from '../ipc/events.ts'
import { PageRegistry } from '../ipc/PageRegistry.ts'

type Topics = readonly LiveTimingTopic[]

export let liveTimingState: F1LiveTimingState | undefined
export let liveTimingClock: LiveTimingClock | undefined
export let liveTimingDelay: number | undefined

const liveTimingSubscribers = new PageRegistry<Topics>()
/** The racing number that each on-board window follows. No two follow the same. */
const obcSubscribers = new PageRegistry<string>((driverNumber) =>
  console.debug(`Unregistered ${driverNumber}`),
)

export function updateRelayState(state: F1LiveTimingState): void {
  const previous = liveTimingState
  liveTimingState = state
  // The host's states share their unchanged topics, so this rarely has to look inside one.
  const hasChanged = (topic: LiveTimingTopic) =>
    topic in state && !isDeepEqual(previous?.[topic], state[topic])

  for (const [target, topics] of liveTimingSubscribers.entries()) {
    const changed = topics.filter(hasChanged)
    if (changed.length > 0) sendToWindow(target, LiveTimingChannel.STATE, getPartialState(changed))
  }
  sendDriverViews(obcSubscribers.entries())
}

export function clearRelayState(): void {
  liveTimingState = undefined
}

export function setRelayClock(clock: LiveTimingClock | undefined): void {
  liveTimingClock = clock
}

export function setRelayDelay(delayMs: number | undefined): void {
  liveTimingDelay = delayMs
}

export function subscribeToTopics(target: BrowserWindow, topics: Topics): void {
  const subscribed = liveTimingSubscribers.get(target) ?? []
  liveTimingSubscribers.set(target, [...new Set([...subscribed, ...topics])])
  sendToWindow(target, LiveTimingChannel.STATE, getPartialState(topics))
}

/** Without `topics`, from all of them. */
export function unsubscribeFromTopics(target: BrowserWindow, topics?: Topics): void {
  const subscribed = liveTimingSubscribers.get(target) ?? []
  const remaining = subscribed.filter((topic) => topics && !topics.includes(topic))
  if (remaining.length > 0) liveTimingSubscribers.set(target, remaining)
  else liveTimingSubscribers.delete(target)
}

/** The window gives up the driver it had, and takes this one over from any other window. */
export function followDriver(target: BrowserWindow, driverNumber: string): void {
  releaseDriver(driverNumber)
  obcSubscribers.set(target, driverNumber)
  sendDriverViews([[target, driverNumber]])
}

export function releaseDriver(driverNumber: string): void {
  for (const [target, followed] of obcSubscribers.entries()) {
    if (followed === driverNumber) obcSubscribers.delete(target)
  }
}

function getPartialState(topics: Topics): F1LiveTimingState {
  return pickKeys(liveTimingState ?? {}, topics)
}

function sendDriverViews(followers: readonly [BrowserWindow, string][]): void {
  const state = liveTimingState
  if (followers.length === 0 || !state || !hasDriverTimingTopics(state)) return
  const fastestLapTime = getOverallFastestLapTime(state)
  for (const [target, driverNumber] of followers) {
    const timing = getDriverTiming(state, fastestLapTime, driverNumber)
    sendToWindow(target, LiveTimingChannel.UPDATE_DRIVER_STATE, timing)
  }
}
