/*
 * Gives the window's inner size and renders the component again when it changes.
 */
import { useSyncExternalStore } from 'react'

export function useWindowSize(): { readonly width: number; readonly height: number } {
  // Each snapshot is a plain number. A fresh object per call would never compare equal, and React
  // would render without end.
  return {
    width: useSyncExternalStore(followResizes, () => window.innerWidth),
    height: useSyncExternalStore(followResizes, () => window.innerHeight),
  }
}

/**
 * Defined outside the hook so that its identity is stable and React doesn't subscribe anew at each
 * render.
 */
export function followResizes(listener: () => void) {
  window.addEventListener('resize', listener)
  return () => window.removeEventListener('resize', listener)
}
