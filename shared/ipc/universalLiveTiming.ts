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
  [UniversalLiveTimingChannel.GET]: (series: string) => unknown
  [UniversalLiveTimingChannel.SET]: (
    series: string,
    state: unknown,
    changedKeys?: readonly string[],
  ) => void
  [UniversalLiveTimingChannel.GET_DELAY]: (series: string) => unknown
  [UniversalLiveTimingChannel.SET_DELAY]: (series: string, delay: unknown) => void
  [UniversalLiveTimingChannel.GET_CLOCK]: (series: string) => unknown
  [UniversalLiveTimingChannel.SET_CLOCK]: (series: string, clock: unknown) => void
  [UniversalLiveTimingChannel.SUBSCRIBE]: (series: string, keys?: readonly string[]) => void
  [UniversalLiveTimingChannel.UNSUBSCRIBE]: (series: string, keys?: readonly string[]) => void
}

export interface UniversalLiveTimingEvents {
  [channel: `universal-lt:publish:${string}`]: (value: unknown) => void
}
