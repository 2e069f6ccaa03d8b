import { EventEmitter } from 'node:events'
import { nameMissingCalls } from '../limits.ts'

/** A checkout is updated with git; as in Electron on Linux, there is no updater. */
export const autoUpdater = new EventEmitter()
nameMissingCalls('AutoUpdater', autoUpdater)
