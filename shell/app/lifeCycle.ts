import { startChromium, stopChromium } from '../browser/chromium.ts'
import { emitEvent } from '../events.ts'
import { sayOnce } from '../limits.ts'
import { savePersistentSessions } from '../session/Session.ts'
import { errorBoxes } from '../system/dialog.ts'
import { readDisplays } from '../system/screen.ts'
import { BrowserWindow } from '../windows/BrowserWindow.ts'
import { app } from './app.ts'
import { commandLine, isHeadless } from './commandLine.ts'

/** How long a signal leaves the application to end in order. */
const SIGNAL_GRACE_MS = 5000

let isQuitting = false

/** Takes over once the application's script has run, and so has set its switches. */
export async function runApplication(executable: string): Promise<void> {
  // Electron's main process outlives what nobody caught, and a terminal that has gone.
  for (const event of ['uncaughtException', 'unhandledRejection']) {
    process.on(event, (error) => {
      if (process.listenerCount(event) === 1) console.error(`[shell] ${event}:`, error)
    })
  }
  for (const stream of [process.stdout, process.stderr]) stream.on('error', () => {})
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.on(signal, quitOnSignal)

  if (isHeadless() && !commandLine.hasSwitch('headless')) {
    sayOnce('There is no display (DISPLAY is not set), so nobody can see the windows.')
  }
  // Two instances can't share Chromium's profile.
  await app.whenAlone()
  await startChromium(executable, app.userAgentFallback, onChromiumGone)
  void readDisplays()
  // Ready comes while Chromium still starts, so that the application's own start-up runs beside it.
  app.becomeReady()
}

export async function quit(): Promise<void> {
  if (isQuitting) return
  isQuitting = true
  await errorBoxes.whenRead()
  if (emitEvent(app, 'before-quit') || !closeAllWindows() || emitEvent(app, 'will-quit')) {
    isQuitting = false
    return
  }
  await savePersistentSessions()
  await stopChromium()
  exit(0)
}

export function exit(code: number): void {
  // Electron's error box holds up the process until it has been read.
  if (errorBoxes.isAnyOpen()) {
    void errorBoxes.whenRead().then(() => exit(code))
    return
  }
  emitEvent(app, 'quit', {}, code)
  process.exit(code)
}

export function onLastWindowClosed(): void {
  if (!isQuitting && !app.emit('window-all-closed')) void quit()
}

function closeAllWindows(): boolean {
  for (const open of BrowserWindow.getAllWindows()) open.close()
  return BrowserWindow.getAllWindows().length === 0
}

function quitOnSignal(): void {
  setTimeout(() => process.exit(1), SIGNAL_GRACE_MS)
  errorBoxes.abandon()
  void quit()
}

function onChromiumGone(failure: string | undefined): void {
  if (failure) console.error(`[shell] ${failure}`)
  errorBoxes.abandon()
  exit(failure ? 1 : 0)
}
