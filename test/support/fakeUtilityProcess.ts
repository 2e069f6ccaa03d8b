import { EventEmitter } from 'node:events'

/** A child process whose part the test plays: it emits "message" and "exit" itself. */
export class FakeUtilityProcess extends EventEmitter {
  /** What the main process has posted to it, oldest first. */
  readonly received: unknown[] = []
  readonly args: readonly string[]
  isKilled = false

  constructor(args: readonly string[]) {
    super()
    this.args = args
  }

  postMessage(message: unknown): void {
    this.received.push(structuredClone(message))
  }

  kill(): void {
    this.isKilled = true
    this.emit('exit', 0)
  }
}

/** Every process that was forked, oldest first. */
export const forkedProcesses: FakeUtilityProcess[] = []

export const utilityProcess = {
  fork(_modulePath: string, args: readonly string[] = []): FakeUtilityProcess {
    const child = new FakeUtilityProcess(args)
    forkedProcesses.push(child)
    return child
  },
}
