// The shell's script in every document. It runs before the page's own, and runs the preload script.
import { type FromPage, PAGE_GLOBAL, pack, SEND_BINDING, unpack } from '../ipc/wire.ts'
import { disableBrowserKeys } from './browserKeys.ts'
import { closeMenu, showMenu } from './contextMenu.ts'
import { resizeByEdges } from './edges.ts'
import { openWithoutOpener, watchInput } from './input.ts'
import { createIpcRenderer } from './ipcRenderer.ts'

export interface PageSettings {
  readonly process: Pick<NodeJS.Process, 'platform' | 'arch'>
  readonly resizesByEdges: boolean
}

type Preload = (require: (name: string) => unknown, process: object, exports: object) => void

const contextBridge: Pick<Electron.ContextBridge, 'exposeInMainWorld'> = {
  exposeInMainWorld(name, value) {
    // Without `writable` and `configurable` the global is fixed: the page can't reassign it, and
    // exposing another value under the same name throws.
    Object.defineProperty(window, name, { value, enumerable: true })
  },
}

export function start(settings: PageSettings, preload: Preload): void {
  const binding: ((text: string) => void) | undefined = Reflect.get(window, SEND_BINDING)
  // The binding is kept in a local variable and taken off the window, so scripts that run later
  // don't find it there.
  Reflect.deleteProperty(window, SEND_BINDING)
  disableBrowserKeys()
  // A frame, or a document without the binding, stops here: it gets no IPC, and the preload script
  // doesn't run in it.
  if (!binding || window !== window.top) {
    openWithoutOpener()
    return
  }

  const send = (message: FromPage) => binding(pack(message))
  const { ipcRenderer, receive } = createIpcRenderer(send)
  // Not enumerable by default. `showMenu` and `closeMenu` are the names that `Menu` passes to
  // `callPageScript`.
  Object.defineProperty(window, PAGE_GLOBAL, {
    value: { receive: (text: string) => receive(unpack(text)), pack, showMenu, closeMenu },
  })
  if (settings.resizesByEdges) resizeByEdges(send)
  watchInput(send)

  function require(name: string) {
    if (name !== 'electron') throw new Error(`module not found: ${name}`)
    return { contextBridge, ipcRenderer }
  }
  try {
    // Runs last, when `window.open` and the shell's listeners are already in place. If it throws,
    // they stay, and the error is sent on.
    preload(require, { ...settings.process, env: {} }, {})
  } catch (error) {
    send({ type: 'preload-error', error })
  }
}
