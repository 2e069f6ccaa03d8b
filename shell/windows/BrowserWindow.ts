/*
 * Joins a window to the web contents it shows, and keeps the open windows in a map by id. The
 * constructor returns before the native window exists: it registers the window, passes its
 * contents' events on to the window and the app, and lets the opening run on, where a failure ends
 * in destruction. Closing asks the listeners first, whereas destruction takes child windows along
 * and announces itself a microtask later.
 */
import { app } from '../app/app.ts'
import { onLastWindowClosed } from '../app/lifeCycle.ts'
import { chromium } from '../browser/chromium.ts'
import type { Protocol } from '../browser/protocol.ts'
import { WebContents, type WebPreferences } from '../contents/WebContents.ts'
import { emitEvent } from '../events.ts'
import { sayOnce } from '../limits.ts'
import { BaseWindow, type WindowOptions } from './BaseWindow.ts'
import { wakeWhenRestored } from './wakeRestored.ts'

interface Options extends WindowOptions {
  readonly webPreferences?: WebPreferences
}

type Offered = Pick<Electron.BrowserWindow, 'close' | 'destroy' | 'id' | 'loadURL' | 'reload'>

const BEHIND_TRANSPARENT_PAGES = '#121212'

/**
 * A window is in here from its construction until `destroy`, so lookups also find one whose native
 * window is still opening.
 */
const open = new Map<number, BrowserWindow>()
let lastId = 0

export class BrowserWindow extends BaseWindow implements Offered {
  readonly id = ++lastId
  readonly webContents: WebContents
  #isClosing = false

  static getAllWindows = () => [...open.values()]
  static getFocusedWindow = () => open.values().find((one) => one.isFocused()) ?? null
  static fromId = (id: number) => open.get(id) ?? null
  static fromWebContents = (contents: WebContents) =>
    open.values().find((one) => one.webContents === contents) ?? null

  constructor(given: Options = {}) {
    if (!app.isReady()) throw new Error('Cannot create BrowserWindow before app is ready')
    const options = given.transparent
      ? { ...given, backgroundColor: BEHIND_TRANSPARENT_PAGES }
      : given
    super(options)
    const resizesByEdges = options.frame === false && options.resizable !== false
    this.webContents = new WebContents(options.webPreferences ?? {}, resizesByEdges)
    open.set(this.id, this)
    this.#relayEvents()
    // The opening may also fail because the window was destroyed meanwhile, which is no error to
    // report; `destroy` then returns at once.
    this.#openPage(options).catch((error) => {
      if (!this.isDestroyed()) console.error('[shell] a window could not be opened:', error)
      this.destroy()
    })
    emitEvent(app, 'web-contents-created', {}, this.webContents)
    emitEvent(app, 'browser-window-created', {}, this)
  }

  loadURL = (url: string, options?: Electron.LoadURLOptions) =>
    this.webContents.loadURL(url, options)
  reload = () => this.webContents.reload()
  capturePage = (area?: Electron.Rectangle) => this.webContents.capturePage(area)
  getChildWindows = () => [...open.values()].filter((one) => one.getParentWindow() === this)

  // There is no menu bar to hide or to remove.
  setMenu(): void {}
  removeMenu(): void {}
  setMenuBarVisibility(): void {}
  setAutoHideMenuBar(): void {}

  close(): void {
    if (this.isDestroyed() || this.#isClosing) return
    // A listener that calls `close` again would otherwise recurse. The reset in `finally` lets a
    // window be closed later if a listener prevented it this time or threw.
    this.#isClosing = true
    try {
      if (!emitEvent(this, 'close')) this.destroy()
    } finally {
      this.#isClosing = false
    }
  }

  destroy(): void {
    if (this.isDestroyed()) return
    for (const child of this.getChildWindows()) child.destroy()
    this.closeNative()
    open.delete(this.id)
    this.webContents.session.cookies.save()
    // As in Electron, these come after the call has returned.
    queueMicrotask(() => {
      this.webContents.release()
      this.emit('closed')
      // Counted after the listeners of "closed" have run, so a window that one of them opens keeps
      // this from being the last.
      if (open.size === 0) onLastWindowClosed()
    })
  }

  /**
   * The list includes this window itself, which does no harm: it isn't marked as focused yet when
   * the others are told to give up the focus.
   */
  protected siblings = BrowserWindow.getAllWindows

  async #openPage({ transparent, backgroundColor }: Options): Promise<void> {
    // This settles only after the changes that `open` put in line have had their turn, so bounds
    // and size limits are dealt with before the page is adopted.
    const native = await this.open(this.webContents.session.browserContextId)
    const { session: page } = native.target
    // The window has gone by the time we hear of it, so this "close" can't be prevented.
    page.once('detached', () => {
      this.close()
      this.destroy()
    })

    wakeWhenRestored(native)

    if (transparent) sayOnce("Windows can't be transparent; they get a dark background.")
    const color = parseColor(backgroundColor ?? '')
    if (color) page.post('Emulation.setDefaultBackgroundColorOverride', { color })
    await this.webContents.adopt((await chromium).browser, native)
  }

  #relayEvents(): void {
    const contents = this.webContents
    contents.once('did-finish-load', () => emitEvent(this, 'ready-to-show'))
    contents.on('unresponsive', () => this.emit('unresponsive'))
    contents.on('responsive', () => this.emit('responsive'))
    contents.on('-resize', (drag) => this.moveEdges(drag))
    contents.on('-full-screen-key', () => this.setFullScreen(!this.isFullScreen()))
    contents.on('-app-command', (command) => emitEvent(this, 'app-command', {}, command))
    contents.on('-open-child', (details, decision: Electron.WindowOpenHandlerResponse) => {
      const options = decision.overrideBrowserWindowOptions as Options | undefined
      // The child shares its opener's session unless the override names another, since the later
      // spread wins.
      const webPreferences = { session: contents.session, ...options?.webPreferences }
      const child = new BrowserWindow({ ...options, webPreferences })
      if (!decision.outlivesOpener) this.once('closed', () => child.destroy())
      void child.loadURL(details.url)
      contents.emit('did-create-window', child, details)
    })
    this.on('focus', () => emitEvent(app, 'browser-window-focus', {}, this))
    this.on('blur', () => emitEvent(app, 'browser-window-blur', {}, this))
  }
}

/** Reads "#rgb" and "#rrggbb". */
function parseColor(text: string): Protocol.DOM.RGBA | undefined {
  // Doubles each digit but not the "#": "#f80" becomes "#ff8800", which gives 255, 136 and 0.
  // Colour names and eight digits yield undefined, and then no background is sent to the page.
  const digits = text.length === 4 ? text.replace(/\w/g, '$&$&') : text
  if (!/^#[\da-f]{6}$/i.test(digits)) return undefined
  const [r = 0, g = 0, b = 0] = Buffer.from(digits.slice(1), 'hex')
  return { r, g, b }
}
