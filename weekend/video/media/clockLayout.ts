import { FRAMES_PER_SECOND } from '../loop.ts'

export interface Area {
  readonly x: number
  readonly y: number
  readonly width: number
  readonly height: number
}

/** Pictures are laid out at this size, whatever size they are encoded in. */
export const CANVAS = { width: 1280, height: 720 } as const

/** The seconds in binary, highest bit first; a light square is a one. */
export const SECOND_SQUARES: readonly Area[] = Array.from({ length: 6 }, (_, index) => ({
  x: 490 + index * 52,
  y: 268,
  width: 40,
  height: 40,
}))

/** A bar that fills once a second: it has one more light cell in each frame, none in the first. */
export const FRAME_BAR: Area = { x: 490, y: 320, width: 300, height: 10 }
export const FRAME_CELL_WIDTH = FRAME_BAR.width / FRAMES_PER_SECOND
