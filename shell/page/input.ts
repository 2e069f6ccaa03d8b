import type { FromPage } from '../ipc/wire.ts'

const MIDDLE_BUTTON = 1
const HISTORY_BUTTONS: Record<number, 'browser-backward' | 'browser-forward'> = {
  3: 'browser-backward',
  4: 'browser-forward',
}

/** Where the pointer last was in this page; a menu opens there. */
export const pointer = { x: 0, y: 0 }

/** Keeps a browser's habits out of the page, and reports what Electron would see for itself. */
export function watchInput(send: (message: FromPage) => void): void {
  function open(url: string | URL = 'about:blank', name = '', features = ''): null {
    send({ type: 'open', url: new URL(url, document.baseURI).href, name, features })
    return null
  }
  window.open = open

  function openLink(event: MouseEvent): void {
    const link = event.composedPath().find((node) => node instanceof HTMLAnchorElement)
    if (!link?.href || event.defaultPrevented || event.button > MIDDLE_BUTTON) return
    const isModified = event.ctrlKey || event.metaKey || event.shiftKey
    if (link.target === '_blank' || event.button === MIDDLE_BUTTON || isModified) {
      event.preventDefault()
      open(link.href)
    }
  }
  addEventListener('click', openLink)
  addEventListener('auxclick', openLink)

  function trackPointer(event: PointerEvent): void {
    Object.assign(pointer, { x: event.clientX, y: event.clientY })
    // A drag needs the exact place at once; a hovering pointer isn't worth the traffic.
    if (event.buttons) send({ type: 'pointer', x: event.screenX, y: event.screenY })
  }
  addEventListener('pointerdown', trackPointer, { capture: true, passive: true })
  addEventListener('pointermove', trackPointer, { capture: true, passive: true })

  // Chromium doesn't know when a window manager made its window full screen, and would do it once more.
  addEventListener('keydown', (event) => {
    if (event.key !== 'F11' || event.defaultPrevented) return
    event.preventDefault()
    if (!event.repeat) send({ type: 'full-screen-key' })
  })

  addEventListener('contextmenu', (event) => event.preventDefault())
  addEventListener('mouseup', (event) => {
    const command = HISTORY_BUTTONS[event.button]
    if (!command) return
    event.preventDefault()
    send({ type: 'history-button', command })
  })
}

/**
 * A frame can't tell the main process, so Chromium opens its pop-up, which the shell hears of and
 * closes. One that shared the frame's process would leave the frame frozen.
 */
export function openWithoutOpener(): void {
  const open = window.open.bind(window)
  window.open = (url, name, features = '') => open(url, name, `${features},noopener`)
}
