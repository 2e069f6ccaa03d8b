/*
 * Checks the colour helpers by measuring their results with the UI library's own contrast
 * function, so the expectations are ratios and not fixed colours. Input that can't be parsed or
 * improved has to come back unchanged, or as `undefined` from the distance.
 */
import { getContrastRatio } from '@mui/material/styles'
import { expect, test } from 'vitest'
import { colorDistance, ensureContrast, ensureContrastOverPicture } from './contrast.ts'

test.each([
  ['#fff500', '#fff', 3],
  ['#fff500', '#fff', 4.5],
  ['#900000', '#000', 3],
])('%s on %s is changed just enough to reach %d', (color, background, ratio) => {
  const reached = getContrastRatio(ensureContrast(color, background, ratio), background)
  expect(reached).toBeGreaterThanOrEqual(ratio)
  // The upper bound fails a result that overshoots, such as plain black or white.
  expect(reached).toBeLessThan(ratio + 0.08)
})

test.each([
  ['#e21e19', 'rgba(255, 255, 255, 0.7)', '#b3b3b3'],
  ['#ff8000', 'rgba(0, 0, 0, 0.6)', '#666'],
])('%s on a plate of %s can be read over any picture', (color, plate, weakest) => {
  // `weakest` is the plate over its worst picture: white at 0.7 over black gives 0.7 * 255, about
  // 179 or #b3.
  const reached = getContrastRatio(ensureContrastOverPicture(color, plate), weakest)
  expect(reached).toBeGreaterThan(4.45)
  expect(reached).toBeLessThan(4.6)
})

test.each([
  ['is readable already', '#E8002D', '#fff', 3],
  ['is no colour', 'rosso', '#fff', 3],
  ['stands on no colour', '#fff500', 'paper', 3],
  ['can never reach the ratio', '#888', '#757575', 7],
])('a colour that %s comes back as it was written', (_name, color, background, ratio) => {
  // In the last case black and white both reach only about 4.6 on #757575, so 7 is out of range.
  expect(ensureContrast(color, background, ratio)).toBe(color)
})

test.each([
  ['#000', '#fff', expect.closeTo(1, 7)],
  ['#f00', '#00f', expect.closeTo(0.537, 3)],
  ['hsl(0, 100%, 50%)', '#ff000080', 0],
  ['color(display-p3 1 0 0)', '#f00', undefined],
  ['#zzz', '#f00', undefined],
])('the distance from %s to %s', (a, b, distance) => {
  // `toEqual` accepts the `closeTo` matchers in the table as well as plain values.
  expect(colorDistance(a, b)).toEqual(distance)
})
