/*
 * Answers the read-only requests for live timing, from the state, clock and fuse events held in
 * memory. Each handler checks the request first, then reads the current value, and throws an
 * APIError where something is missing. Topic names are checked against the shared list before they
 * are used as keys of the state. Version 1 serves one topic and rewrites the race control
 * categories, while version 2 serves one or several as they are stored.
 */
import type { RequestHandler } from 'express'
import { effectiveRaceControlCategory } from '../../../shared/liveTiming/raceControl.ts'
import { summarizeRelayFuseEvents } from '../../../shared/liveTiming/relay.ts'
import type { LiveTimingTopic, RaceControlMessages } from '../../../shared/liveTiming/state.ts'
import { liveTimingTopics } from '../../../shared/liveTiming/topics.ts'
import { pickKeys } from '../../../shared/records.ts'
import {
  getActiveF1LiveTimingClock,
  getActiveF1LiveTimingState,
} from '../../liveTiming/activeTiming.ts'
import { getRelayFuseEvents } from '../../liveTiming/relayFuseEvents.ts'
import { classifyRaceControlTopic } from '../raceControlTopic.ts'
import { APIError, jsonRoute } from './answers.ts'
import { formatLapTimeTable } from './lapTimeTable.ts'

/**
 * The answer is text, so this handler doesn't go through jsonRoute. It throws synchronously, which
 * Express hands to its error handler.
 */
export const getLiveTimingLapTimeSeriesAsCSV: RequestHandler = (request, response) => {
  const state = getActiveF1LiveTimingState()
  if (!state?.LapTimeSeries || !state.TimingAppData || !state.DriverList) {
    const message = 'No data found, do you have live timing running and have laps been set?'
    throw new APIError(message, 404)
  }
  // Only the exact text "false" drops the header. Without the parameter, or with "0", it is sent.
  response.type('csv').send(formatLapTimeTable(state, request.query.includeHeader !== 'false'))
}

/**
 * The name is checked before the state is read, so a wrong one gets the list of topics even when
 * no live timing is running.
 */
export const getLiveTimingTopicV1 = jsonRoute<{ topic?: string }>(({ params: { topic } }) => {
  if (!topic) throw new APIError('Missing topic', 400)
  if (!isTopic(topic)) throw invalidTopicError(topic)
  const state = requireData(getActiveF1LiveTimingState())
  return topic === 'RaceControlMessages'
    ? withEffectiveCategories(requireData(state[topic]))
    : requireData(state[topic])
})

/** One name is answered with the topic's value, several with an object, even without a state. */
export const getLiveTimingTopics = jsonRoute<{ topic?: string }>(({ params }) => {
  if (!params.topic) throw new APIError('Missing topic(s)', 400)
  const topics = params.topic.split(',')
  if (!topics.every(isTopic)) throw invalidTopicError(topics)
  const values = pickKeys(getActiveF1LiveTimingState() ?? {}, topics)
  // The count is that of the names asked for, so naming one topic twice still gives an object. A
  // single topic without a value is a 404, whereas several never fail for lack of data.
  return topics.length === 1 ? requireData(Object.values(values)[0]) : values
})

export const getLiveTimingIndex = jsonRoute(() => requireData(getActiveF1LiveTimingState()))

export const getLiveTimingClock = jsonRoute(() => requireData(getActiveF1LiveTimingClock()))

export const getRelayFuseTelemetry = jsonRoute(() => {
  const events = getRelayFuseEvents()
  // Both fields come from the same read, so the summary describes exactly the events listed beside
  // it.
  return { summary: summarizeRelayFuseEvents(events), events }
})

/** Callers of version 1 expect our finer category in `Category`. */
function withEffectiveCategories(topic: RaceControlMessages) {
  const classified = classifyRaceControlTopic(topic)
  // Category has to follow the spread, or the message's own value would replace it. Each message
  // is a new object, so the classified ones keep their category for OriginalCategory.
  const Messages = classified.Messages.map((message) => ({
    ...message,
    Category: effectiveRaceControlCategory(message),
    OriginalCategory: message.Category,
  }))
  return { ...classified, Messages }
}

function isTopic(name: string): name is LiveTimingTopic {
  // The cast widens the list, because includes would otherwise accept only names already known to
  // be topics.
  return (liveTimingTopics as readonly string[]).includes(name)
}

/**
 * The request is quoted as JSON, so a single name shows as "x" and a list as ["x","y"].
 */
function invalidTopicError(requested: string | readonly string[]): APIError {
  const possible = liveTimingTopics.join(', ')
  const message = `Invalid topic, got ${JSON.stringify(requested)}, possible topics are: ${possible}`
  return new APIError(message, 404)
}

/**
 * Any falsy value counts as missing, but an empty object or array passes.
 */
function requireData<Value>(value: Value | undefined): Value {
  if (!value) throw new APIError('No data found, do you have live timing running?', 404)
  return value
}
