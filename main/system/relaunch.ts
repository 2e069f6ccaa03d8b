import { spawn } from 'node:child_process'
import { app } from 'electron'
import { isDeepLink } from './schemes.ts'

const RELAUNCH_MARK = 'RV_RELAUNCH'

/**
 * Starts the application again and ends this process at once. Unless `args` are given, the links among
 * this process's arguments stay behind: they have been followed, and one may have caused the relaunch.
 */
export function relaunchApp(
  args: readonly string[] = process.argv.slice(1).filter((argument) => !isDeepLink(argument)),
): void {
  if (app.hasSingleInstanceLock()) process.env[RELAUNCH_MARK] = '1'
  // The web engine sets this for its own process; a successor that inherits it is taken for another program.
  delete process.env.CHROME_DESKTOP
  const hasStarted = process.platform === 'linux' && startSuccessor(args)
  if (!hasStarted) app.relaunch({ args: [...args] })
  app.exit(0)
}

/** Whether this process was relaunched by the holder of the lock. Only the first call can say yes. */
export function consumeOwnRelaunchMark(): boolean {
  const isMarked = process.env[RELAUNCH_MARK] === '1'
  delete process.env[RELAUNCH_MARK]
  return isMarked
}

function startSuccessor(args: readonly string[]): boolean {
  const report = (error: unknown) =>
    console.error('Relaunch failed to start the new process', error)
  try {
    const successor = spawn(process.execPath, [...process.execArgv, ...args], {
      stdio: ['ignore', 'inherit', 'inherit'],
    })
    successor.on('error', report).unref()
    return successor.pid !== undefined
  } catch (error) {
    report(error)
    return false
  }
}
