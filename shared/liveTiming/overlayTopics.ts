import type { LiveTimingTopic } from './state.ts'

/** What every screen of the stream overlay asks the local API for. */
export const overlayLiveTimingTopics: readonly LiveTimingTopic[] = [
  'ExtrapolatedClock',
  'SessionInfo',
  'SessionData',
  'SessionStatus',
  'TrackStatus',
  'LapCount',
  'TimingData',
  'TimingStats',
  'TimingAppData',
  'DriverList',
  'CarData',
]
