/*
 * Links each live-timing topic to its file in the archive, and splits the topics by whether they
 * have one. The table is the source: the full list and its two halves are computed from it once,
 * when the module loads, while the compressed topics are named by hand.
 */
import type { LiveTimingTopic } from './state.ts'

/** The archive file of each topic. Derived topics are computed while folding and have none. */
export const topicToFileName: Readonly<Record<LiveTimingTopic, string | undefined>> = {
  ArchiveStatus: 'ArchiveStatus.jsonStream',
  AudioStreams: 'AudioStreams.jsonStream',
  CarData: 'CarData.z.jsonStream',
  ChampionshipPrediction: 'ChampionshipPrediction.jsonStream',
  ContentStreams: 'ContentStreams.jsonStream',
  DriverList: 'DriverList.jsonStream',
  ExtrapolatedClock: 'ExtrapolatedClock.jsonStream',
  Heartbeat: 'Heartbeat.jsonStream',
  LapCount: 'LapCount.jsonStream',
  LapSeries: 'LapSeries.jsonStream',
  PitLaneTimeCollection: 'PitLaneTimeCollection.jsonStream',
  PitStop: 'PitStop.jsonStream',
  Position: 'Position.z.jsonStream',
  RaceControlMessages: 'RaceControlMessages.jsonStream',
  SessionData: 'SessionData.jsonStream',
  SessionInfo: 'SessionInfo.jsonStream',
  SessionStatus: 'SessionStatus.jsonStream',
  TeamRadio: 'TeamRadio.jsonStream',
  TimingAppData: 'TimingAppData.jsonStream',
  TimingData: 'TimingData.jsonStream',
  TimingStats: 'TimingStats.jsonStream',
  TopThree: 'TopThree.jsonStream',
  TrackStatus: 'TrackStatus.jsonStream',
  WeatherData: 'WeatherData.jsonStream',
  WeatherDataSeries: 'WeatherDataSeries.jsonStream',
  DriverTracker: 'DriverTracker.jsonStream',
  LapTimeSeries: undefined,
  PitStopTimeCollection: undefined,
  SegmentGapTimeSeries: undefined,
  SegmentDeltaFIFO: undefined,
}

/**
 * `Object.keys` is typed as plain strings; the cast holds because the `Record` type demands an
 * entry for every topic, `undefined` ones included.
 */
export const liveTimingTopics = Object.keys(topicToFileName) as readonly LiveTimingTopic[]
export const archivedTopics = liveTimingTopics.filter((topic) => topicToFileName[topic])
/**
 * Together with `archivedTopics` this covers every topic exactly once, since both test the same
 * entry; `LapTimeSeries` lands here.
 */
export const derivedTopics = liveTimingTopics.filter((topic) => !topicToFileName[topic])

/** Their changes travel deflated, and reach us later than the moments that they describe. */
export const compressedTopics: readonly LiveTimingTopic[] = ['CarData', 'Position']
