import { randomUUID } from 'node:crypto'
import { EventEmitter } from 'node:events'
import { app } from '../app/app.ts'
import type { Browser, Target } from '../browser/Browser.ts'
import { chromium } from '../browser/chromium.ts'
import type { Helper } from '../browser/Helper.ts'
import type { Protocol } from '../browser/protocol.ts'
import { screen } from '../system/screen.ts'
import { getBlankPage } from './blankPage.ts'
import { waitAWhile } from './waitAWhile.ts'
import { XWindow } from './XWindow.ts'

export type WindowState = 'normal' | 'minimized' | 'maximized' | 'fullscreen'

interface Opening {
  /** Begins the fragment of the blank page's address. */
  readonly name: string
  readonly bounds: Electron.Rectangle
  readonly isFocused: boolean
  /** True unless given. */
  readonly hasFrame?: boolean
  readonly backgroundColor?: string
  readonly browserContextId?: string
}

interface Events {
  change: []
  focus: [isFocused: boolean]
  zoom: [factor: number]
}

const CLOSE_AGAIN_AFTER_MS = 1000

/** A Chromium window without browser controls, with one page that starts blank. */
export class NativeWindow extends EventEmitter<Events> {
  readonly #browser: Browser
  readonly #helper: Helper
  readonly #windowId: number
  readonly target: Target
  readonly x: XWindow | undefined
  #wantedBounds?: Electron.Rectangle

  private constructor(
    { browser, helper }: Awaited<typeof chromium>,
    parts: { target: Target; windowId: number; x: XWindow | undefined },
  ) {
    super()
    this.#browser = browser
    this.#helper = helper
    this.#windowId = parts.windowId
    this.target = parts.target
    this.x = parts.x

    const onChange = ({ id }: { id: number }) => id === this.#windowId && this.emit('change')
    const onFocus = (id: number) => this.emit('focus', id === this.#windowId)
    const onZoom = ({ windowId, factor }: { windowId: number; factor: number }) =>
      windowId === this.#windowId && this.emit('zoom', factor)
    helper.on('windowChange', onChange).on('focus', onFocus).on('zoom', onZoom)
    this.target.session.once('detached', () => {
      helper.off('windowChange', onChange).off('focus', onFocus).off('zoom', onZoom)
    })
  }

  static async open({
    name,
    bounds,
    isFocused,
    hasFrame = true,
    backgroundColor,
    browserContextId,
  }: Opening): Promise<NativeWindow> {
    const running = await chromium
    const { browser, helper } = running
    // By this address the page's target and the X window are recognised.
    const key = `${name}-${randomUUID().slice(0, 8)}`
    // A page opens the windows of other contexts, and Chromium doesn't let pages open a data address.
    const url = getBlankPage(key, browserContextId ? undefined : backgroundColor)
    const { x: left, y: top, width, height } = keptOnScreen(bounds)
    const opening = browserContextId
      ? openInContext(
          browser,
          browserContextId,
          url,
          `left=${left},top=${top},width=${width},height=${height}`,
        )
      : helper.call('windows.create', {
          type: 'popup',
          url,
          left,
          top,
          width,
          height,
          focused: isFocused,
        })

    const opened = Promise.all([
      browser.findTarget((info) => info.type === 'page' && info.url === url),
      opening,
    ])
    const [[target], x] = await Promise.all([opened, XWindow.find(key, { hasFrame, opened })])
    const { targetId } = target.info
    // Until its page has loaded, the title bar would show the key.
    target.session.post('Runtime.evaluate', {
      expression: `document.title = ${JSON.stringify(app.name)}`,
    })
    const { windowId } = await browser.root.send('Browser.getWindowForTarget', { targetId })
    return new NativeWindow(running, { target, windowId, x })
  }

  async read(): Promise<{ bounds: Electron.Rectangle; state: WindowState }> {
    const windowId = this.#windowId
    const [{ bounds }, isFullScreen] = await Promise.all([
      this.#browser.root.send('Browser.getWindowBounds', { windowId }),
      this.x?.hasState('FULLSCREEN'),
    ])
    const { left: x = 0, top: y = 0, width = 0, height = 0, windowState = 'normal' } = bounds
    return {
      bounds: this.#withoutRounding({ x, y, width, height }),
      state: isFullScreen && windowState !== 'minimized' ? 'fullscreen' : windowState,
    }
  }

  async setBounds(bounds: Electron.Rectangle): Promise<void> {
    this.#wantedBounds = bounds
    const { x: left, y: top, width, height } = bounds
    await this.#setWindowBounds({ left, top, width, height })
  }

  async changeState(from: WindowState, to: WindowState): Promise<void> {
    // A window manager keeps a window maximised while it is in full screen, and both while it is minimised. If we
    // restored it in between, some would later shrink it to its minimum size.
    const isKept =
      isFullScreenOrMaximized(from) && (isFullScreenOrMaximized(to) || to === 'minimized')
    // Chromium changes between the other states only by way of the normal one.
    if (from !== 'normal' && to !== 'normal' && !(isKept && (await this.x?.isManaged()))) {
      await this.setState('normal')
    }
    await this.setState(to)
  }

  /** Settles once the window is in that state, since a change before then would be lost. */
  async setState(state: WindowState): Promise<void> {
    if (state === 'fullscreen' && (await this.x?.isManaged())) {
      // Chromium's own full screen shows a hint over the picture, and ends when a busy machine paints that too late.
      await this.x?.setState('FULLSCREEN', true)
    } else if (state === 'minimized') {
      await this.#setWindowBounds({ windowState: state })
    } else {
      await this.x?.setState('FULLSCREEN', false)
      // A window that Chromium maximises a second time stops getting keys.
      const isThere = state === 'maximized' && (await this.#isMaximizedBelowFullScreen())
      if (!isThere) await this.#setWindowBounds({ windowState: state })
    }
    await waitAWhile(async () => (await this.read()).state === state)
  }

  async focus(): Promise<void> {
    await this.#helper.call('windows.update', this.#windowId, { focused: true })
  }

  async setZoom(factor: number): Promise<void> {
    const [tab] = await this.#helper.call<{ id: number }[]>('tabs.query', {
      windowId: this.#windowId,
    })
    if (tab) await this.#helper.call('tabs.setZoom', tab.id, factor)
  }

  close(): void {
    const { info, session } = this.target
    this.#browser.root.post('Target.closeTarget', { targetId: info.targetId })
    // Chromium can lose the request while the page is navigating, so it is repeated until the page has gone.
    setTimeout(() => session.isDetached || this.close(), CLOSE_AGAIN_AFTER_MS).unref()
  }

  async #isMaximizedBelowFullScreen(): Promise<boolean> {
    const { x } = this
    if (!x) return false
    await waitAWhile(async () => !(await x.hasState('FULLSCREEN')))
    return x.hasState('MAXIMIZED_HORZ')
  }

  async #setWindowBounds(bounds: Protocol.Browser.Bounds): Promise<void> {
    await this.#browser.root.send('Browser.setWindowBounds', { windowId: this.#windowId, bounds })
  }

  /**
   * On a display scaled by a fraction, Chromium rounds a window's edges outward. A window that was given the bounds
   * that it reports would grow each time.
   */
  #withoutRounding(reported: Electron.Rectangle): Electron.Rectangle {
    const wanted = this.#wantedBounds
    if (!wanted || Number.isInteger(screen.getPrimaryDisplay().scaleFactor)) return reported
    const offsets = [
      reported.x - wanted.x,
      reported.y - wanted.y,
      reported.x + reported.width - wanted.x - wanted.width,
      reported.y + reported.height - wanted.y - wanted.height,
    ]
    return offsets.every((offset) => Math.abs(offset) <= 1) ? wanted : reported
  }
}

function isFullScreenOrMaximized(state: WindowState): boolean {
  return state === 'fullscreen' || state === 'maximized'
}

/** The helper can't see into other browser contexts, so a short-lived page there opens the window. */
async function openInContext(
  browser: Browser,
  browserContextId: string,
  url: string,
  features: string,
): Promise<void> {
  // Window managers show it though it should be minimised, so it lies beyond all displays.
  const displays = screen.getAllDisplays().map(({ bounds }) => bounds)
  const { targetId } = await browser.root.send('Target.createTarget', {
    url: 'about:blank',
    browserContextId,
    newWindow: true,
    windowState: 'minimized',
    left: Math.max(...displays.map(({ x, width }) => x + width)),
    top: Math.max(...displays.map(({ y, height }) => y + height)),
    width: 1,
    height: 1,
  })
  try {
    const { session: opener } = await browser.attach(targetId)
    await opener.evaluate(`void open('${url}', '_blank', 'popup,noopener,${features}')`)
    await browser.findTarget((info) => info.url === url)
  } finally {
    browser.root.post('Target.closeTarget', { targetId })
  }
}

/** Chromium refuses to open a window that is mostly off screen; it can be moved there afterwards. */
function keptOnScreen(bounds: Electron.Rectangle): Electron.Rectangle {
  const area = screen.getDisplayMatching(bounds).workArea
  const width = Math.min(bounds.width, area.width)
  const height = Math.min(bounds.height, area.height)
  const x = Math.min(Math.max(bounds.x, area.x), area.x + area.width - width)
  const y = Math.min(Math.max(bounds.y, area.y), area.y + area.height - height)
  return { x, y, width, height }
}
