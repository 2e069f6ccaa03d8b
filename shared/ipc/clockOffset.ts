/**
 * Pairs a request for the current offset with an event that carries a changed one in milliseconds.
 */
export enum ClockOffsetChannel {
  CHANGE = 'clock-offset:change',
  GET = 'clock-offset:get',
}

export interface ClockOffsetRequests {
  [ClockOffsetChannel.GET]: () => number
}

export interface ClockOffsetEvents {
  [ClockOffsetChannel.CHANGE]: (offsetMs: number) => void
}
