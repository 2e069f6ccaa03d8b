import type { RadioSnapshotMessage } from '../../../shared/ipc/ltEngine.ts'
import type { RadioEvent, RadioFeedConfig } from '../../../shared/liveTiming/engineProtocol.ts'
import { DriverRadioTranscriptionBuffer } from '../../../shared/liveTiming/transcriptions.ts'
import { postToEngine } from './engineProcess.ts'

interface RadioSessionEntry {
  /** The first subscriber's settings hold for all. */
  readonly config: RadioFeedConfig
  readonly buffer: DriverRadioTranscriptionBuffer
  lastStatus?: RadioEvent
  releaseTimer?: NodeJS.Timeout
}

const RADIO_BUFFER_MAX = 20_000

/** The radio feeds that run, by session key. */
const sessions = new Map<string, RadioSessionEntry>()

/** Starts the session's feed unless it runs, and returns what a new subscriber has missed. */
export function openRadioSession(
  sessionKey: string,
  config: RadioFeedConfig,
): (RadioSnapshotMessage | RadioEvent)[] {
  let session = sessions.get(sessionKey)
  if (!session) {
    const buffer = new DriverRadioTranscriptionBuffer({ order: 'arrival', max: RADIO_BUFFER_MAX })
    session = { config, buffer }
    sessions.set(sessionKey, session)
    postToEngine({ type: 'radio-start', sessionKey, config })
  }
  clearTimeout(session.releaseTimer)
  return [
    { type: 'radio-snapshot', sessionKey, transcriptions: session.buffer.transcriptions() },
    ...(session.lastStatus ? [session.lastStatus] : []),
  ]
}

/** Ends the feed and drops its rows, unless somebody subscribes within `graceMs`. */
export function releaseRadioSession(sessionKey: string, graceMs = 0): void {
  const session = sessions.get(sessionKey)
  if (!session) return
  if (graceMs > 0) {
    session.releaseTimer = setTimeout(() => releaseRadioSession(sessionKey), graceMs)
    return
  }
  sessions.delete(sessionKey)
  postToEngine({ type: 'radio-stop', sessionKey })
}

/** Returns whether the windows need to hear of the event. */
export function holdRadioEvent(event: RadioEvent): boolean {
  const session = sessions.get(event.sessionKey)
  if (!session) return false
  if (event.type === 'radio-status') {
    session.lastStatus = event
    return true
  }
  // A window may still hold a row that this buffer has dropped for room.
  return session.buffer.apply(event) !== 'ignored' || event.type === 'radio-transcription-delete'
}

/** Asks an engine that has just become ready for the open sessions' radio. */
export function reopenRadioSessions(): void {
  for (const [sessionKey, { config }] of sessions) {
    postToEngine({ type: 'radio-start', sessionKey, config })
  }
}

/** The engine isn't told, since it is being ended. */
export function forgetRadioSessions(): void {
  for (const { releaseTimer } of sessions.values()) clearTimeout(releaseTimer)
  sessions.clear()
}
