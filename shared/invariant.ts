export class InvariantError extends Error {
  override readonly name = 'InvariantError'
}

/** Fails at once when an assumption is broken. */
export function invariant(condition: unknown, message: string): asserts condition {
  if (!condition) throw new InvariantError(message)
}
