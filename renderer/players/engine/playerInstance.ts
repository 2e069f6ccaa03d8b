import type { RefObject } from 'react'
import type { shaka } from './shaka.ts'

/** The handle by which a page drives its player. */
export interface OpenPlayerInstance {
  readonly player: shaka.Player
  readonly ui: shaka.ui.Overlay
  readonly video: HTMLVideoElement
  /** Holds the video and the overlay. */
  readonly uiContainer: HTMLElement
  readonly label?: string
}

/** Empty until the engine exists, and again once it is gone. */
export type PlayerInstanceRef = RefObject<OpenPlayerInstance | null>
