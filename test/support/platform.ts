import { onTestFinished } from 'vitest'

/** Lets the code under test see another platform or command line, until the test ends. */
export function pretendProcess(change: Partial<Pick<NodeJS.Process, 'platform' | 'argv'>>): void {
  for (const [name, value] of Object.entries(change)) {
    const original = Reflect.get(process, name)
    Object.defineProperty(process, name, { value })
    onTestFinished(() => void Object.defineProperty(process, name, { value: original }))
  }
}
