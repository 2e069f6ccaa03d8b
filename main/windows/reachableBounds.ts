import { screen } from 'electron'
import { modulo } from '../../shared/numbers.ts'
import type { Bounds } from '../../shared/players/windowGeometry.ts'

/** Saved bounds that meet no display's work area are moved, and shrunk to fit, into the primary one. */
export function toReachableBounds(bounds: Bounds): Bounds {
  if (screen.getAllDisplays().some(({ workArea }) => overlap(bounds, workArea))) return bounds

  const { workArea } = screen.getPrimaryDisplay()
  const scale = Math.min(1, workArea.width / bounds.width, workArea.height / bounds.height)
  const width = Math.round(bounds.width * scale)
  const height = Math.round(bounds.height * scale)
  return {
    x: wrapInto(bounds.x, width, workArea.x, workArea.width),
    y: wrapInto(bounds.y, height, workArea.y, workArea.height),
    width,
    height,
  }
}

function overlap(a: Bounds, b: Bounds): boolean {
  return a.x < b.x + b.width && b.x < a.x + a.width && a.y < b.y + b.height && b.y < a.y + a.height
}

/** Wrapping around keeps the windows of a lost display apart, where clamping would stack them at one edge. */
function wrapInto(start: number, size: number, areaStart: number, areaSize: number): number {
  const offset = modulo(start - areaStart, areaSize)
  return areaStart + Math.min(offset, areaSize - size)
}
