import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { existsSync } from 'node:fs'
import { dirname, resolve } from 'node:path'
import { isHeadless } from '../app/commandLine.ts'

const OPENERS: Partial<Record<NodeJS.Platform, string>> = { darwin: 'open', win32: 'explorer' }

export const shell: Pick<Electron.Shell, 'openExternal' | 'openPath' | 'showItemInFolder'> = {
  openExternal: async (url) => handToDesktop(new URL(url).href),

  /** Answers what went wrong, or an empty text. */
  async openPath(path) {
    if (!existsSync(path)) return 'Failed to open path'
    return handToDesktop(resolve(path)).then(() => '', String)
  },

  /** Opens the folder; selecting the file would need each file manager's own interface. */
  showItemInFolder(path) {
    handToDesktop(dirname(resolve(path))).catch((error) => {
      console.warn('[shell] could not open the file manager:', error)
    })
  },
}

async function handToDesktop(target: string): Promise<void> {
  if (isHeadless()) {
    // Past the console, and so past the log files: the address is for the user to open.
    process.stdout.write(`[shell] no desktop to open: ${target}\n`)
    return
  }
  const opener = spawn(OPENERS[process.platform] ?? 'xdg-open', [target], {
    detached: true,
    stdio: 'ignore',
  })
  opener.unref()
  await once(opener, 'spawn')
}
