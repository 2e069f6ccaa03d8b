/*
 * Runs a module in a Node child process and presents it as an event emitter. `fork` starts the
 * shell's own entry script with the module's path as its first argument; messages travel both ways
 * wrapped in an object with a `data` field. When the child ends, an unexpected end is announced on
 * `app` first, then "exit" on the object itself.
 */
import { type ChildProcess, fork } from 'node:child_process'
import { EventEmitter } from 'node:events'
import { constants } from 'node:os'
import { join } from 'node:path'
import { app } from '../app/app.ts'
import { appPath } from '../app/manifest.ts'
import { emitEvent } from '../events.ts'

type Offered = Pick<Electron.UtilityProcess, 'kill' | 'pid' | 'stderr' | 'stdout'>

class UtilityProcess extends EventEmitter implements Offered {
  readonly #child: ChildProcess
  readonly stdout
  readonly stderr
  pid: number | undefined

  constructor(modulePath: string, args: readonly string[], options: Electron.ForkOptions) {
    super()
    const { stdio = 'inherit', serviceName, env, cwd, execArgv = [] } = options
    // Standard input is always ignored, so an array loses its first entry: "ignore", "pipe",
    // "inherit" leaves "pipe", "inherit". A single word counts for both outputs.
    const outputs = (Array.isArray(stdio) ? stdio.slice(1) : [stdio, stdio]) as 'pipe'[]
    const child = fork(join(appPath, 'shell/utility.js'), [modulePath, ...args], {
      serialization: 'advanced',
      stdio: ['ignore', ...outputs, 'ipc'],
      env: env as NodeJS.ProcessEnv | undefined,
      cwd,
      execArgv,
    })
    this.#child = child
    this.stdout = child.stdout
    this.stderr = child.stderr

    // One that is stuck in a loop wouldn't notice that its parent has gone.
    const killAtExit = () => child.kill('SIGKILL')
    process.on('exit', killAtExit)
    child.on('spawn', () => {
      this.pid = child.pid
      this.emit('spawn')
    })
    child.on('message', ({ data }: { data: unknown }) => this.emit('message', data))
    child.on('error', (error) => console.warn(`[shell] utility process ${serviceName}:`, error))
    child.on('exit', (code, signal) => {
      // Otherwise each ended child would leave a listener on `process`.
      process.off('exit', killAtExit)
      this.pid = undefined
      // The code is null after a signal, whose number is then used: SIGKILL gives 9.
      const exitCode = code ?? constants.signals[signal ?? 'SIGKILL']
      // `killed` is set once `kill` has sent its signal, so an end that was asked for isn't
      // announced as a failure.
      if (exitCode !== 0 && !child.killed) {
        const reason = signal ? 'killed' : 'abnormal-exit'
        const details = { type: 'Utility', reason, exitCode, serviceName, name: serviceName }
        emitEvent(app, 'child-process-gone', {}, details)
      }
      this.emit('exit', exitCode)
    })
  }

  postMessage(message: unknown): void {
    // A message to a process that has just ended is dropped; its "exit" follows.
    if (this.#child.connected) this.#child.send({ data: message }, () => {})
  }

  kill(): boolean {
    return this.#child.kill()
  }
}

export const utilityProcess = {
  fork: (modulePath: string, args: string[] = [], options: Electron.ForkOptions = {}) =>
    new UtilityProcess(modulePath, args, options),
}
