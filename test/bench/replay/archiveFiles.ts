import { createCalendar } from '../../../weekend/session/calendar.ts'
import { TOPICS } from '../../../weekend/session/feed/messages.ts'
import { fileNameOf, Recording } from '../../../weekend/timing/recording.ts'

/** The bytes of the weekend's full-length recorded race, by file name. */
export async function readRecordedRace(): Promise<Map<string, Uint8Array>> {
  const recording = new Recording(createCalendar('race', Date.now()).recordedRace)
  const files = TOPICS.map(
    async (topic) => [fileNameOf(topic), await recording.getFile(topic)] as const,
  )
  return new Map(await Promise.all(files))
}
