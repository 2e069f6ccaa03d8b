import { setTimeout as delay } from 'node:timers/promises'

const TIMEOUT_MS = 60_000

/** The first value that `read` gives which isn't absent or false. Works outside a test runner too. */
export async function waitFor<Value>(
  what: string,
  read: () => Value | undefined | false | Promise<Value | undefined | false>,
): Promise<Value> {
  const deadline = Date.now() + TIMEOUT_MS
  while (Date.now() < deadline) {
    const value = await read()
    if (value !== undefined && value !== false) return value
    await delay(20)
  }
  throw new Error(`Timed out waiting for ${what}`)
}
