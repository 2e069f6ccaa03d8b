import { app } from 'electron'
import { createMainWindow, showMainWindow } from '../navigation/mainWindow.ts'

/** How the application answers the desktop, for as long as it runs. */
export function installLifeCycleHandlers(): void {
  app.on('window-all-closed', () => {
    if (process.platform !== 'darwin') app.quit()
  })
  app.on('activate', () => void createMainWindow())
  app.on('second-instance', () => void showMainWindow())
}
