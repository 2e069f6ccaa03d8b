import type { F1TVAdditionalStream, F1TVContentContainer } from '../f1tv/contentModel.ts'
import { AdditionalStreamType } from '../f1tv/enumerations.ts'
import { type DriverData, SessionKind, type StreamData } from './records.ts'

/** The first pattern that matches a session's title gives its kind. */
const SESSION_PATTERNS: readonly (readonly [RegExp, SessionKind])[] = [
  [/^((f2|f3|supercup) )?practice$|practice 1/i, SessionKind.PRACTICE_1],
  [/practice 2/i, SessionKind.PRACTICE_2],
  [/practice 3/i, SessionKind.PRACTICE_3],
  [/sprint qualifying/i, SessionKind.SPRINT_SHOOTOUT],
  [/sprint/i, SessionKind.SPRINT],
  [/qualifying/i, SessionKind.QUALIFYING],
  [/race/i, SessionKind.RACE],
]

/** The keys are empty for a video that belongs to no session. */
export function buildStreamData(
  { title, channelId, type }: F1TVAdditionalStream,
  contentId: string,
  contentDetails: F1TVContentContainer | undefined,
  manifestV2: boolean,
): StreamData {
  const metadata = contentDetails?.metadata
  return {
    manifestV2,
    title,
    contentId,
    meetingKey: String(metadata?.meetingKey ?? ''),
    sessionKey: String(metadata?.emfAttributes?.MeetingSessionKey ?? ''),
    channelId,
    type,
    sessionType: getSessionKind(metadata?.title ?? metadata?.titleBrief ?? ''),
  }
}

/** Returns `undefined` for a stream that isn't an on-board camera. */
export function getObcDriverInfo(stream: F1TVAdditionalStream | undefined): DriverData | undefined {
  if (stream?.type !== AdditionalStreamType.Obc) return undefined
  return {
    driverNumber: stream.racingNumber ?? 0,
    firstName: stream.driverFirstName ?? '',
    lastName: stream.driverLastName ?? '',
    teamName: stream.teamName ?? '',
    tla: stream.title,
  }
}

export function getSessionKind(title: string): SessionKind {
  return SESSION_PATTERNS.find(([pattern]) => pattern.test(title))?.[1] ?? SessionKind.UNKNOWN
}

/** Seconds that a stream runs behind the others. No stream does at present. */
export function getStreamLatencyOffset(_stream: F1TVAdditionalStream | undefined): number {
  return 0
}
