import { setTimeout as delay } from 'node:timers/promises'

/** Whether it got done. Gives up after a time, since a window manager may refuse. */
export async function waitAWhile(
  isDone: () => Promise<boolean>,
  timeoutMs = 1000,
): Promise<boolean> {
  const deadline = Date.now() + timeoutMs
  while (!(await isDone())) {
    if (Date.now() >= deadline) return false
    await delay(10)
  }
  return true
}
