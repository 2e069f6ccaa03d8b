/*
 * Sets the contract for live timing that is kept per series: state, delay and clock can each be
 * read and set, and a subscription may name keys. Series are free strings, so the channels that
 * publish their values can't be listed in the enum. Three functions build those names instead, and
 * the sender and the listener must use the same one to meet.
 */
import type { SeriesClock } from '../liveTiming/clock.ts'

export enum UniversalLiveTimingChannel {
  GET = 'universal-lt:get',
  SET = 'universal-lt:set',
  GET_DELAY = 'universal-lt:get-delay',
  SET_DELAY = 'universal-lt:set-delay',
  GET_CLOCK = 'universal-lt:get-clock',
  SET_CLOCK = 'universal-lt:set-clock',
  SUBSCRIBE = 'universal-lt:subscribe',
  UNSUBSCRIBE = 'universal-lt:unsubscribe',
}

export interface UniversalLiveTimingRequests {
  [UniversalLiveTimingChannel.GET]: (series: string) => object | undefined
  [UniversalLiveTimingChannel.SET]: (
    series: string,
    state: object,
    changedKeys?: readonly string[],
  ) => void
  [UniversalLiveTimingChannel.GET_DELAY]: (series: string) => number | undefined
  /**
   * The delay is in milliseconds.
   */
  [UniversalLiveTimingChannel.SET_DELAY]: (series: string, delayMs: number) => void
  [UniversalLiveTimingChannel.GET_CLOCK]: (series: string) => SeriesClock | undefined
  [UniversalLiveTimingChannel.SET_CLOCK]: (series: string, clock: SeriesClock) => void
  [UniversalLiveTimingChannel.SUBSCRIBE]: (series: string, keys?: readonly string[]) => void
  [UniversalLiveTimingChannel.UNSUBSCRIBE]: (series: string, keys?: readonly string[]) => void
}

type PublishChannel = `universal-lt:publish:${string}`

/** A series' name could end like a delay or clock channel, so the channel's type can't tell the value's. */
export interface UniversalLiveTimingEvents {
  /**
   * The signature covers every name with the publish prefix, so a listener has to narrow the value
   * itself.
   */
  [channel: PublishChannel]: (value: unknown) => void
}

export function universalLiveTimingPublishChannel(series: string): PublishChannel {
  return `universal-lt:publish:${series}`
}

export function universalLiveTimingPublishDelayChannel(series: string): PublishChannel {
  // For the series `f1` this gives `universal-lt:publish:f1:delay`.
  return `${universalLiveTimingPublishChannel(series)}:delay`
}

export function universalLiveTimingPublishClockChannel(series: string): PublishChannel {
  return `${universalLiveTimingPublishChannel(series)}:clock`
}
