/*
 * Pins the edges of the countdown text and of the session kind read from a preamble.
 */
import { expect, test } from 'vitest'
import { formatTimeToGo, getSessionKind } from './timeText.ts'

test('the time to go has hours only from one hour on', () => {
  // `parseInt` cuts "59.9" to 59; an empty text gives NaN, which fails `>= 0` just as -4 does.
  const texts = ['3725', '3600', '59.9', '', '-4'].map(formatTimeToGo)
  expect(texts).toEqual(['1:02:05', '1:00:00', '00:59', '—', '—'])
})

test('a preamble names the kind of session', () => {
  expect(['PF.1', 'Q2.x', 'R2.1', 'W.1'].map(getSessionKind)).toEqual(['P', 'Q2', 'R', undefined])
})
