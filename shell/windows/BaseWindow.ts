import { EventEmitter, once } from 'node:events'
import { isHeadless } from '../app/commandLine.ts'
import { emitEvent } from '../events.ts'
import { sayOnce } from '../limits.ts'
import type { EdgeDrag } from '../page/edges.ts'
import { centred, centredOnScreen, readDisplays } from '../system/screen.ts'
import { NativeWindow, type WindowState } from './NativeWindow.ts'
import type { XWindow } from './XWindow.ts'

export interface WindowOptions extends Omit<Electron.BaseWindowConstructorOptions, 'parent'> {
  readonly parent?: BaseWindow
}

type Offered = Pick<
  Electron.BaseWindow,
  | 'blur'
  | 'center'
  | 'focus'
  | 'getBounds'
  | 'getContentBounds'
  | 'getContentSize'
  | 'getOpacity'
  | 'getPosition'
  | 'getSize'
  | 'hide'
  | 'isAlwaysOnTop'
  | 'isDestroyed'
  | 'isFocused'
  | 'isFullScreen'
  | 'isMaximized'
  | 'isMinimized'
  | 'isModal'
  | 'isVisible'
  | 'maximize'
  | 'minimize'
  | 'moveTop'
  | 'restore'
  | 'setAlwaysOnTop'
  | 'setAspectRatio'
  | 'setBounds'
  | 'setContentProtection'
  | 'setContentSize'
  | 'setFullScreen'
  | 'setMinimumSize'
  | 'setOpacity'
  | 'setPosition'
  | 'setSize'
  | 'show'
  | 'unmaximize'
>

/** A window without a frame that shrank to nothing could never be enlarged again. */
const SMALLEST_BY_MOUSE_PX = 100

const STATE_EVENTS: Record<WindowState, { enter?: string; leave?: string }> = {
  normal: {},
  minimized: { enter: 'minimize', leave: 'restore' },
  maximized: { enter: 'maximize', leave: 'unmaximize' },
  fullscreen: { enter: 'enter-full-screen', leave: 'leave-full-screen' },
}

/**
 * A window's place, size and state. Electron answers at once and Chromium doesn't, so getters answer
 * from what was last set or reported, and changes wait in line for the window to exist.
 */
export abstract class BaseWindow extends EventEmitter implements Offered {
  readonly #options: WindowOptions
  #line = Promise.withResolvers<NativeWindow>().promise
  #native?: NativeWindow
  #bounds: Electron.Rectangle
  /** Where the window returns to from full screen, and from being maximised. */
  #normalBounds: Electron.Rectangle
  #isCentred: boolean
  #state: WindowState = 'normal'
  #stateBefore: WindowState = 'normal'
  #minimizedFrom: WindowState = 'normal'
  #minimumSize: Electron.Size
  #aspectRatio = 0
  #opacity = 1
  #isAlwaysOnTop = false
  #isVisible: boolean
  #isFocused = false
  #isDestroyed = false
  #coverCount = 0

  constructor(options: WindowOptions) {
    super()
    const { x, y, width = 800, height = 600, minWidth = 0, minHeight = 0 } = options
    this.#options = options
    this.#minimumSize = { width: minWidth, height: minHeight }
    this.#isVisible = options.show ?? true
    this.#isCentred = x === undefined || y === undefined
    this.#bounds = { x: 0, y: 0, width, height }
    this.#bounds = this.#limited(this.#isCentred ? this.#centredBounds() : { x, y })
    this.#normalBounds = this.#bounds
  }

  getBounds = () => ({ ...this.#bounds })
  /** The window manager's frame lies outside the bounds. */
  getContentBounds = () => this.getBounds()
  getPosition = () => [this.#bounds.x, this.#bounds.y]
  getSize = () => [this.#bounds.width, this.#bounds.height]
  getContentSize = () => this.getSize()
  getOpacity = () => this.#opacity
  getParentWindow = () => this.#options.parent ?? null
  isAlwaysOnTop = () => this.#isAlwaysOnTop
  isDestroyed = () => this.#isDestroyed
  isFocused = () => this.#isFocused
  isFullScreen = () => this.#state === 'fullscreen'
  isMaximized = () => this.#state === 'maximized'
  isMinimized = () => this.#state === 'minimized'
  isModal = () => this.#options.modal === true
  isVisible = () => this.#isVisible

  setPosition = (x: number, y: number) => this.setBounds({ x, y })
  setSize = (width: number, height: number) => this.setBounds({ width, height })
  setContentSize = (width: number, height: number) => this.setSize(width, height)
  center = () => this.setBounds(this.#centredBounds())
  maximize = () => this.#setState('maximized')
  unmaximize = () => this.#leaveState('maximized')
  minimize = () => this.#setState('minimized')
  restore = () => this.#leaveState('minimized')
  moveTop = () => this.#change(({ x }) => x?.raise())
  blur = () => this.#noteFocus(false)

  setBounds(change: Partial<Electron.Rectangle>): void {
    if (change.x !== undefined) this.#isCentred = false
    // Chromium restores a minimized window that is given bounds, and forgets them.
    this.restore()
    if (this.isFullScreen()) return
    this.unmaximize()
    const bounds = this.#limited(change)
    this.#change((native) => native.setBounds(bounds))
    this.#noteBounds(bounds)
  }

  setFullScreen(isOn: boolean): void {
    if (isOn) this.#setState('fullscreen')
    else this.#leaveState('fullscreen')
  }

  setMinimumSize(width: number, height: number): void {
    this.#minimumSize = { width, height }
    this.#applySizeLimits()
  }

  setAspectRatio(aspectRatio: number): void {
    this.#aspectRatio = aspectRatio
    this.#applySizeLimits()
  }

  /** X11 has one level above ordinary windows, so Electron's levels all mean the same. */
  setAlwaysOnTop(isOn: boolean): void {
    const hasChanged = isOn !== this.#isAlwaysOnTop
    this.#isAlwaysOnTop = isOn
    this.#changeOnX((x) => x.setState('ABOVE', isOn))
    if (hasChanged) emitEvent(this, 'always-on-top-changed', {}, isOn)
  }

  setOpacity(opacity: number): void {
    this.#opacity = Math.min(Math.max(opacity, 0), 1)
    this.#changeOnX((x) => x.setOpacity(this.#opacity))
  }

  setContentProtection(isOn: boolean): void {
    if (isOn) sayOnce("Windows can't be hidden from screen capture.")
  }

  focus(): void {
    if (!this.#isVisible) return
    this.#change((native) => native.focus())
    this.#noteFocus(true)
  }

  show(): void {
    if (!this.#isVisible) {
      this.#isVisible = true
      this.#changeOnX((x) => x.show())
      emitEvent(this, 'show')
    }
    this.restore()
    this.focus()
  }

  hide(): void {
    this.#isVisible = false
    this.#changeOnX((x) => x.hide())
    this.#noteFocus(false)
    emitEvent(this, 'hide')
  }

  /** Keeps input from a page that a modal window or a message box covers, until `uncovered` settles. */
  ignoreInputUntil(uncovered: Promise<unknown>): void {
    const cover = (change: 1 | -1) => {
      this.#coverCount += change
      // The window may close before the message box does, or have closed before it opens.
      if (this.#isDestroyed) return
      this.#change(({ target }) =>
        target.session.send('Input.setIgnoreInputEvents', { ignore: this.#coverCount > 0 }),
      )
    }
    const uncover = () => cover(-1)
    cover(1)
    uncovered.then(uncover, uncover)
  }

  /** A click on this window then gives the focus to the message box, which can always be answered by keyboard. */
  async attachMessageBox({ x: box }: NativeWindow): Promise<void> {
    const parent = this.#native?.x
    if (!parent || !box) return
    await box.setParent(parent)
    await box.setState('MODAL', true)
  }

  /**
   * Moves the held edges as far as the smallest size and the ratio allow. The window manager may round a size to
   * the ratio, so the edges that stay are those of the press: taken from the window, they would creep along.
   */
  protected moveEdges({ edges, right, bottom, ...place }: EdgeDrag): void {
    if (this.#state !== 'normal') return
    const { x, y, width, height } = this.#bounds
    const ratio = this.#aspectRatio
    const minimum = {
      width: Math.max(this.#minimumSize.width, SMALLEST_BY_MOUSE_PX),
      height: Math.max(this.#minimumSize.height, SMALLEST_BY_MOUSE_PX),
    }

    const wanted = {
      width: edges.x > 0 ? place.x - x : edges.x < 0 ? right - place.x : width,
      height: edges.y > 0 ? place.y - y : edges.y < 0 ? bottom - place.y : height,
    }
    if (ratio && !edges.x) wanted.width = wanted.height * ratio
    const newWidth = Math.round(Math.max(wanted.width, minimum.width, minimum.height * ratio))
    const newHeight = ratio ? newWidth / ratio : Math.max(wanted.height, minimum.height)
    this.setBounds({
      x: edges.x < 0 ? right - newWidth : x,
      y: edges.y < 0 ? bottom - Math.round(newHeight) : y,
      width: newWidth,
      height: newHeight,
    })
  }

  /** Opens the window in Chromium and gives it its options. */
  protected open(browserContextId: Promise<string | undefined>): Promise<NativeWindow> {
    const { frame, parent, modal, skipTaskbar, alwaysOnTop, opacity, fullscreen } = this.#options
    this.#line = this.#openNative(browserContextId)

    if (!this.#isVisible) this.#changeOnX((x) => x.hide())
    if (frame === false) this.#changeOnX((x) => x.removeFrame())
    this.#applySizeLimits()
    if (parent) this.#changeOnX((x) => parent.#native?.x && x.setParent(parent.#native.x))
    if (parent && modal) {
      this.#changeOnX((x) => x.setState('MODAL', true))
      parent.ignoreInputUntil(once(this, 'closed'))
    }
    if (skipTaskbar) this.#changeOnX((x) => x.setState('SKIP_TASKBAR', true))
    // The window may have opened elsewhere to be on screen, or have moved as it lost its frame.
    this.#change((native) => native.setBounds(this.#bounds))
    if (alwaysOnTop) this.setAlwaysOnTop(true)
    if (opacity !== undefined) this.setOpacity(opacity)
    if (fullscreen) this.setFullScreen(true)
    queueMicrotask(() => this.#isVisible && !this.#isDestroyed && this.#noteFocus(true))
    return this.#line
  }

  protected closeNative(): void {
    this.#change((native) => native.close())
    this.#isDestroyed = true
    this.#isFocused = false
  }

  /** The window manager is asked to focus one window and tells of it later; meanwhile we must know. */
  protected abstract siblings(): readonly BaseWindow[]

  async #openNative(browserContextId: Promise<string | undefined>): Promise<NativeWindow> {
    await readDisplays()
    if (this.#isCentred) this.#bounds = this.#centredBounds()
    const native = await NativeWindow.open({
      name: 'window',
      bounds: this.#bounds,
      isFocused: this.#isVisible,
      hasFrame: this.#options.frame,
      backgroundColor: this.#options.backgroundColor,
      browserContextId: await browserContextId,
    })
    this.#native = native
    native.on('focus', (isFocused) => this.#noteFocus(isFocused))
    // Reading fails only for a window that has just closed.
    native.on('change', () => this.#catchUp().catch(() => {}))
    return native
  }

  /** Reports arrive late, and one from before our latest change would undo it. So we ask. */
  async #catchUp(): Promise<void> {
    const line = this.#line
    const { bounds, state } = await (await line).read()
    if (this.#isDestroyed || line !== this.#line) return
    this.#noteState(state)
    // A window manager that animates minimising reports the steps.
    if (state !== 'minimized') this.#noteBounds(bounds)
  }

  #change(apply: (native: NativeWindow) => unknown): void {
    if (this.#isDestroyed) throw new TypeError('Object has been destroyed')
    this.#line = this.#line.then(async (native) => {
      try {
        await apply(native)
      } catch (error) {
        if (!this.#isDestroyed) console.warn('[shell] a window refused a change:', error)
      }
      return native
    })
    // A window that couldn't be opened is reported once, by whoever opened it.
    this.#line.catch(() => {})
  }

  #changeOnX(apply: (x: XWindow) => unknown): void {
    this.#change(({ x }) => {
      if (x || isHeadless()) return x && apply(x)
      return sayOnce(
        'Without an X window manager, windows keep their frames and none stays on top.',
      )
    })
  }

  #applySizeLimits(): void {
    const fixed = this.#options.resizable === false ? this.#bounds : undefined
    const limits = { minimum: fixed ?? this.#minimumSize, maximum: fixed }
    this.#changeOnX((x) => x.setSizeLimits({ ...limits, aspectRatio: this.#aspectRatio }))
  }

  #setState(state: WindowState): void {
    const from = this.#state
    if (state === from) return
    this.#change((native) => native.changeState(from, state))
    this.#noteState(state)
    if (state === 'normal') {
      // Known before the window is there, since the next change may name only a part of its bounds.
      const bounds = this.#normalBounds
      this.#change((native) => native.setBounds(bounds))
      this.#noteBounds(bounds)
    }
  }

  #leaveState(state: WindowState): void {
    if (this.#state !== state) return
    if (state === 'minimized') this.#setState(this.#minimizedFrom)
    else this.#setState(state === 'maximized' ? 'normal' : this.#stateBefore)
  }

  #noteState(state: WindowState): void {
    const from = this.#state
    if (state === from) return
    if (from === 'normal') this.#normalBounds = this.#bounds
    // Leaving full screen never minimises a window, so what counts is the state in which it was last shown.
    const lastShown = from === 'minimized' ? this.#minimizedFrom : from
    if (state === 'minimized') this.#minimizedFrom = from
    else if (state !== lastShown) this.#stateBefore = lastShown
    this.#state = state
    for (const name of [STATE_EVENTS[from].leave, STATE_EVENTS[state].enter]) {
      if (name) emitEvent(this, name)
    }
  }

  #noteBounds(bounds: Electron.Rectangle): void {
    const { x, y, width, height } = this.#bounds
    this.#bounds = bounds
    if (bounds.x !== x || bounds.y !== y) emitEvent(this, 'move')
    if (bounds.width !== width || bounds.height !== height) emitEvent(this, 'resize')
  }

  #noteFocus(isFocused: boolean): void {
    if (isFocused === this.#isFocused || this.#isDestroyed) return
    if (isFocused) for (const sibling of this.siblings()) sibling.#noteFocus(false)
    this.#isFocused = isFocused
    emitEvent(this, isFocused ? 'focus' : 'blur')
  }

  #centredBounds(): Electron.Rectangle {
    const { parent } = this.#options
    return parent ? centred(this.#bounds, parent.getBounds()) : centredOnScreen(this.#bounds)
  }

  #limited(change: Partial<Electron.Rectangle>): Electron.Rectangle {
    const { x, y, width, height } = { ...this.#bounds, ...change }
    return {
      x: Math.round(x),
      y: Math.round(y),
      width: Math.max(Math.round(width), this.#minimumSize.width),
      height: Math.max(Math.round(height), this.#minimumSize.height),
    }
  }
}
