import { createRequire } from 'node:module'
import type { BrowserWindow } from 'electron'
import { appFilePath } from '../appFiles.ts'

/** An optional add-on that has the system move a window as if by its title bar, with snapping. */
interface NativeDragComponent {
  isSupported(): boolean
  startDrag(windowHandle: Buffer): boolean
}

let loaded: { readonly component: NativeDragComponent | undefined } | undefined

export function isNativeDragAvailable(): boolean {
  loaded ??= { component: loadComponent() }
  return loaded.component !== undefined
}

/** Returns true when the system has taken over moving the window. */
export function startNativeDrag(target: BrowserWindow): boolean {
  if (!isNativeDragAvailable()) return false
  try {
    return loaded?.component?.startDrag(target.getNativeWindowHandle()) === true
  } catch (error) {
    console.warn('[native-drag] startDrag failed', error)
    return false
  }
}

function loadComponent(): NativeDragComponent | undefined {
  if (process.platform === 'linux') return undefined
  try {
    const load = createRequire(import.meta.url)
    const component: NativeDragComponent = load(appFilePath('main', 'nativeDrag.node'))
    return component.isSupported() ? component : undefined
  } catch (error) {
    console.warn('[native-drag] unavailable, falling back to manual drag', error)
    return undefined
  }
}
