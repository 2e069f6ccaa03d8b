/**
 * Ties the running session's time (milliseconds since its start, negative before) to the wall clock.
 *
 * Whatever the speed, and wherever the session was moved, its present is the wall clock's present:
 * clients read their latency from the difference.
 */
export class SessionClock {
  #anchorMs: number
  #anchorTs = Date.now()
  #speed: number
  readonly #moveListeners = new Set<() => void>()

  constructor(sessionMs: number, speed = 1) {
    this.#anchorMs = checkPoint(sessionMs)
    this.#speed = checkSpeed(speed)
  }

  /** 0 holds the session still. */
  get speed(): number {
    return this.#speed
  }

  now(): number {
    return this.sessionMsAt(Date.now())
  }

  sessionMsAt(wallTs: number): number {
    return this.#anchorMs + (wallTs - this.#anchorTs) * this.#speed
  }

  /** While the session is held still, its past is dated as if it had run at speed 1. */
  wallTsAt(sessionMs: number): number {
    return Math.round(this.#anchorTs + (sessionMs - this.#anchorMs) / (this.#speed || 1))
  }

  moveTo(sessionMs: number): void {
    this.#anchorMs = checkPoint(sessionMs)
    this.#anchorTs = Date.now()
    for (const listener of this.#moveListeners) listener()
  }

  setSpeed(speed: number): void {
    const nowTs = Date.now()
    const nowMs = this.sessionMsAt(nowTs)
    this.#speed = checkSpeed(speed)
    this.#anchorMs = nowMs
    this.#anchorTs = nowTs
  }

  /** Calls `listener` after every jump, until the returned function is called. */
  onMove(listener: () => void): () => void {
    this.#moveListeners.add(listener)
    return () => this.#moveListeners.delete(listener)
  }
}

function checkPoint(sessionMs: number): number {
  if (!Number.isFinite(sessionMs)) throw new RangeError(`${sessionMs} is no point of a session.`)
  return sessionMs
}

function checkSpeed(speed: number): number {
  if (!Number.isFinite(speed) || speed < 0) throw new RangeError(`${speed} is no speed.`)
  return speed
}
