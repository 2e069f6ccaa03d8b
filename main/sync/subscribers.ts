import type { BrowserWindow } from 'electron'
import type { SyncStream } from '../../shared/players/records.ts'
import type { SyncSubscriber } from '../../shared/players/syncStreams.ts'
import { onWindowClosing } from '../windows/windowClosing.ts'

const subscribers = new Map<number, SyncSubscriber>()

/** A window has one entry, which keeps its place when the stream changes and ends with the window. */
export function subscribe(browserWindow: BrowserWindow, streamData: SyncStream): void {
  const { id } = browserWindow
  if (!subscribers.has(id)) onWindowClosing(browserWindow, () => subscribers.delete(id))
  subscribers.set(id, { browserWindowId: id, streamData })
}

export function listSubscribers(): SyncSubscriber[] {
  return [...subscribers.values()]
}
