import { EventEmitter } from 'node:events'
import { setTimeout as delay } from 'node:timers/promises'
import { screen } from '../system/screen.ts'
import { connectToX, type XServer } from './xServer.ts'

/** A busy window manager can take many seconds to adopt the windows of a restored setup. */
const SEARCH_TIMEOUT_MS = 20_000
const CLIENT_MESSAGE = 33
const TO_WINDOW_MANAGER = 0x18_0000
const PROPERTY_CHANGE = 0x40_0000
const ASPECT_DENOMINATOR = 9000
const SIZE_HINT_WORDS = 18
const HINT = { minimumSize: 16, maximumSize: 32, aspect: 128 }

export type XState = 'ABOVE' | 'FULLSCREEN' | 'HIDDEN' | 'MAXIMIZED_HORZ' | 'MODAL' | 'SKIP_TASKBAR'

export interface SizeLimits {
  readonly minimum: Electron.Size
  readonly maximum?: Electron.Size
  /** 0 for any. */
  readonly aspectRatio: number
}

/** What a window manager can do with a window and Chromium has no command for. */
export class XWindow {
  readonly #server: XServer
  readonly #states = new Set<XState>()
  #hidesFullScreen = false
  readonly id: number

  constructor(server: XServer, id: number) {
    this.#server = server
    this.id = id
  }

  /**
   * The window whose title holds `key`; absent without an X server or a window manager.
   *
   * A window manager that is too busy to adopt a window reads the window's properties when it does,
   * so an unwanted frame is declined before that. The time limit runs from `opened`, because
   * Chromium can take seconds over a burst of new windows.
   */
  static async find(
    key: string,
    { hasFrame, opened }: { hasFrame: boolean; opened: Promise<unknown> },
  ): Promise<XWindow | undefined> {
    const server = await connectToX()
    if (!server) return undefined
    const [manager] = await server.readWords(server.root, '_NET_SUPPORTING_WM_CHECK')
    let deadline = Number.POSITIVE_INFINITY
    const startLimit = () => {
      deadline = Date.now() + SEARCH_TIMEOUT_MS
    }
    opened.then(startLimit, startLimit)

    let waiting: XWindow | undefined
    while (manager && Date.now() < deadline) {
      const adoptedIds = await server.readWords(server.root, '_NET_CLIENT_LIST')
      const adopted = await findByTitle(server, adoptedIds, key)
      if (adopted) return adopted
      if (!waiting && Number.isFinite(deadline)) {
        waiting = await findByTitle(server, await server.readTopWindows(), key)
        if (!hasFrame) await waiting?.removeFrame()
      }
      await delay(4)
    }
    return waiting
  }

  removeFrame(): Promise<void> {
    return this.#server.write(this.id, '_MOTIF_WM_HINTS', '_MOTIF_WM_HINTS', [2, 0, 0, 0, 0])
  }

  setParent(parent: XWindow): Promise<void> {
    return this.#server.write(this.id, 'WM_TRANSIENT_FOR', 'WINDOW', [parent.id])
  }

  setOpacity(opacity: number): Promise<void> {
    const word = Math.round(opacity * 0xffff_ffff)
    return this.#server.write(this.id, '_NET_WM_WINDOW_OPACITY', 'CARDINAL', [word])
  }

  async setSizeLimits({ minimum, maximum, aspectRatio }: SizeLimits): Promise<void> {
    const { scaleFactor } = screen.getPrimaryDisplay()
    const toPixels = (size?: Electron.Size) =>
      [size?.width ?? 0, size?.height ?? 0].map((length) => Math.round(length * scaleFactor))
    const present = await this.#server.readWords(this.id, 'WM_NORMAL_HINTS')
    const hints = Array.from({ length: SIZE_HINT_WORDS }, (_, index) => present[index] ?? 0)
    const otherFlags = (hints[0] ?? 0) & ~(HINT.maximumSize | HINT.aspect)
    const aspect = [Math.round(aspectRatio * ASPECT_DENOMINATOR), ASPECT_DENOMINATOR]
    hints[0] =
      otherFlags |
      HINT.minimumSize |
      (maximum ? HINT.maximumSize : 0) |
      (aspectRatio && HINT.aspect)
    hints.splice(5, 4, ...toPixels(minimum), ...toPixels(maximum))
    hints.splice(11, 4, ...aspect, ...aspect)
    await this.#server.write(this.id, 'WM_NORMAL_HINTS', 'WM_SIZE_HINTS', hints)
  }

  async setState(state: XState, isOn: boolean): Promise<void> {
    if (isOn) this.#states.add(state)
    else this.#states.delete(state)
    const server = this.#server
    const message = Buffer.alloc(32)
    message.set([CLIENT_MESSAGE, 32])
    const words = [this.id, await server.atom('_NET_WM_STATE'), Number(isOn)]
    words.push(await server.atom(`_NET_WM_STATE_${state}`))
    for (const [index, word] of words.entries()) message.writeUInt32LE(word, 4 + index * 4)
    server.client.SendEvent(server.root, 0, TO_WINDOW_MANAGER, message)
  }

  /** The window manager's word, since its keys and menus change states too. */
  async hasState(state: XState): Promise<boolean> {
    if (state === 'FULLSCREEN' && this.#hidesFullScreen) return true
    const states = await this.#server.readWords(this.id, '_NET_WM_STATE')
    return states.includes(await this.#server.atom(`_NET_WM_STATE_${state}`))
  }

  /** Calls back each time the window manager shows the window again after it was minimised. */
  onRestored(listener: () => void): void {
    let wasHidden = false
    const events = new EventEmitter().on('event', async () => {
      // Reading fails only for a window that has just closed.
      const isHidden = await this.hasState('HIDDEN').catch(() => false)
      if (wasHidden && !isHidden) listener()
      wasHidden = isHidden
    })
    this.#server.client.event_consumers[this.id] = events
    this.#server.client.ChangeWindowAttributes(this.id, { eventMask: PROPERTY_CHANGE })
  }

  stopEvents(): void {
    delete this.#server.client.event_consumers[this.id]
  }

  async isActive(): Promise<boolean> {
    const [active] = await this.#server.readWords(this.#server.root, '_NET_ACTIVE_WINDOW')
    return active === this.id
  }

  /**
   * Changes what other programs read of the window's states. The window manager keeps its own record, and may write
   * that again at any time.
   */
  async showFullScreen(isShown: boolean): Promise<void> {
    if (!isShown) this.#hidesFullScreen = true
    const server = this.#server
    const fullScreen = await server.atom('_NET_WM_STATE_FULLSCREEN')
    const states = await server.readWords(this.id, '_NET_WM_STATE')
    if (states.includes(fullScreen) !== isShown) {
      const others = states.filter((state) => state !== fullScreen)
      const changed = isShown ? [...others, fullScreen] : others
      await server.write(this.id, '_NET_WM_STATE', 'ATOM', changed)
    }
    this.#hidesFullScreen = !isShown
  }

  /** Without a window manager nobody acts on states. */
  async isManaged(): Promise<boolean> {
    const { root } = this.#server
    return (await this.#server.readWords(root, '_NET_SUPPORTING_WM_CHECK')).length > 0
  }

  hide(): void {
    this.#server.client.UnmapWindow(this.id)
  }

  async show(): Promise<void> {
    this.#server.client.MapWindow(this.id)
    // The window manager forgets the states of a window that was hidden.
    for (const state of [...this.#states]) await this.setState(state, true)
  }

  raise(): void {
    this.#server.client.RaiseWindow(this.id)
  }
}

async function findByTitle(
  server: XServer,
  ids: readonly number[],
  key: string,
): Promise<XWindow | undefined> {
  const titles = await Promise.all(
    ids.map((id) => server.read(id, '_NET_WM_NAME').then(String, () => '')),
  )
  const id = ids[titles.findIndex((title) => title.includes(key))]
  return id ? new XWindow(server, id) : undefined
}
