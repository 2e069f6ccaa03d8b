import { setImmediate } from 'node:timers/promises'

/** A long computation, which yields wherever it may be interrupted. */
export type Steps<Result> = Generator<void, Result, void>

const TURN_MS = 5

/** All services share one thread: between two turns, the others answer what they were asked. */
export async function runInTurns<Result>(steps: Steps<Result>): Promise<Result> {
  let turnEndMs = performance.now() + TURN_MS
  for (;;) {
    const step = steps.next()
    if (step.done) return step.value
    if (performance.now() < turnEndMs) continue
    await setImmediate()
    turnEndMs = performance.now() + TURN_MS
  }
}

export function runAtOnce<Result>(steps: Steps<Result>): Result {
  for (;;) {
    const step = steps.next()
    if (step.done) return step.value
  }
}
