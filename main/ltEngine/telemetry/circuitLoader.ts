import type { SessionInfo } from '../../../shared/liveTiming/state.ts'
import {
  type CircuitId,
  fetchCircuitData,
  getCircuitId,
} from '../../../shared/maker/circuitData.ts'
import { buildTrackPolyline, type TrackPolyline } from './trackCursor.ts'

const MAX_ATTEMPTS = 4
const RETRY_AFTER_MS = 30_000
const MAX_WAIT_MS = 10_000

/** The attempts to get one circuit in one season. */
interface CircuitRequest {
  readonly key: string
  readonly abort: AbortController
  attempts: number
  /** Set while a fetch is in flight. */
  startedAt?: number
  retryAt?: number
}

/** Keeps the line of the circuit that a feed's session is held on. */
export class CircuitLoader {
  track: TrackPolyline | undefined
  readonly #baseUrl: string | undefined
  readonly #onChange: (track: TrackPolyline | undefined) => void
  #request: CircuitRequest | undefined

  constructor(baseUrl: string | undefined, onChange: (track: TrackPolyline | undefined) => void) {
    this.#baseUrl = baseUrl
    this.#onChange = onChange
  }

  /** Whether a fetch is in flight, and young enough to be waited for. */
  get isExpected(): boolean {
    return Date.now() - (this.#request?.startedAt ?? -Infinity) < MAX_WAIT_MS
  }

  /** Fetches a new circuit, or tries a failed one again when that is due. Cheap otherwise. */
  setSession(sessionInfo: SessionInfo | undefined): void {
    const id = getCircuitId(sessionInfo)
    if (!id || !this.#baseUrl) return
    const key = `${id.circuitKey}:${id.season}`
    if (this.#request?.key !== key) {
      this.dispose()
      this.#request = { key, abort: new AbortController(), attempts: 0, retryAt: 0 }
      this.#setTrack(undefined)
    }
    if (Date.now() >= (this.#request.retryAt ?? Infinity))
      void this.#fetch(this.#request, id, this.#baseUrl)
  }

  dispose(): void {
    this.#request?.abort.abort()
  }

  async #fetch(request: CircuitRequest, id: CircuitId, baseUrl: string): Promise<void> {
    const { signal } = request.abort
    request.attempts++
    request.retryAt = undefined
    request.startedAt = Date.now()
    try {
      const track = buildTrackPolyline(await fetchCircuitData(id, baseUrl, signal))
      if (!track) throw new Error('circuit payload has no usable track path')
      if (!signal.aborted) this.#setTrack(track)
    } catch (error) {
      if (signal.aborted) return
      console.warn('[lt-engine] no track axis for circuit', request.key, error)
      if (request.attempts < MAX_ATTEMPTS) request.retryAt = Date.now() + RETRY_AFTER_MS
    } finally {
      request.startedAt = undefined
    }
  }

  #setTrack(track: TrackPolyline | undefined): void {
    this.track = track
    this.#onChange(track)
  }
}
