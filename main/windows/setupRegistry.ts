import { BrowserWindow, screen } from 'electron'
import { invariant } from '../../shared/invariant.ts'
import {
  type ListedSetupWindow,
  SetupManagerChannel,
  type SetupWindowEntry,
  type SetupWindowType,
  type WindowState,
} from '../../shared/ipc/setupManager.ts'
import { isRecord } from '../../shared/records.ts'
import { broadcastToAllWindows } from '../ipc/events.ts'
import { isWindowFullScreen } from './fullScreen.ts'
import { onWindowClosing } from './windowClosing.ts'
import { is16By9 } from './windowShape.ts'

/** Windows open and close in bursts; one announcement serves a whole burst. */
const ANNOUNCEMENT_DELAY_MS = 150
const NOT_REGISTERED = 'Window is not registered'

/** The windows that a setup would save, by id, in the order of their first registration. */
const entries = new Map<number, SetupWindowEntry>()
let announcement: NodeJS.Timeout | undefined

export function registerWindow(target: BrowserWindow, type: SetupWindowType, state: unknown): void {
  const { id } = target
  if (!entries.has(id)) {
    onWindowClosing(target, () => {
      entries.delete(id)
      announceChange()
    })
  }
  entries.set(id, { id, type, state })
  announceChange()
}

/** Lays `change` over the window's state, one level deep. A window that is unknown is registered. */
export function updateState(target: BrowserWindow, type: SetupWindowType, change: unknown): void {
  if (!entries.has(target.id)) {
    registerWindow(target, type, change)
    return
  }
  const state = { ...membersOf(getState(target, type)), ...membersOf(change) }
  entries.set(target.id, { id: target.id, type, state })
}

/** With a `type`, only of a window that has registered as one. */
export function getState({ id }: BrowserWindow, type?: SetupWindowType): unknown {
  const entry = entries.get(id)
  invariant(entry, NOT_REGISTERED)
  invariant(!type || type === entry.type, 'Window type does not match initial registration')
  return entry.state
}

export function getSetupWindows(): ListedSetupWindow[] {
  return [...entries.values()].flatMap((entry) => {
    const target = findWindow(entry.id)
    return target ? [{ ...entry, windowState: getWindowState(target) }] : []
  })
}

export function getWindowState(target: BrowserWindow): WindowState {
  const bounds = target.getBounds()
  return {
    bounds,
    isMaximized: target.isMaximized(),
    isFullScreen: isWindowFullScreen(target),
    isAlwaysOnTop: target.isAlwaysOnTop(),
    displayId: screen.getDisplayMatching(bounds).id,
    maintainAspectRatio: is16By9(target),
  }
}

export function closeWindowsOfType(types: readonly SetupWindowType[]): void {
  for (const [, target] of takeWindowsOfType(types)) target.close()
}

/** Takes the windows of those types out of the registry, one for each step of the caller's loop. */
export function* takeWindowsOfType(
  types: readonly SetupWindowType[],
): Generator<[SetupWindowEntry, BrowserWindow]> {
  for (const entry of entries.values()) {
    if (!types.includes(entry.type)) continue
    const target = findWindow(entry.id)
    invariant(target, NOT_REGISTERED)
    entries.delete(entry.id)
    yield [entry, target]
  }
}

export function closeAllSetupWindows(): void {
  for (const id of entries.keys()) findWindow(id)?.close()
}

export function cancelAnnouncement(): void {
  clearTimeout(announcement)
  announcement = undefined
}

/** Tells every window, shortly, that the open windows have changed. */
export function announceChange(): void {
  announcement ??= setTimeout(() => {
    announcement = undefined
    broadcastToAllWindows(SetupManagerChannel.WINDOWS_CHANGED)
  }, ANNOUNCEMENT_DELAY_MS)
}

export function findWindow(id: number): BrowserWindow | undefined {
  const target = BrowserWindow.fromId(id)
  return target && !target.isDestroyed() ? target : undefined
}

function membersOf(state: unknown): object {
  return isRecord(state) ? state : {}
}
