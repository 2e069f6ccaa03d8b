/*
 * Checks that the scale follows from the X screen's width in pixels and the span of all displays.
 */
import { expect, test, vi } from 'vitest'
import { findScaleFactor } from './screen.ts'

vi.mock('../browser/chromium.ts', () => ({ chromium: new Promise(() => {}) }))

// 3840 / 2195 is 1.749, rounded to 1.75. The last case spans -3072 to 1536, so 5760 / 4608 = 1.25.
test.each([
  ['one display', 3840, [[0, 2560]], 1.5],
  ['one whose width was rounded', 3840, [[0, 2195]], 1.75],
  [
    'a primary display to the right of the other',
    5760,
    [
      [0, 1536],
      [-3072, 3072],
    ],
    1.25,
  ],
])('the scale is found for %s', (_name, widthPx, displays, expected) => {
  const reports = displays.map(([left = 0, width = 0]) => ({
    bounds: { left, top: 0, width, height: 1000 },
  }))
  expect(findScaleFactor(widthPx, reports)).toBe(expected)
})
