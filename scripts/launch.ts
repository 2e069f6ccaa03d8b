import { type ChildProcessByStdio, spawn } from 'node:child_process'
import { existsSync, readFileSync } from 'node:fs'
import { resolve } from 'node:path'
import type { Readable } from 'node:stream'
import { SERVICES_VARIABLE, type Services } from '../shared/services.ts'
import type { Weekend } from '../weekend/weekend.ts'
import { projectRoot } from './paths.ts'

export interface LaunchOptions {
  readonly buildDir: string
  /** Electron's binary; without it the application runs on the shell. */
  readonly electron?: string
  readonly weekend?: Pick<Weekend, 'services' | 'certificateFile' | 'certificateSpki'>
  /** Laid over the weekend's record. */
  readonly services?: Partial<Services>
  readonly userDataDir?: string
  readonly args?: readonly string[]
  readonly env?: NodeJS.ProcessEnv
}

export interface Launched {
  readonly child: ChildProcessByStdio<null, Readable, Readable>
  /** Settles with the first process's exit code once its browser and its successors have ended too. */
  readonly ended: Promise<number>
  /** Reaches a relaunched successor as well. */
  signal(name: NodeJS.Signals): void
}

export function findElectron(): string | undefined {
  const folder = resolve(projectRoot, 'node_modules/electron')
  const pointer = resolve(folder, 'path.txt')
  const binary = existsSync(pointer) && resolve(folder, 'dist', readFileSync(pointer, 'utf8'))
  return binary && existsSync(binary) ? binary : undefined
}

export function shellEntry(buildDir: string): string {
  return resolve(buildDir, 'shell/launch.js')
}

/** Starts a build folder. The caller must read the child's output. */
export function launchApp(options: LaunchOptions): Launched {
  const { buildDir, electron, weekend, services, userDataDir, args = [], env } = options
  const switches = [
    userDataDir && `--user-data-dir=${userDataDir}`,
    weekend && `--ignore-certificate-errors-spki-list=${weekend.certificateSpki}`,
    // Electron refuses to run as root with its sandbox. The shell sees to that by itself.
    electron && process.getuid?.() === 0 ? '--no-sandbox' : undefined,
  ].filter((argument) => argument !== undefined)
  const hasGroups = process.platform !== 'win32'

  const entry = electron ? buildDir : shellEntry(buildDir)
  const child = spawn(electron ?? process.execPath, [entry, ...switches, ...args], {
    env: {
      ...process.env,
      [SERVICES_VARIABLE]: JSON.stringify({ ...weekend?.services, ...services }),
      ...(weekend && { NODE_EXTRA_CA_CERTS: weekend.certificateFile }),
      ...env,
    },
    // Every process of the application inherits the output, which so closes with the last of them.
    stdio: ['ignore', 'pipe', 'pipe'],
    detached: hasGroups,
  })
  const ended = new Promise<number>((resolveEnded, reject) => {
    child.on('error', reject).on('close', (code) => resolveEnded(code ?? 1))
  })
  if (hasGroups && child.pid) void ended.finally(endWithThisProcess(child.pid))

  function signal(name: NodeJS.Signals): void {
    try {
      if (child.pid) process.kill(hasGroups ? -child.pid : child.pid, name)
    } catch {
      // It has ended already.
    }
  }
  return { child, ended, signal }
}

/** A process group of its own would outlive us if we were killed. Gives back what calls this off. */
function endWithThisProcess(group: number): () => void {
  // The line never comes: reading ends when our end of the pipe closes.
  const watcher = spawn(`read line; kill -s INT -- -${group}`, {
    shell: true,
    stdio: ['pipe', 'ignore', 'ignore'],
    detached: true,
  })
  return () => void watcher.kill()
}
