// An in-memory stand-in for `electron`, for unit tests of main/. Add what your module calls.
//
//   import { ask, openPage } from '../../test/support/fakeElectron.ts'
//   vi.mock('electron', () => import('../../test/support/fakeElectron.ts'))

import { EventEmitter } from 'node:events'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, afterEach, vi } from 'vitest'
import { setMainWindowUrl } from '../../main/mainWindowHolder.ts'
import type { IPCRequests, RequestAnswer, RequestArguments } from '../../shared/ipc/contract.ts'

export { MessageChannelMain } from '../../shell/ipc/MessageChannelMain.ts'
export { net, safeStorage, session } from './fakeSessions.ts'
export { forkedProcesses, utilityProcess } from './fakeUtilityProcess.ts'

/** The address of the page application; pages of its origin are the local ones. */
export const LOCAL_PAGE = 'http://localhost:10101/main_window'
setMainWindowUrl(LOCAL_PAGE)

/** A folder of this test file's own, removed after its last test. */
export const userDataDir = mkdtempSync(join(tmpdir(), 'ravelton-unit-'))
afterAll(() => rmSync(userDataDir, { recursive: true, force: true }))

const openWindows = new Set<BrowserWindow>()
afterEach(() => {
  for (const opened of [...openWindows]) opened.close()
})

export const commandLineSwitches = new Map<string, string>()

export const app = Object.assign(new EventEmitter(), {
  isPackaged: false,
  getName: () => 'Ravelton',
  getVersion: (): string => '2.12.0',
  getPath: (name: string) => (name === 'userData' ? userDataDir : join(userDataDir, name)),
  setPath: vi.fn(),
  getAppPath: () => join(userDataDir, 'app'),
  whenReady: async () => {},
  requestSingleInstanceLock: vi.fn(() => true),
  releaseSingleInstanceLock: vi.fn(),
  hasSingleInstanceLock: vi.fn(() => true),
  setAsDefaultProtocolClient: vi.fn(() => true),
  removeAsDefaultProtocolClient: vi.fn(() => true),
  quit: vi.fn(),
  exit: vi.fn(),
  relaunch: vi.fn(),
  commandLine: {
    appendSwitch: (name: string, value = '') => void commandLineSwitches.set(name, value),
    hasSwitch: (name: string) => commandLineSwitches.has(name),
    getSwitchValue: (name: string) => commandLineSwitches.get(name) ?? '',
  },
})

type Handler = (event: object, ...args: unknown[]) => unknown
const handlers = new Map<string, Handler>()

export const ipcMain = Object.assign(new EventEmitter(), {
  handle(channel: string, handler: Handler): void {
    if (handlers.has(channel)) throw new Error(`A second handler for '${channel}'`)
    handlers.set(channel, handler)
  },
  removeHandler: (channel: string) => void handlers.delete(channel),
})

export const autoUpdater = Object.assign(new EventEmitter(), {
  setFeedURL: vi.fn(),
  checkForUpdates: vi.fn(),
  quitAndInstall: vi.fn(),
})

export const clipboard = { write: vi.fn(async () => {}) }
export class ClipboardItem {}

export const dialog = {
  showErrorBox: vi.fn(),
  showMessageBox: vi.fn(async (..._parentAndOptions: unknown[]) => ({ response: 0 })),
}

/** The title and text of each message of an error, oldest first. */
export function shownErrors(): [title?: string, text?: string][] {
  return dialog.showMessageBox.mock.calls
    .map((call) => call.at(-1) as Electron.MessageBoxOptions)
    .filter(({ type }) => type === 'error')
    .map(({ title, detail }) => [title, detail])
}

export const shell = {
  openExternal: vi.fn(async (_address: string) => {}),
  openPath: vi.fn(async (_path: string) => ''),
  showItemInFolder: vi.fn(),
}

export const screen = {
  getPrimaryDisplay: vi.fn(() => ({
    workArea: { x: 0, y: 28, width: 1920, height: 1012 },
    displayFrequency: 60,
  })),
  getAllDisplays: vi.fn(() => [{ id: 1, workArea: { x: 0, y: 28, width: 1920, height: 1012 } }]),
  getDisplayMatching: vi.fn(() => ({
    id: 1,
    workArea: { x: 64, y: 28, width: 1856, height: 1052 },
  })),
  getCursorScreenPoint: vi.fn(() => ({ x: 0, y: 0 })),
}

/** The templates of the menus that have popped up, oldest first. */
export const shownMenus: Electron.MenuItemConstructorOptions[][] = []

export const Menu = {
  buildFromTemplate: (template: Electron.MenuItemConstructorOptions[]) => ({
    popup: () => void shownMenus.push(template),
  }),
}

export const nativeImage = {
  createFromDataURL: (source: string) => fakeImage(source),
  createFromPath: (source: string) => fakeImage(source),
}

export const webContents = {
  getAllWebContents: () => [...openWindows].map((opened) => opened.webContents),
}

let lastId = 0

export class FakeWebContents extends EventEmitter {
  readonly id = ++lastId
  readonly session = { clearCodeCaches: async () => {}, clearCache: async () => {} }
  /** Everything that was sent to the page, oldest first. */
  readonly sent: [channel: string, ...args: unknown[]][] = []
  url = ''
  isGone = false
  windowOpenHandler?: (request: { url: string }) => unknown

  getURL = () => this.url
  isDestroyed = () => this.isGone
  setBackgroundThrottling = vi.fn()
  postMessage = vi.fn()
  setUserAgent = vi.fn()
  navigationHistory = {
    canGoBack: () => true,
    canGoForward: () => false,
    goBack: vi.fn(),
    goForward: vi.fn(),
  }

  setWindowOpenHandler(handler: (request: { url: string }) => unknown): void {
    this.windowOpenHandler = handler
  }

  send(channel: string, ...args: unknown[]): void {
    if (this.isGone) throw new Error('Object has been destroyed')
    this.sent.push([channel, ...structuredClone(args)])
  }

  /** The first argument of every message on one channel. */
  received(channel: string): unknown[] {
    return this.sent.filter(([name]) => name === channel).map(([, payload]) => payload)
  }

  /** Tells what a page's load or reload tells. */
  navigate(url: string): void {
    this.url = url
    this.emit('did-navigate', {}, url)
  }
}

export class BrowserWindow extends EventEmitter {
  static getAllWindows = () => [...openWindows]
  static getFocusedWindow = (): BrowserWindow | null => null
  static fromId = (id: number) => [...openWindows].find((opened) => opened.id === id) ?? null
  static fromWebContents = (page: unknown) =>
    [...openWindows].find((opened) => opened.webContents === page) ?? null

  readonly id = ++lastId
  readonly webContents = new FakeWebContents()
  readonly options: Electron.BrowserWindowConstructorOptions
  private bounds: Electron.Rectangle
  private state = {
    isFullScreen: false,
    isSimpleFullScreen: false,
    isMinimized: false,
    isMaximized: false,
  }

  constructor(options: Electron.BrowserWindowConstructorOptions = {}) {
    super()
    const { x = 0, y = 0, width = 800, height = 600 } = options
    this.options = options
    this.bounds = { x, y, width, height }
    openWindows.add(this)
    app.emit('web-contents-created', {}, this.webContents)
    app.emit('browser-window-created', {}, this)
  }

  loadURL = vi.fn(async (url: string) => this.webContents.navigate(url))
  destroy = () => this.close()
  focus = vi.fn()
  reload = vi.fn()
  moveTop = vi.fn()
  setAlwaysOnTop = vi.fn()
  setAspectRatio = vi.fn()
  setContentProtection = vi.fn()
  isAlwaysOnTop = () => this.setAlwaysOnTop.mock.lastCall?.[0] === true
  isMaximized = () => this.state.isMaximized
  getNativeWindowHandle = () => Buffer.of(this.id)
  isFocused = () => false
  isDestroyed = () => !openWindows.has(this)
  getBounds = () => this.bounds
  getContentSize = () => [this.bounds.width, this.bounds.height]
  setPosition = (x: number, y: number) => this.setBounds({ x, y })
  setSize = (width: number, height: number) => this.setBounds({ width, height })
  isVisible = () => this.options.show !== false
  isMinimized = () => this.state.isMinimized
  isFullScreen = () => this.state.isFullScreen
  isSimpleFullScreen = () => this.state.isSimpleFullScreen
  maximize = () => this.change({ isMaximized: true })
  unmaximize = () => this.change({ isMaximized: false })
  minimize = () => this.change({ isMinimized: true })
  restore = () => this.change({ isMinimized: false })
  setFullScreen = (isFullScreen: boolean) => this.change({ isFullScreen })
  setSimpleFullScreen = (isSimpleFullScreen: boolean) => this.change({ isSimpleFullScreen })

  setBounds(bounds: Partial<Electron.Rectangle>): void {
    if (this.isDestroyed()) throw new Error('Object has been destroyed')
    this.unmaximize()
    this.bounds = { ...this.bounds, ...bounds }
  }

  close(): void {
    if (this.isDestroyed()) return
    this.emit('close', {})
    openWindows.delete(this)
    this.webContents.isGone = true
    this.webContents.emit('destroyed')
    this.emit('closed')
  }

  private change(state: Partial<BrowserWindow['state']>): void {
    Object.assign(this.state, state)
  }
}

/** A fake window, which code under test takes for a real one. */
export type FakeWindow = BrowserWindow & Electron.BrowserWindow

/** A window that shows a route of the application, or a whole address. Closed after the test. */
export function openPage(routeOrAddress = '/'): FakeWindow {
  const opened = new BrowserWindow()
  opened.webContents.url = URL.canParse(routeOrAddress)
    ? routeOrAddress
    : `${LOCAL_PAGE}#${routeOrAddress}`
  return opened as FakeWindow
}

/** Asks the main process as a window's page does: values are copied, and a failure is only a text. */
export async function ask<Channel extends keyof IPCRequests>(
  from: BrowserWindow,
  channel: Channel,
  ...args: RequestArguments<Channel>
): Promise<Awaited<RequestAnswer<Channel>>> {
  const handler = handlers.get(channel)
  if (!handler) throw new Error(`No handler registered for '${channel}'`)
  try {
    const answer = await handler(eventFrom(from), ...structuredClone(args))
    return structuredClone(answer) as Awaited<RequestAnswer<Channel>>
  } catch (error) {
    throw new Error((error as Error).message)
  }
}

/** Sends a one-way message as a window's page does. */
export function post(from: BrowserWindow, channel: string, ...args: unknown[]): void {
  ipcMain.emit(channel, eventFrom(from), ...structuredClone(args))
}

/** The channels that are answered or listened to; none once every remover has been called. */
export function handledChannels(): string[] {
  return [...handlers.keys(), ...ipcMain.eventNames().map(String)]
}

/** As a new start: modules that are imported after this call begin afresh, with the same files. */
export async function restartMainProcess(): Promise<void> {
  // A mock that has been loaded outlives the reset; one loaded later would be a second stand-in.
  await import('electron')
  vi.resetModules()
  handlers.clear()
  ipcMain.removeAllListeners()
  app.removeAllListeners()
  const holder = await import('../../main/mainWindowHolder.ts')
  holder.setMainWindowUrl(LOCAL_PAGE)
}

function eventFrom({ webContents: sender }: BrowserWindow) {
  return { sender, senderFrame: { origin: URL.parse(sender.url)?.origin ?? 'null' } }
}

function fakeImage(source: string, size?: object): object {
  return { source, size, resize: (newSize: object) => fakeImage(source, newSize) }
}
