// What each kind of subscription makes of a series' events.

import type {
  DriverStateMessage,
  SeriesEvent,
  SubscriptionEvent,
} from '../../../shared/ipc/ltEngine.ts'
import {
  type DriverTimingCore,
  getDriverTimingCore,
  getOverallFastestLapTime,
  sliceDriverCarData,
} from '../../../shared/liveTiming/driverTiming.ts'
import {
  type FeedEvent,
  type LookaheadRequest,
  NO_FEED_STATUS,
} from '../../../shared/liveTiming/engineProtocol.ts'
import type { EngineView } from '../../../shared/liveTiming/engineView.ts'
import type {
  CarData,
  F1LiveTimingState,
  LiveTimingTopic,
} from '../../../shared/liveTiming/state.ts'
import { isDeepEqual, pickKeys } from '../../../shared/records.ts'

export interface Subscription {
  /** What it hears at once. */
  greet(held: EngineView): SubscriptionEvent[]
  /** What it hears of an event, which `held` already includes. */
  follow(event: SeriesEvent, held: EngineView): SubscriptionEvent | undefined
}

type Slice = Extract<FeedEvent, { type: 'slice' }>

export type SliceTrimmer = (slice: Slice) => Slice

const DRIVER_TIMING_TOPICS: ReadonlySet<LiveTimingTopic> = new Set([
  'DriverList',
  'TimingData',
  'TimingAppData',
  'TimingStats',
  'SessionInfo',
  'PitStopTimeCollection',
])

// Every driver's window asks for the same one.
const fastestLapByState = new WeakMap<F1LiveTimingState, string | undefined>()

/** The series' events, cut to `topics` (absent: all). */
export function subscribeToState(
  series: string,
  topics: readonly LiveTimingTopic[] | undefined,
): Subscription {
  let sentEpoch: number | undefined

  function cutSnapshot(epoch: number, whole: F1LiveTimingState): SeriesEvent | undefined {
    const present = topics?.filter((topic) => topic in whole)
    // A new epoch goes out even when empty: the page must drop its old state to take the next deltas.
    if (present?.length === 0 && epoch === sentEpoch) return undefined
    sentEpoch = epoch
    return { type: 'snapshot', series, epoch, state: present ? pickKeys(whole, present) : whole }
  }

  return {
    greet({ epoch, state, clock, legacyClock, delay, status = NO_FEED_STATUS, progress }) {
      const events: (SeriesEvent | undefined)[] = [
        cutSnapshot(epoch, state),
        { type: 'clock', series, clock, legacyClock },
        { type: 'delay', series, delayMs: delay },
        { type: 'status', series, status },
        progress && { type: 'load-progress', series, ...progress },
      ]
      return events.filter((event) => event !== undefined)
    },
    follow(event) {
      if (!topics) return event
      if (event.type === 'snapshot') return cutSnapshot(event.epoch, event.state)
      if (event.type !== 'delta') return event
      const patches = event.patches.filter(({ topic }) => topics.includes(topic))
      return patches.length > 0 ? { ...event, patches } : undefined
    },
  }
}

/** One driver's timing and car data, whenever either has changed. */
export function subscribeToDriver(series: string, driverNumber: string): Subscription {
  let timing: DriverTimingCore | undefined
  let sentCarData: CarData | undefined

  function readTiming(state: F1LiveTimingState): DriverTimingCore | undefined {
    return getDriverTimingCore(state, fastestLapOf(state), driverNumber)
  }

  function report(state: F1LiveTimingState, next = readTiming(state)): DriverStateMessage {
    timing = next
    sentCarData = state.CarData
    const carData = timing ? sliceDriverCarData(state.CarData, driverNumber) : []
    return { type: 'driver-state', series, driverNumber, timing, carData }
  }

  return {
    greet: ({ state }) => [report(state)],
    follow(event, { state }) {
      if (event.type === 'snapshot') return report(state)
      if (event.type !== 'delta') return undefined
      const touchesTiming = event.patches.some(({ topic }) => DRIVER_TIMING_TOPICS.has(topic))
      const next = touchesTiming ? readTiming(state) : timing
      const isSent = state.CarData === sentCarData && isDeepEqual(next, timing)
      return next && !isSent ? report(state, next) : undefined
    },
  }
}

/**
 * Cuts slices to what one window asked for. The engine serves the union of all requests and sends
 * each patch once, so those that come too early for this window wait here for their turn.
 */
export function createSliceTrimmer({ windowMs, topics }: LookaheadRequest): SliceTrimmer {
  let waiting: Pick<Slice, 'epoch' | 'patches'> | undefined

  return (slice) => {
    // As in the page, a slice replaces all that is held from its first patch's time on.
    const firstTs = slice.patches[0]?.ts ?? Infinity
    const held = waiting?.epoch === slice.epoch ? waiting.patches : []
    const wanted = [
      ...held.filter(({ ts }) => ts > slice.playheadTs && ts < firstTs),
      ...slice.patches.filter(({ topic }) => topics.includes(topic)),
    ]
    const limitTs = slice.playheadTs + windowMs
    waiting = { epoch: slice.epoch, patches: wanted.filter(({ ts }) => ts > limitTs) }
    return {
      ...slice,
      horizonTs: Math.min(slice.horizonTs, limitTs),
      patches: wanted.filter(({ ts }) => ts <= limitTs),
    }
  }
}

function fastestLapOf(state: F1LiveTimingState): string | undefined {
  if (!fastestLapByState.has(state)) fastestLapByState.set(state, getOverallFastestLapTime(state))
  return fastestLapByState.get(state)
}
