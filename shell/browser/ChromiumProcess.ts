import { type ChildProcess, spawn } from 'node:child_process'
import type { Readable, Writable } from 'node:stream'
import { Browser } from './Browser.ts'
import { Connection } from './protocol.ts'

const EXIT_TIMEOUT_MS = 4000
const KEPT_OUTPUT_CHARACTERS = 2000

/** One run of Chromium. It ends by itself when its pipe closes, however this process has ended. */
export class ChromiumProcess {
  readonly #child: ChildProcess
  readonly args: readonly string[]
  readonly browser: Browser
  /** Gives what went wrong, or nothing after an orderly end. */
  readonly ended: Promise<string | undefined>
  /** Settles only when a debugging port was asked for. */
  readonly debuggingAddress: Promise<URL>

  constructor(executable: string, args: readonly string[]) {
    const child = spawn(executable, args, {
      // GTK's theme paints a window until Chromium does, and once more as it closes.
      env: { GTK_THEME: 'Adwaita:dark', ...process.env },
      // It writes nothing to the shared output, but whoever reads that sees when its last process has ended.
      stdio: ['ignore', 'inherit', 'pipe', 'pipe', 'pipe'],
      // Out of the reach of Ctrl+C, so that windows close in order.
      detached: true,
    })
    this.#child = child
    this.args = args
    this.browser = new Browser(
      new Connection(child.stdio[3] as Writable, child.stdio[4] as Readable),
    )

    let lastOutput = ''
    this.debuggingAddress = new Promise((resolve) => {
      child.stderr?.setEncoding('utf8').on('data', (text: string) => {
        const [, address] = /DevTools listening on (\S+)\s/.exec(lastOutput + text) ?? []
        if (address) resolve(new URL(address))
        lastOutput = (lastOutput + text).slice(-KEPT_OUTPUT_CHARACTERS)
      })
    })
    this.ended = new Promise((resolve) => {
      child.on('error', (error) => resolve(`Chromium could not be started: ${error.message}`))
      child.on('exit', (code, signal) => {
        resolve(code === 0 ? undefined : `Chromium ended (${signal ?? code}):\n${lastOutput}`)
      })
    })
  }

  async close(): Promise<void> {
    const overdue = setTimeout(this.kill, EXIT_TIMEOUT_MS)
    this.browser.root.post('Browser.close')
    await this.ended
    clearTimeout(overdue)
  }

  kill = (): void => void this.#child.kill('SIGKILL')
}
