/*
 * Checks which stream gets which prompt role, including that `onAnyVideo` lifts the live condition
 * and gives other titles the international role.
 */
import { expect, test } from 'vitest'
import { dotdPromptRoleForStream } from './promptRole.ts'

test.each([
  ['INTERNATIONAL', 'LIVE', false, 'international'],
  ['F1 LIVE', 'LIVE', false, 'f1-live'],
  ['VAR', 'LIVE', false, undefined],
  ['INTERNATIONAL', 'REPLAY', false, undefined],
  ['F1 LIVE', 'REPLAY', true, 'f1-live'],
  ['VAR', 'REPLAY', true, 'international'],
])('%s, %s, on any video %s: %s', (streamTitle, contentSubtype, onAnyVideo, expected) => {
  expect(dotdPromptRoleForStream({ streamTitle, contentSubtype, onAnyVideo })).toBe(expected)
})
