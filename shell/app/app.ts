/*
 * Provides a chosen part of Electron's `app` interface on a Node event emitter, delegating paths,
 * quitting, URL schemes and locking to neighbouring modules. Readiness is one promise that
 * `becomeReady` resolves, and news of second instances waits for it. The single-instance lock is
 * represented by the function that releases it.
 */
import { spawn } from 'node:child_process'
import { EventEmitter } from 'node:events'
import { discardChromiumAhead } from '../browser/chromium.ts'
import { emitEvent } from '../events.ts'
import { commandLine } from './commandLine.ts'
import { exit, quit } from './lifeCycle.ts'
import { appPath, manifest } from './manifest.ts'
import { getPath, setPath } from './paths.ts'
import { takeLock } from './singleInstance.ts'
import { claimScheme, releaseScheme } from './urlSchemes.ts'

type Offered = Pick<
  Electron.App,
  | 'commandLine'
  | 'exit'
  | 'getAppPath'
  | 'getLocale'
  | 'getName'
  | 'getPath'
  | 'getVersion'
  | 'hasSingleInstanceLock'
  | 'isPackaged'
  | 'isReady'
  | 'name'
  | 'quit'
  | 'relaunch'
  | 'releaseSingleInstanceLock'
  | 'removeAsDefaultProtocolClient'
  | 'requestSingleInstanceLock'
  | 'runningUnderARM64Translation'
  | 'setAsDefaultProtocolClient'
  | 'setName'
  | 'setPath'
  | 'userAgentFallback'
  | 'whenReady'
>

class App extends EventEmitter implements Offered {
  readonly commandLine = commandLine
  readonly isPackaged = false
  readonly runningUnderARM64Translation = false
  readonly getPath = getPath
  readonly setPath = setPath
  readonly removeAsDefaultProtocolClient = releaseScheme
  name = manifest.productName ?? manifest.name
  userAgentFallback = ''

  readonly #readiness = Promise.withResolvers<void>()
  /**
   * Mirrors the promise, whose state can't be read synchronously.
   */
  #isReady = false
  #releaseLock?: () => void
  #awaitedLock?: PromiseWithResolvers<void>

  constructor() {
    super()
    process.on('exit', () => this.releaseSingleInstanceLock())
  }

  getName = () => this.name
  getVersion = () => manifest.version
  getAppPath = () => appPath
  getLocale = () => Intl.DateTimeFormat().resolvedOptions().locale
  isReady = () => this.#isReady
  whenReady = () => this.#readiness.promise
  hasSingleInstanceLock = () => this.#releaseLock !== undefined
  quit = () => void quit()
  exit = (code = 0) => exit(code)

  setName(name: string): void {
    this.name = name
  }

  relaunch({ execPath = process.execPath, args }: Electron.RelaunchOptions = {}): void {
    // Exit listeners run in the order they were added, so the constructor's listener calls for the
    // lock's release before this one spawns the new process.
    process.once('exit', () => {
      spawn(execPath, args ?? process.argv.slice(1), { stdio: ['ignore', 'inherit', 'inherit'] })
    })
  }

  /**
   * By default only the first argument after the executable is kept: of `node main.js --flag`, the
   * command keeps `main.js` and drops `--flag`.
   */
  setAsDefaultProtocolClient(
    scheme: string,
    path = process.execPath,
    args = process.argv.slice(1, 2),
  ): boolean {
    return claimScheme(scheme, [path, ...args])
  }

  requestSingleInstanceLock(additionalData?: unknown): boolean {
    // While the lock is held, a repeated request doesn't take it again; after a failure, it makes
    // a new attempt.
    this.#releaseLock ??= takeLock(
      getPath('userData'),
      { argv: process.argv, workingDirectory: process.cwd(), additionalData },
      (start) => {
        const { argv, workingDirectory } = start
        void this.whenReady().then(() =>
          emitEvent(this, 'second-instance', {}, argv, workingDirectory, start.additionalData),
        )
      },
    )
    if (this.#releaseLock) {
      this.#awaitedLock?.resolve()
    } else {
      // Repeated failures keep the same promise, so a later success also wakes callers already
      // waiting in `whenAlone`.
      this.#awaitedLock ??= Promise.withResolvers()
      void discardChromiumAhead()
    }
    return this.hasSingleInstanceLock()
  }

  releaseSingleInstanceLock(): void {
    this.#releaseLock?.()
    // Clearing the function makes a second release, such as the one at exit, do nothing.
    this.#releaseLock = undefined
  }

  /** For the shell: settles once no other instance is known to use the user-data folder. */
  async whenAlone(): Promise<void> {
    // If no request has failed, there is no promise and this settles at once.
    await this.#awaitedLock?.promise
  }

  /** For the shell. */
  becomeReady(): void {
    this.#isReady = true
    // Callbacks on the promise run as microtasks, so listeners of `will-finish-launching` are
    // called before them.
    this.#readiness.resolve()
    this.emit('will-finish-launching')
    emitEvent(this, 'ready')
  }
}

export const app = new App()
