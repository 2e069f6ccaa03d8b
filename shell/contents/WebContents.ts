/*
 * Ties Electron's `WebContents` to a Chromium page that arrives later. The object is usable from
 * its construction: commands wait on the target promise, which `adopt` resolves once the page
 * script and the listeners are in place. Each new main-frame document gets a `PageChannel` of its
 * own, and sending, script calls and notices all go through the current one. `release` ends the
 * last channel and takes the object out of the shared map, which is also what marks it as
 * destroyed.
 */
import { randomUUID } from 'node:crypto'
import { EventEmitter, once } from 'node:events'
import { app } from '../app/app.ts'
import type { Browser, Target } from '../browser/Browser.ts'
import type { Protocol, ProtocolSession } from '../browser/protocol.ts'
import { emitEvent } from '../events.ts'
import type { MessagePortMain } from '../ipc/MessageChannelMain.ts'
import { type FromPage, PAGE_GLOBAL, SEND_BINDING } from '../ipc/wire.ts'
import { sayOnce } from '../limits.ts'
import { type Session, session } from '../session/Session.ts'
import { type NativeImage, nativeImage } from '../system/nativeImage.ts'
import { notePointer } from '../system/screen.ts'
import type { NativeWindow } from '../windows/NativeWindow.ts'
import { Debugger } from './Debugger.ts'
import { reportFrames } from './frames.ts'
import { interceptRequests } from './interception.ts'
import { Navigation } from './Navigation.ts'
import { PageChannel } from './PageChannel.ts'
import { reportConsole, reportResponsiveness } from './pageHealth.ts'
import { pageScript } from './pageScript.ts'

export interface WebPreferences extends Omit<Electron.WebPreferences, 'session'> {
  readonly session?: Session
}

type WindowOpenHandler = Parameters<Electron.WebContents['setWindowOpenHandler']>[0]

type Offered = Pick<
  Electron.WebContents,
  | 'executeJavaScript'
  | 'getURL'
  | 'getUserAgent'
  | 'getZoomFactor'
  | 'id'
  | 'insertCSS'
  | 'isCrashed'
  | 'isDestroyed'
  | 'isLoading'
  | 'loadURL'
  | 'reload'
  | 'reloadIgnoringCache'
  | 'send'
  | 'setBackgroundThrottling'
  | 'setUserAgent'
  | 'setWindowOpenHandler'
  | 'setZoomFactor'
>

// What the application's own pages are granted without a question.
const GRANTED: Protocol.Browser.PermissionType[] = [
  'audioCapture',
  'clipboardReadWrite',
  'clipboardSanitizedWrite',
  'notifications',
]

/**
 * Holds the contents from construction to `release`. `isDestroyed` asks this map, so an entry must
 * not be removed elsewhere.
 */
const all = new Map<number, WebContents>()
let lastId = 0

export const webContents = {
  getAllWebContents: () => [...all.values()],
  fromId: (id: number) => all.get(id),
}

export class WebContents extends EventEmitter implements Offered {
  /**
   * Counts from 1 and is never reused, so the id of closed contents finds nothing.
   */
  readonly id = ++lastId
  readonly session: Session
  readonly debugger: Debugger
  readonly navigationHistory: Navigation
  readonly #preferences: WebPreferences
  readonly #resizesByEdges: boolean
  /**
   * Resolved at the end of `adopt`. What was asked for earlier, such as a load or a zoom, goes out
   * then.
   */
  readonly #target = Promise.withResolvers<Target>()
  #native?: NativeWindow
  /**
   * Undefined before the first document, between two documents, after a crash and after release.
   */
  #channel?: PageChannel
  #openHandler: WindowOpenHandler = () => ({ action: 'allow' })
  #userAgent?: string
  #zoomFactor = 1
  /**
   * The end of the latest zoom change. It never rejects, so the debugger's commands can wait for
   * it without a failure of their own.
   */
  #zooming: Promise<unknown> = Promise.resolve()
  #isCrashed = false

  constructor(preferences: WebPreferences, resizesByEdges = false) {
    super()
    this.#resizesByEdges = resizesByEdges
    // Each pending load or script call adds listeners here, and Node would warn of a leak at more
    // than ten for one event.
    this.setMaxListeners(0)
    this.#preferences = preferences
    this.session = preferences.session ?? session.fromPartition(preferences.partition ?? '')
    // Passed as a function because `setZoomFactor` replaces the promise; the debugger has to see
    // the one that is current at each command.
    this.debugger = new Debugger(this.#target.promise, () => this.#zooming)
    this.navigationHistory = new Navigation(this, this.#target.promise)
    all.set(this.id, this)
  }

  getURL = () => this.navigationHistory.url
  isLoading = () => this.navigationHistory.isLoading
  isCrashed = () => this.#isCrashed
  isDestroyed = () => !all.has(this.id)
  getUserAgent = () => this.#userAgent ?? this.session.getUserAgent()
  getZoomFactor = () => this.#zoomFactor
  reload = () => void this.navigationHistory.reload(false)
  reloadIgnoringCache = () => void this.navigationHistory.reload(true)

  /** Chromium is started with throttling off for all pages. */
  setBackgroundThrottling(): void {}

  loadURL(url: string, { userAgent, httpReferrer }: Electron.LoadURLOptions = {}): Promise<void> {
    // Thrown straight at the caller, not given as a rejected promise.
    if (this.isDestroyed()) throw new TypeError('Object has been destroyed')
    // This has to come before `load`: both wait for the same target promise, whose callbacks run
    // in order, so the override is sent ahead of the navigation.
    if (userAgent) this.setUserAgent(userAgent)
    if (this.#preferences.webSecurity === false) this.session.grant(url, GRANTED)
    const referrer = typeof httpReferrer === 'object' ? httpReferrer.url : httpReferrer
    const loading = this.navigationHistory.load(url, referrer)
    // As in Electron, a caller needn't wait for it: "did-fail-load" tells of a failure too.
    loading.catch(() => {})
    return loading
  }

  send(channel: string, ...args: unknown[]): void {
    // Without a document the message is dropped, not kept for the next one.
    this.#channel?.send(channel, args)
  }

  postMessage(channel: string, message: unknown, ports?: MessagePortMain[]): void {
    this.#channel?.send(channel, [message], ports)
  }

  async executeJavaScript<Value>(code: string, userGesture?: boolean): Promise<Value> {
    // Between documents the code waits for the next "dom-ready". Closing the window ends the wait
    // as well, and the missing channel then makes the call fail.
    if (!this.#channel && !this.isDestroyed()) {
      await Promise.race([once(this, 'dom-ready'), once(this, 'destroyed')])
    }
    if (!this.#channel) throw new Error('Object has been destroyed')
    return this.#channel.execute(code, userGesture)
  }

  async insertCSS(css: string): Promise<string> {
    // A constructed sheet gets past the page's content-security policy.
    await this.executeJavaScript(`{
      const sheet = new CSSStyleSheet()
      sheet.replaceSync(${JSON.stringify(css)})
      document.adoptedStyleSheets.push(sheet)
    }`)
    return randomUUID()
  }

  async capturePage(area?: Electron.Rectangle): Promise<NativeImage> {
    const { session: page } = await this.#target.promise
    // Without an area `clip` is undefined and drops out of the JSON message, so the visible page
    // is captured.
    const clip = area && { ...area, scale: 1 }
    const { data } = await page.send('Page.captureScreenshot', { clip })
    return nativeImage.createFromBuffer(Buffer.from(data, 'base64'))
  }

  setUserAgent(userAgent: string): void {
    // Kept at once, so `getUserAgent` gives the new value even while the page isn't there yet.
    this.#userAgent = userAgent
    void this.#target.promise.then(({ session: page }) => {
      page.post('Emulation.setUserAgentOverride', { userAgent })
    })
  }

  setZoomFactor(factor: number): void {
    this.#zoomFactor = factor
    // Each change waits for the one before. After calls with 1.5 and then 2, the window gets them
    // in that order and ends at 2, while `getZoomFactor` says 2 from the start.
    this.#zooming = Promise.all([this.#target.promise, this.#zooming])
      .then(() => this.#native?.setZoom(factor))
      // The window has closed.
      .catch(() => {})
  }

  setWindowOpenHandler(handler: WindowOpenHandler): void {
    this.#openHandler = handler
  }

  /** For the shell: calls a function of its script in the page. */
  callPageScript<Value>(name: 'showMenu' | 'closeMenu', ...args: unknown[]): Promise<Value> {
    return this.executeJavaScript(`${PAGE_GLOBAL}.${name}(...${JSON.stringify(args)})`)
  }

  /** For the shell: takes over a window's blank page. Nothing is loaded before this has settled. */
  async adopt(browser: Browser, native: NativeWindow): Promise<void> {
    const { target } = native
    const { session: page } = target
    this.#native = native
    // Takes over a zoom that the window reports by itself. Only the number is noted; calling
    // `setZoomFactor` here would send it back to the window.
    native.on('zoom', (factor) => {
      this.#zoomFactor = factor
    })
    if (this.#preferences.webviewTag) sayOnce('A <webview> element stays empty; use an <iframe>.')

    page.post('Page.enable')
    page.post('Runtime.enable')
    page.post('Runtime.addBinding', { name: SEND_BINDING })
    if (this.getUserAgent() !== app.userAgentFallback) this.setUserAgent(this.getUserAgent())
    interceptRequests(target, {
      webContentsId: this.id,
      session: this.session,
      navigation: this.navigationHistory,
      readsAnyOrigin: this.#preferences.webSecurity === false,
    })
    // Awaited because Chromium runs the script only in documents created after it was registered.
    // A page loaded sooner would lack the bridge and the preload.
    await page.send('Page.addScriptToEvaluateOnNewDocument', { source: this.#readPageScript() })

    this.navigationHistory.watch(target)
    this.#watchDocuments(page, target.info.targetId)
    this.#watchBrowser(browser, target)
    reportFrames(browser, target, this, (frame) => this.#watchPopUps(frame))
    reportConsole(page, this)
    reportResponsiveness(page, this)
    // Last, since this lets waiting loads go; their events need the listeners above.
    this.#target.resolve(target)
  }

  /** For the shell: the window has closed. */
  release(): void {
    // The map's answer makes a second call do nothing, so "destroyed" is emitted once. Its
    // listeners already find `isDestroyed` true and the channel gone.
    if (!all.delete(this.id)) return
    this.#endDocument()
    this.emit('destroyed')
  }

  #readPageScript(): string {
    const { preload } = this.#preferences
    try {
      return pageScript(preload, this.#resizesByEdges)
    } catch (error) {
      // A preload that can't be prepared is reported, and the page gets the script without it, so
      // that messages still work.
      emitEvent(this, 'preload-error', {}, preload, error)
      return pageScript()
    }
  }

  #watchDocuments(page: ProtocolSession, mainFrameId: string): void {
    page.on('Runtime.executionContextCreated', ({ context }) => {
      const { frameId, isDefault } = context.auxData ?? {}
      // Contexts of inner frames and isolated worlds get no channel, nor does one that is reported
      // after release.
      if (frameId !== mainFrameId || !isDefault || this.isDestroyed()) return
      // Closes the ports of the previous document even if no report of its contexts' end came
      // first.
      this.#endDocument()
      this.#isCrashed = false
      this.#channel = new PageChannel(page, context, this)
      this.#channel.on('notice', (notice) => this.#onNotice(notice))
    })
    page.on('Runtime.executionContextsCleared', () => this.#endDocument())
    page.on('Runtime.bindingCalled', ({ executionContextId, name, payload }) => {
      // The binding can be called from other contexts too. Only the current document is heard, so
      // a late call from the page before is dropped.
      if (name !== SEND_BINDING || executionContextId !== this.#channel?.context.id) return
      this.#channel.receive(payload)
    })
    page.on('Page.loadEventFired', () => this.session.cookies.save())
  }

  /** What got past the page script's own `window.open`: a frame's, or a link that isn't in the document. */
  #watchPopUps(frame: ProtocolSession): void {
    frame.on('Page.windowOpen', ({ url, windowName, windowFeatures }) => {
      // The protocol lists the features one by one; joined, ["width=300", "height=200"] reads
      // "width=300,height=200", the form that `window.open` takes.
      this.#onNotice({ type: 'open', url, name: windowName, features: windowFeatures.join() })
    })
  }

  #watchBrowser(browser: Browser, { session: page, info: { targetId } }: Target): void {
    const closeStrayWindow = async ({ info, session: stray }: Target) => {
      // The opener is named by its target or by its frame, and a main frame's id equals its
      // target's, so one comparison covers both. Windows of other openers are left alone.
      if (info.type !== 'page' || ![info.openerId, info.openerFrameId].includes(targetId)) return
      // Closed while still paused, it would never let its opener's process go on.
      await stray.send('Runtime.runIfWaitingForDebugger').catch(() => {})
      browser.root.post('Target.closeTarget', { targetId: info.targetId })
    }
    const reportCrash = (crash: Protocol.Target.targetCrashedPayload) => {
      // The browser's session reports the crashes of all targets, so each `WebContents` picks out
      // its own.
      if (crash.targetId !== targetId) return
      // The channel goes before the listeners are told, so a script call made from one of them
      // waits for the next document.
      this.#endDocument()
      this.#isCrashed = true
      const details = { reason: crash.status, exitCode: crash.errorCode }
      emitEvent(this, 'render-process-gone', {}, details)
      emitEvent(app, 'render-process-gone', {}, this, details)
    }
    browser.on('target', closeStrayWindow)
    browser.root.on('Target.targetCrashed', reportCrash)
    // The browser outlives the page. Without this, every closed window would leave two listeners
    // on it that still hold these contents.
    page.once('detached', () => {
      browser.off('target', closeStrayWindow)
      browser.root.off('Target.targetCrashed', reportCrash)
    })
  }

  #endDocument(): void {
    this.#channel?.close()
    this.#channel = undefined
  }

  /**
   * Handles notices from the page script as well as pop-ups caught by `#watchPopUps`, so both
   * kinds of opening pass the same handler.
   */
  #onNotice(notice: FromPage): void {
    switch (notice.type) {
      case 'open': {
        const { url, name: frameName, features } = notice
        const referrer = { url: this.getURL(), policy: 'default' } as const
        const details = { url, frameName, features, referrer, disposition: 'new-window' } as const
        const decision = this.#openHandler(details)
        // With any other action nothing is emitted and no child opens.
        if (decision.action === 'allow') this.emit('-open-child', details, decision)
        break
      }
      case 'pointer':
        notePointer(notice)
        break
      case 'resize':
        this.emit('-resize', notice)
        break
      case 'history-button':
        this.emit('-app-command', notice.command)
        break
      case 'full-screen-key':
        this.emit('-full-screen-key')
        break
      case 'preload-error':
        emitEvent(this, 'preload-error', {}, this.#preferences.preload, notice.error)
        break
    }
  }
}
