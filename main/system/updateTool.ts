import { spawn } from 'node:child_process'
import { resolve } from 'node:path'

/** Starts the Windows installer's tool, which lies above the application's folder, and doesn't wait for it. */
export function runUpdateTool(argument: string): void {
  spawn(resolve(process.execPath, '../../Update.exe'), [argument], {
    detached: true,
    stdio: 'ignore',
  })
    .on('error', (error) => console.error('[installer] could not run the update tool:', error))
    .unref()
}
