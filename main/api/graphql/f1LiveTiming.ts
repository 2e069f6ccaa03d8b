/*
 * Serves the state and clock of the running F1 live timing under a current and an older name. The
 * query resolvers hand over the active state or clock object, and graphql then reads each topic
 * from it by the field's name. Two topics are reshaped on the way out by resolvers of their own.
 * These build new objects and leave the stored state as it is, since it is shared with whatever
 * else reads it.
 */
import type { F1LiveTimingState } from '../../../shared/liveTiming/state.ts'
import { decodeDriverStatusFlags } from '../../../shared/liveTiming/timingCodes.ts'
import {
  getActiveF1LiveTimingClock,
  getActiveF1LiveTimingState,
} from '../../liveTiming/activeTiming.ts'
import { classifyRaceControlTopic } from '../raceControlTopic.ts'

/**
 * Both state types take their fields from this text, so a topic added here appears in both. The
 * names must equal the members of the state object, because fields without a resolver are looked
 * up by name. As JSONObject is a scalar, a caller gets a topic whole and can't select members
 * inside it.
 */
const STATE_FIELDS = /* GraphQL */ `
  "The status of the live-timing archive (replays)"
  ArchiveStatus: JSONObject
  "The available audio commentary streams"
  AudioStreams: JSONObject
  "Car telemetry: speed, throttle, brake, gear, RPM, DRS"
  CarData: JSONObject
  "Live championship standings where points are awarded"
  ChampionshipPrediction: JSONObject
  "Text commentary and audio commentary streams"
  ContentStreams: JSONObject
  "The participating drivers with basic information"
  DriverList: JSONObject
  "The extrapolated session clock: the time in UTC (Utc), the remaining time and whether it is still extrapolating (Extrapolating)"
  ExtrapolatedClock: JSONObject
  "Heartbeats of the live-timing service"
  Heartbeat: JSONObject
  "The lap count of sessions with a scheduled number of laps"
  LapCount: JSONObject
  "Per lap, each driver's position"
  LapSeries: JSONObject
  "Current or recent pit-stop timing"
  PitLaneTimeCollection: JSONObject
  "GPS positions of the cars and safety cars"
  Position: JSONObject
  "Messages of race control, each with a SubCategory where one is recognised"
  RaceControlMessages: JSONObject
  "Session status series and start times of session parts"
  SessionData: JSONObject
  "Session type, circuit, official names, scheduled start"
  SessionInfo: JSONObject
  "The current session status"
  SessionStatus: JSONObject
  "Team radio captures"
  TeamRadio: JSONObject
  "Tyre stints, grid positions, compounds, best time per tyre, laps per tyre"
  TimingAppData: JSONObject
  "Lap and sector times, gaps and intervals, pit status, speed traps, laps run. On F1LiveTimingState each line also has RVStatus, its Status decoded into booleans"
  TimingData: JSONObject
  "Session statistics: best laps, sectors and speeds"
  TimingStats: JSONObject
  "The top three drivers"
  TopThree: JSONObject
  "The track status (changes with yellow and red flags)"
  TrackStatus: JSONObject
  "The current weather"
  WeatherData: JSONObject
  "The weather history of the session"
  WeatherDataSeries: JSONObject
`

/**
 * The times are BigInt because GraphQL's Int ends at 2147483647, far below today's milliseconds
 * since the epoch. They reach the caller as strings, such as "1700000000000".
 */
const CLOCK_FIELDS = /* GraphQL */ `
  "Whether the clock is paused"
  paused: Boolean!
  "The time on this computer (milliseconds since the epoch) to which trackTime belongs"
  systemTime: BigInt!
  "The time at the track (milliseconds since the epoch) at systemTime"
  trackTime: BigInt!
  "The track time of the first recorded event"
  liveTimingStartTime: BigInt!
`

/**
 * An example of the clock's formula: with trackTime 1000000, systemTime 5000, now 8000 and speed
 * 2, the track time is 1000000 + 3000 × 2 = 1006000.
 */
export const typeDefs = /* GraphQL */ `
  "The topics of the F1 session that live timing shows"
  type F1LiveTimingState { ${STATE_FIELDS} }

  "The older form of F1LiveTimingState, without RVStatus"
  type LiveTimingState { ${STATE_FIELDS} }

  "The track time now is trackTime while the clock is paused, else trackTime + (now - systemTime) × speed. The speed of a replay is in /api/v2/live-timing/clock; live timing runs at 1"
  type F1LiveTimingClock { ${CLOCK_FIELDS} }

  "The older name of F1LiveTimingClock"
  type LiveTimingClock { ${CLOCK_FIELDS} }

  extend type Query {
    "The F1 live-timing state; null while no live timing is running"
    f1LiveTimingState: F1LiveTimingState
    "The F1 live-timing clock; null while no live timing is running"
    f1LiveTimingClock: F1LiveTimingClock
    "The F1 live-timing state"
    liveTimingState: LiveTimingState @deprecated(reason: "Use the f1LiveTimingState field instead")
    "The F1 live-timing clock"
    liveTimingClock: LiveTimingClock @deprecated(reason: "Use the f1LiveTimingClock field instead")
  }
`

/**
 * The older state type has no TimingData resolver, so its lines go out without RVStatus. Both
 * types classify race control messages alike.
 */
export const resolvers = {
  Query: {
    f1LiveTimingState: getActiveF1LiveTimingState,
    f1LiveTimingClock: getActiveF1LiveTimingClock,
    liveTimingState: getActiveF1LiveTimingState,
    liveTimingClock: getActiveF1LiveTimingClock,
  },
  F1LiveTimingState: { RaceControlMessages: resolveRaceControl, TimingData: resolveTimingData },
  LiveTimingState: { RaceControlMessages: resolveRaceControl },
}

/**
 * The first argument is the state that the query resolver returned. A topic that hasn't arrived
 * yet stays undefined, which graphql answers with null.
 */
function resolveRaceControl({ RaceControlMessages: topic }: F1LiveTimingState) {
  return topic && classifyRaceControlTopic(topic)
}

function resolveTimingData({ TimingData: topic }: F1LiveTimingState) {
  // A topic without lines is returned as it is, as there is nothing to decode.
  if (!topic?.Lines) return topic
  // Lines is keyed by driver number. Each line is copied with RVStatus added, and a line without a
  // Status is decoded as 0, that is, with no bit set.
  const lines = Object.entries(topic.Lines).map(([driverNumber, line]) => [
    driverNumber,
    { ...line, RVStatus: decodeDriverStatusFlags(line.Status ?? 0) },
  ])
  // The lines become an object keyed by driver number again, the shape that the older type also
  // returns.
  return { ...topic, Lines: Object.fromEntries(lines) }
}
