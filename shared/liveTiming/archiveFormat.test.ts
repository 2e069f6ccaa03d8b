/*
 * Checks the archive parser together with the real decompression: which lines become patches, how
 * times shift and which lines throw.
 */
import { deflateRawSync } from 'node:zlib'
import { expect, test } from 'vitest'
import { parseReplayPatches, stripBom } from './archiveFormat.ts'
import { decompressTimeSeries } from './compression.ts'

test('an archive file gives a patch for each finished line', () => {
  // The `[]` line parses but changes nothing, and the last line has no line end, so one patch
  // remains. Its time is 3,600,000 + 120,000 + 3,456 ms.
  const text =
    '\uFEFF01:02:03.456{"CurrentLap":1}\r\n01:02:03.500[]\r\n01:02:04.000{"CurrentLap":2}'
  expect(parseReplayPatches('LapCount', stripBom(text), decompressTimeSeries)).toEqual([
    { ts: 3_723_456, originalTs: 3_723_456, topic: 'LapCount', data: { CurrentLap: 1 } },
  ])
})

test('positions are inflated and take effect earlier than they were recorded', () => {
  // The non-ASCII letter shows that the inflated bytes are read as UTF-8.
  const payload = deflateRawSync('{"Name":"São Paulo"}').toString('base64')
  const patches = parseReplayPatches(
    'Position',
    `00:00:02.000"${payload}"\r\n`,
    decompressTimeSeries,
  )
  // The engine's events reach the main process as clones.
  expect(structuredClone(patches)).toEqual([
    { ts: 200, originalTs: 2000, topic: 'Position', data: { Name: 'São Paulo' } },
  ])
})

// In turn: JSON that breaks off, twelve characters that are no time before valid JSON, and a
// payload that can't be decompressed.
test.each([
  ['LapCount', '00:00:02.000{"Curr'],
  ['LapCount', 'not a time!!{}'],
  ['CarData', '00:00:02.000"bm90IGRlZmxhdGVk"'],
] as const)('a bad line of %s fails the file: %s', (topic, line) => {
  expect(() => parseReplayPatches(topic, `${line}\r\n`, decompressTimeSeries)).toThrow()
})
