import { type FeedList, listEntries } from '../../../../shared/liveTiming/feedList.ts'
import {
  enhanceRaceControlMessage,
  isTrackLimitsLapTimeDeletion,
} from '../../../../shared/liveTiming/raceControl.ts'
import { RaceControlMessageSubCategory as Category } from '../../../../shared/liveTiming/raceControlCategories.ts'
import type { RaceControlMessage } from '../../../../shared/liveTiming/state.ts'

/** What a message says about a lap that it deletes. Race control can leave out any of the details. */
export interface Deletion {
  /** The message's place in the session's list. */
  readonly id: number
  readonly driverNumber: string
  readonly isForTrackLimits: boolean
  readonly time?: string
  readonly lap?: number
  readonly turn?: string
}

export interface TrackLimitsRecord {
  readonly driverNumber: string
  /** By lap; messages can come many laps late. */
  readonly deletions: readonly Deletion[]
  readonly hasWarningFlag: boolean
}

type Messages = FeedList<RaceControlMessage> | undefined

/** The cars that have exceeded track limits, most often first. */
export function getTrackLimitsRecords(messages: Messages): TrackLimitsRecord[] {
  const deletions = getStandingDeletions(messages).filter((deletion) => deletion.isForTrackLimits)
  const flagged = listEntries(messages)
    .filter(isTrackLimitsWarning)
    .flatMap((message) => carOf(message) ?? [])
  return [...new Set([...deletions.map(({ driverNumber }) => driverNumber), ...flagged])]
    .map((driverNumber) => ({
      driverNumber,
      deletions: deletions
        .filter((deletion) => deletion.driverNumber === driverNumber)
        .sort((a, b) => (a.lap ?? Number.MAX_SAFE_INTEGER) - (b.lap ?? Number.MAX_SAFE_INTEGER)),
      hasWarningFlag: flagged.includes(driverNumber),
    }))
    .sort((a, b) => b.deletions.length - a.deletions.length)
}

/** The deletions, for whatever reason, that haven't been taken back. */
export function getStandingDeletions(messages: Messages): Deletion[] {
  let standing: Deletion[] = []
  for (const [id, sent] of listEntries(messages).entries()) {
    // Classifying is slow beside this test, and most messages are about something else.
    if (!/DELETED|DISALLOWED|REINSTATED/i.test(sent.Message ?? '')) continue
    const message = enhanceRaceControlMessage(sent)
    const named = readDeletion(id, message)
    if (!named) continue
    if (message.SubCategory === Category.LapTimeDeleted) standing.push(named)
    if (message.SubCategory === Category.LapTimeReinstated) standing = reinstate(standing, named)
  }
  return standing
}

/** A lap with two offences was deleted twice. A message that names no lap means the car's latest. */
function reinstate(standing: Deletion[], { driverNumber, time, lap }: Deletion): Deletion[] {
  const own = standing.filter((deletion) => deletion.driverNumber === driverNumber)
  const reinstated =
    time || lap
      ? own.filter((deletion) =>
          time && deletion.time ? deletion.time === time : lap && deletion.lap === lap,
        )
      : own.slice(-1)
  return standing.filter((deletion) => !reinstated.includes(deletion))
}

function readDeletion(id: number, message: RaceControlMessage): Deletion | undefined {
  const driverNumber = carOf(message)
  if (!driverNumber) return undefined
  const find = (pattern: RegExp) => pattern.exec(message.Message ?? '')?.[1]
  return {
    id,
    driverNumber,
    isForTrackLimits: isTrackLimitsLapTimeDeletion(message),
    time: find(/TIME (\d[\d:]*\.\d+)/i),
    lap: Number(find(/\bLAP (\d+)\b(?![:.])/i)) || undefined,
    turn: find(/\bTURN (\d+[A-Z]?)\b/i),
  }
}

/** The flag is also shown for other offences, which the message then names. */
function isTrackLimitsWarning({ Message = '' }: RaceControlMessage): boolean {
  return (
    /BLACK AND WHITE/i.test(Message) && (/TRACK LIMITS/i.test(Message) || !Message.includes(' - '))
  )
}

function carOf(message: RaceControlMessage): string | undefined {
  return /\bCAR (\d+)/i.exec(message.Message ?? '')?.[1] ?? message.RacingNumber
}
