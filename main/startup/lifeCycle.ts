import { app } from 'electron'
import { handleDeepLink } from '../deepLinks/router.ts'
import { createMainWindow, showMainWindow } from '../navigation/mainWindow.ts'
import { isRepeatedRequest } from './singleInstance.ts'

/** How the application answers the desktop, for as long as it runs. */
export function installLifeCycleHandlers(): void {
  app.on('window-all-closed', () => {
    if (process.platform !== 'darwin') app.quit()
  })
  app.on('activate', () => void createMainWindow())
  app.on('second-instance', (_event, args, _workingDirectory, additionalData) => {
    if (!isRepeatedRequest(additionalData)) void answerSecondStart(args)
  })
}

async function answerSecondStart(args: readonly string[]): Promise<void> {
  // The main window comes forward first, or it would cover the window that the link opens.
  await showMainWindow()
  if (process.platform !== 'darwin') handleDeepLink(args)
}
