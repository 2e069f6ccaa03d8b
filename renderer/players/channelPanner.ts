import type { Dispatch, SetStateAction } from 'react'

export enum PanDirection {
  CENTER = 'center',
  LEFT = 'left',
  RIGHT = 'right',
}

/** What menu and keys need of a page whose sound runs through an audio graph of its own. */
export interface ChannelPannerControls {
  readonly setPanDirection: Dispatch<SetStateAction<PanDirection>>
  /** The audio output device. */
  readonly sinkId?: string
  readonly setSinkId: (deviceId: string) => void | Promise<void>
}
