export class DeadlineError extends Error {
  override readonly name = 'DeadlineError'
}

/** What `work` gives, or a `DeadlineError` once the time is up; `signal` tells the work to stop then. */
export async function withDeadline<Result>(
  timeoutMs: number,
  work: (signal: AbortSignal) => Promise<Result>,
): Promise<Result> {
  const controller = new AbortController()
  const { promise: deadline, reject } = Promise.withResolvers<never>()
  const timer = setTimeout(() => {
    const error = new DeadlineError(`The service didn't answer within ${timeoutMs / 1000} seconds`)
    reject(error)
    controller.abort(error)
  }, timeoutMs)
  try {
    return await Promise.race([work(controller.signal), deadline])
  } finally {
    clearTimeout(timer)
  }
}

/** Without a duration, it lets the tasks that are already waiting run first. */
export function sleep(durationMs = 0): Promise<void> {
  return new Promise((resolve) => setTimeout(resolve, durationMs))
}
