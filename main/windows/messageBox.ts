import { BrowserWindow, dialog, type MessageBoxOptions, type MessageBoxReturnValue } from 'electron'
import { mainWindow } from '../mainWindowHolder.ts'

const openErrors = new Set<string>()

/**
 * Tells the user of a failure, once while the message is open. The shell's own error box would hold up
 * the main process, and all timing with it, until somebody closes it.
 */
export function showError(title: string, text: string): void {
  const key = `${title}\n${text}`
  if (openErrors.has(key)) return
  openErrors.add(key)
  // Not every system shows a message box's title.
  showMessageBox({ type: 'error', title, message: title, detail: text })
    .catch((error) => console.error(`[message] could not show "${title}":`, error))
    .finally(() => openErrors.delete(key))
}

/** Shows a message box over the window in use. Without a window, macOS holds up the main process here too. */
export function showMessageBox(options: MessageBoxOptions): Promise<MessageBoxReturnValue> {
  const parent = [
    BrowserWindow.getFocusedWindow(),
    mainWindow,
    ...BrowserWindow.getAllWindows(),
  ].find((candidate) => candidate?.isVisible() && !candidate.isMinimized())
  return parent ? dialog.showMessageBox(parent, options) : dialog.showMessageBox(options)
}
