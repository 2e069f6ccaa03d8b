/*
 * Checks that the car number is the pattern's first group, kept as text with its leading zeros.
 */
import { expect, test } from 'vitest'
import { defaultConfig } from '../../../shared/config/defaultConfig.ts'
import { findCarNumber } from './CarHeader.tsx'

const DEFAULT_PATTERN = defaultConfig.fiawecOnboardCarNumberRegex

test.each([
  ['Car #007 onboard', DEFAULT_PATTERN, '007'],
  ['Endurance race of 6 hours', DEFAULT_PATTERN, undefined],
  ['Car #51', String.raw`\d+`, undefined],
  ['Car #51', '(unclosed', '51'],
])('the stream "%s" read with %s shows the car %s', (name, pattern, number) => {
  expect(findCarNumber(name, pattern)).toBe(number)
})
