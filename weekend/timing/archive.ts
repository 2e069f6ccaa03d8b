/*
 * Answers requests for archived files, trying the imported recording first and the calendar's
 * sessions after it. A name that belongs to a topic is served from the session's `Recording`, and
 * any other name is looked up as a radio clip. Recordings are made when first asked for and kept
 * per session. Whatever can't be served is thrown as a `Refusal`.
 */
import type { Request, Response } from 'express'
import { Refusal } from '../frame/listen.ts'
import { findRecordedSession, type Session } from '../session/calendar.ts'
import { TOPICS } from '../session/feed/messages.ts'
import { radioClipPath } from '../session/feed/sessionTopics.ts'
import { preparePlan } from '../session/plans.ts'
import type { Stage } from '../session/stage.ts'
import type { ImportedRecording } from './importedRecording.ts'
import { makeRadioClip } from './radioClip.ts'
import { fileNameOf, Recording } from './recording.ts'
import { ARCHIVE_REFUSALS } from './refusals.ts'

/** Season, meeting and session, then the file below them. */
const ARCHIVE_PATH = /^\/static\/((?:[^/]+\/){3})(.+)$/

/** What lies under "/static/": recorded sessions' topic files, and the clips of team radio. */
export class Archive {
  readonly #stage: Stage
  readonly #cacheDirectory: string
  readonly #imported: ImportedRecording | undefined
  readonly #recordings = new Map<Session, Recording>()

  constructor(stage: Stage, cacheDirectory: string, imported?: ImportedRecording) {
    this.#imported = imported
    this.#stage = stage
    this.#cacheDirectory = cacheDirectory
  }

  async answer(request: Request, response: Response): Promise<void> {
    // '/static/2024/a/b/X.json' gives the path '2024/a/b/' and the name 'X.json'. A request that
    // doesn't fit leaves both empty instead of failing here.
    const [, path = '', name = ''] = ARCHIVE_PATH.exec(request.path) ?? []
    const topic = TOPICS.find((one) => fileNameOf(one) === name)
    // Express leaves `request.path` percent-encoded, so the imported path has to be encoded before
    // they are compared. A match ends here: names that are no topics are not found, and no clips
    // are looked up.
    if (this.#imported && path === encodeURI(this.#imported.path)) {
      const file = topic && (await this.#imported.getFile(topic))
      if (!file) throw archiveRefusal('notFound')
      response.type('application/octet-stream').send(file)
      return
    }

    const { calendar } = this.#stage
    // The second search also finds sessions that aren't recorded, so that their topic files are
    // denied below instead of reported as not found.
    const session =
      findRecordedSession(calendar, path) ?? calendar.sessions.find((one) => one.path === path)
    if (!session) throw archiveRefusal('notFound')

    // Stands before the check of the state, so clips are also served for a session that is still
    // running.
    if (!topic) {
      response.type('audio/wav').send(await this.#getRadioClip(session, name))
      return
    }
    if (session.state !== 'recorded') throw archiveRefusal('accessDenied')
    response.type('application/octet-stream').send(await this.#recordingOf(session).getFile(topic))
  }

  async #getRadioClip(session: Session, name: string): Promise<Buffer> {
    const { events } = await preparePlan(session.kind, this.#stage.seed)
    // No list of clip names is kept. The plan is prepared from the session's kind and the stage's
    // seed, and each radio event's path is worked out until one equals the name.
    const capture = events.find(
      (event) => event.type === 'radio' && radioClipPath(event.driver, event.atMs) === name,
    )
    if (!capture) throw archiveRefusal('notFound')
    return makeRadioClip(capture.atMs)
  }

  /**
   * The map goes by the identity of the session object, so repeated requests share one
   * `Recording`.
   */
  #recordingOf(session: Session): Recording {
    const recording =
      this.#recordings.get(session) ??
      new Recording(session, this.#stage.seed, this.#cacheDirectory, this.#stage.feedOptions)
    this.#recordings.set(session, recording)
    return recording
  }
}

/**
 * Returns the refusal instead of throwing it, so that the compiler sees the `throw` at the call
 * and knows that the code after it isn't reached.
 */
export function archiveRefusal(name: keyof typeof ARCHIVE_REFUSALS): Refusal {
  const { status, body } = ARCHIVE_REFUSALS[name]
  return new Refusal(status, body)
}
