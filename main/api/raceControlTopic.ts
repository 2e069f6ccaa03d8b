import { listEntries } from '../../shared/liveTiming/feedList.ts'
import { enhanceRaceControlMessage } from '../../shared/liveTiming/raceControl.ts'
import type { RaceControlMessages } from '../../shared/liveTiming/state.ts'

/** The topic with its messages classified, as a list without gaps. */
export function classifyRaceControlTopic(topic: RaceControlMessages) {
  return { ...topic, Messages: listEntries(topic.Messages).map(enhanceRaceControlMessage) }
}
