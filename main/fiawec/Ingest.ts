import type { HubConnection } from '@microsoft/signalr'
import { FIAWEC_SERIES, type FIAWECLiveTimingState } from '../../shared/fiawec/state.ts'
import {
  getUniversalLiveTimingDelay,
  setUniversalLiveTiming,
} from '../liveTiming/universalStore.ts'
import { findLiveSession, type LiveSession } from './findLiveSession.ts'
import { GriiipSessionModel } from './GriiipSessionModel.ts'
import { fetchBootstrap, fetchScheduleLive, fetchTrackMap } from './providerClient.ts'
import { type GriiipBatchItem, type GriiipBootstrap, recordsOf } from './providerRecords.ts'
import { SnapshotRing } from './SnapshotRing.ts'

const FIAWEC_DISCOVERY_INTERVAL_MS = 20_000
const FIAWEC_PUBLISH_INTERVAL_MS = 200
const MISSED_POLLS_OF_ENDED_SESSION = 2

interface FollowedSession {
  model: GriiipSessionModel
  /** Absent after the hub was lost for good; the next discovery tick then connects anew. */
  connection?: HubConnection
  missedPolls: number
}

/** Finds the live FIA WEC session, follows it and publishes it with the series' delay, until `stop`. */
export class Ingest {
  readonly #stopping = new AbortController()
  /** It outlives a session, whose last minutes a delayed window has yet to show. */
  readonly #ring = new SnapshotRing<FIAWECLiveTimingState>()
  readonly #timers = [
    setInterval(() => void this.#runDiscovery(), FIAWEC_DISCOVERY_INTERVAL_MS),
    setInterval(() => this.#publishDueSnapshot(), FIAWEC_PUBLISH_INTERVAL_MS),
  ]
  #session?: FollowedSession
  #isDiscovering = false
  /** The last change, while no snapshot holds it. */
  #change?: { readonly ts: number; readonly model: GriiipSessionModel }
  #published?: FIAWECLiveTimingState

  constructor() {
    void this.#runDiscovery()
  }

  /** The followed session's model, without any delay. */
  get model(): GriiipSessionModel | undefined {
    return this.#session?.model
  }

  stop(): void {
    this.#stopping.abort()
    for (const timer of this.#timers) clearInterval(timer)
    this.#teardownSession()
  }

  async #runDiscovery(): Promise<void> {
    if (this.#isDiscovering) return
    this.#isDiscovering = true
    try {
      await (this.#session ? this.#checkSession(this.#session) : this.#discover())
    } finally {
      this.#isDiscovering = false
    }
  }

  async #discover(): Promise<void> {
    const { signal } = this.#stopping
    try {
      const found = await findLiveSession(signal)
      if (found && !signal.aborted) await this.#attachSession(found)
    } catch (error) {
      if (!signal.aborted) console.warn('[fiawec-lt] discovery failed', error)
      this.#teardownSession()
    }
  }

  async #attachSession({ sid, bootstrap }: LiveSession): Promise<void> {
    const model = new GriiipSessionModel(sid)
    model.seed(bootstrap)
    await loadTrackMap(model, bootstrap)
    if (this.#stopping.signal.aborted) return

    const session: FollowedSession = { model, missedPolls: 0 }
    this.#session = session
    const connection = await this.#connect(session)
    await connection.invoke('JoinGroup', `SID-${sid}`)
    const { eventName, sessionName } = bootstrap.sessionInfo ?? {}
    console.info(
      `[fiawec-lt] connected to session ${sid} (${eventName ?? '?'} — ${sessionName ?? '?'})`,
    )
    this.#noteChange(session)
  }

  async #checkSession(session: FollowedSession): Promise<void> {
    const { sid } = session.model
    try {
      const isListed = (await fetchScheduleLive()).some((entry) => entry.sid === sid)
      session.missedPolls = isListed ? 0 : session.missedPolls + 1
    } catch {
      // An unreachable schedule says nothing about the session, and the next tick asks again.
    }
    if (session !== this.#session) return

    if (session.missedPolls >= MISSED_POLLS_OF_ENDED_SESSION) {
      console.info(`[fiawec-lt] session ${sid} ended, tearing down`)
      this.#teardownSession()
    } else if (!session.connection) {
      await this.#connect(session).then(
        (connection) => this.#rejoin(session, connection),
        (error) => {
          console.warn('[fiawec-lt] could not connect anew', error)
          disconnect(session)
        },
      )
    }
  }

  async #connect(session: FollowedSession): Promise<HubConnection> {
    // Most runs of the application never need the hub client.
    const { buildProviderHub } = await import('./providerHub.ts')
    this.#stopping.signal.throwIfAborted()
    const connection = buildProviderHub()
    session.connection = connection
    connection.on('ReceiveBatch', (payload) => this.#handleReceiveBatch(session, payload))
    connection.onreconnected(() => void this.#rejoin(session, connection))
    connection.onclose(() => {
      if (session.connection === connection) session.connection = undefined
    })
    await connection.start()
    return connection
  }

  /** The hub doesn't repeat what was missed, so the model starts again from a fresh bootstrap. */
  async #rejoin(session: FollowedSession, connection: HubConnection): Promise<void> {
    const { sid } = session.model
    const { connectionId } = connection
    // A further reconnect in the meantime brings its own bootstrap.
    const isCurrent = () => session.connection?.connectionId === connectionId
    try {
      const bootstrap = await fetchBootstrap(sid)
      if (!isCurrent()) return
      const model = new GriiipSessionModel(sid)
      model.seed(bootstrap)
      model.carryOver(session.model)
      session.model = model
      this.#noteChange(session)
      await connection.invoke('JoinGroup', `SID-${sid}`)
    } catch (error) {
      console.warn('[fiawec-lt] rejoin failed', error)
      // Outside its group the connection would stay silent, and old standings would pass for live.
      if (isCurrent()) disconnect(session)
    }
  }

  #handleReceiveBatch(session: FollowedSession, payload: unknown): void {
    const changed = recordsOf<GriiipBatchItem>(payload).flatMap((item) =>
      session.model.applyBatch(item),
    )
    if (changed.length > 0) this.#noteChange(session)
  }

  #noteChange(session: FollowedSession): void {
    if (session === this.#session) this.#change = { ts: Date.now(), model: session.model }
  }

  /** Snapshots are taken here, so that their number doesn't depend on the provider's rate. */
  #publishDueSnapshot(): void {
    const change = this.#change
    this.#change = undefined
    if (change) this.#ring.add(change.ts, change.model.toState())

    const due = this.#ring.stateAt(Date.now() - (getUniversalLiveTimingDelay(FIAWEC_SERIES) ?? 0))
    if (!due || due === this.#published) return
    this.#published = due
    setUniversalLiveTiming(FIAWEC_SERIES, due)
  }

  #teardownSession(): void {
    if (this.#session) disconnect(this.#session)
    this.#session = undefined
  }
}

function disconnect(session: FollowedSession): void {
  const { connection } = session
  session.connection = undefined
  connection?.stop().catch((error) => console.warn('[fiawec-lt] the hub did not stop', error))
}

/** Without a track the session is still followed, but has no positions. */
async function loadTrackMap(model: GriiipSessionModel, bootstrap: GriiipBootstrap): Promise<void> {
  try {
    const { points } = await fetchTrackMap(model.sid)
    if (points?.length) model.setTrackMap(points, recordsOf(bootstrap.trackDetails?.trackMarks))
  } catch (error) {
    console.warn('[fiawec-lt] track map fetch failed for sid', model.sid, error)
  }
}
