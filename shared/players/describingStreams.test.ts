/*
 * Checks the words and codes that describe a stream: its session kind, quality, language and
 * delivery network.
 */
import { expect, test } from 'vitest'
import { getCdnType } from './cdnType.ts'
import { getLanguageLabel, getQualityLabel, getTrackLabel, type VideoQuality } from './labels.ts'
import { getSessionKind } from './streamData.ts'

test.each([
  ['F2 Practice', 'fp1'],
  ['Free Practice 2', 'fp2'],
  ['Practice Highlights', 'unknown'],
  ['Sprint Qualifying', 'ss'],
  ['Sprint Shootout', 'sprint'],
  ['Race Qualifying', 'quali'],
  ['Pre-Race Show', 'race'],
])('the session "%s" is of the kind %s', (title, kind) => {
  expect(getSessionKind(title)).toBe(kind)
})

// A height of 1081 is past the 1080 rung and takes the next name, while 5000 is past the last and
// shows itself. Below 4,000,000 bits per second the rate rounds to tenths, so 3,960,000 gives 4.
test.each<[VideoQuality, string]>([
  [{ height: 1080, bitrate: 6_500_000, frameRate: 50 }, 'HD 1080p (7Mbit 50fps)'],
  [{ height: 1081, bitrate: 3_349_000 }, 'HD 1440p (3.3Mbit)'],
  [{ height: 5000, bitrate: 3_960_000, frameRate: 0 }, '5000p (4Mbit)'],
  [{ height: 0, bitrate: 128_000, mimeType: 'audio/mp4' }, '0.1Mbit'],
])('the quality %j is called %s', (quality, label) => {
  expect(getQualityLabel(quality)).toBe(label)
})

// A missing code is read as "und", which maps to FX.
test('a language goes by its own name, or by its code', () => {
  const codes = ['ENG', undefined, 'ita', 'ja']
  expect(codes.map(getLanguageLabel)).toEqual(['English', 'FX', 'ita', '日本語'])
  expect(codes.map((lang) => getTrackLabel({ lang }))).toEqual(['English', 'FX', 'ita', 'ja'])
})

// Markers match in either case, and an empty address still counts as one.
test('an address tells its delivery network, where that has a marker', () => {
  const addresses = ['https://video.AKAMAIZED.net/a', 'https://video.test', '', undefined]
  expect(addresses.map(getCdnType)).toEqual(['akamai', 'unknown', 'unknown', undefined])
})
