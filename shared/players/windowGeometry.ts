export const PLAYER_ASPECT_RATIO = 16 / 9

export interface Size {
  readonly width: number
  readonly height: number
}

export interface Bounds extends Size {
  readonly x: number
  readonly y: number
}

/** `x` and `y` are shares of the work area; `width` and `height` add shares of the window's size. */
export interface SnappingRegion extends Bounds {
  readonly label: string
}

export interface SizePreset {
  readonly label: string
  /** A share of the screen's width when relative, a height in pixels when absolute. */
  readonly value: number
  readonly type: 'relative' | 'absolute'
}

export const snappingRegions = {
  topLeft: { label: 'Top Left', x: 0, y: 0, width: 0, height: 0 },
  topCenter: { label: 'Top Center', x: 0.5, y: 0, width: -0.5, height: 0 },
  topRight: { label: 'Top Right', x: 1, y: 0, width: -1, height: 0 },
  centerLeft: { label: 'Center Left', x: 0, y: 0.5, width: 0, height: -0.5 },
  center: { label: 'Center', x: 0.5, y: 0.5, width: -0.5, height: -0.5 },
  centerRight: { label: 'Center Right', x: 1, y: 0.5, width: -1, height: -0.5 },
  bottomLeft: { label: 'Bottom Left', x: 0, y: 1, width: 0, height: -1 },
  bottomCenter: { label: 'Bottom Center', x: 0.5, y: 1, width: -0.5, height: -1 },
  bottomRight: { label: 'Bottom Right', x: 1, y: 1, width: -1, height: -1 },
} as const satisfies Record<string, SnappingRegion>

const relative = (label: string, value: number): SizePreset => ({ label, value, type: 'relative' })
const lines = (value: number): SizePreset => ({ label: `${value}p`, value, type: 'absolute' })

/** Keyed by their heading in the menu. */
export const sizePresetsGrouped: Readonly<Record<string, readonly SizePreset[]>> = {
  '': [relative('Whole screen', 1), relative('Half screen', 1 / 2)],
  Thirds: [1, 2].map((count) => relative(`${count}/3rd`, count / 3)),
  Fourths: [1, 2, 3].map((count) => relative(`${count}/4th`, count / 4)),
  Fifths: [1, 2, 3, 4].map((count) => relative(`${count}/5th`, count / 5)),
  Sixths: [1, 2, 3, 4, 5].map((count) => relative(`${count}/6th`, count / 6)),
  'Exact resolution': [1080, 720, 480, 360, 240].map(lines),
}

export function getSnappedPosition(
  region: SnappingRegion,
  size: Size,
  workArea: Bounds,
): [x: number, y: number] {
  // Electron refuses the -0 that a small negative number is rounded to.
  return [
    Math.round(workArea.x + workArea.width * region.x + size.width * region.width) || 0,
    Math.round(workArea.y + workArea.height * region.y + size.height * region.height) || 0,
  ]
}

export function getPresetSize({ type, value }: SizePreset, screenWidth: number): Size {
  // Rounded up, or a window manager that keeps the ratio would take a line off the height.
  if (type === 'absolute') return { width: Math.ceil(value * PLAYER_ASPECT_RATIO), height: value }
  const width = Math.round(screenWidth * value)
  return { width, height: Math.round(width / PLAYER_ASPECT_RATIO) }
}
