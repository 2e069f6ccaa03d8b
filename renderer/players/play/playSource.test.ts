/*
 * Checks which references become a player source, and with which query and keys, by running
 * `readPlaySource` on one table of cases.
 */
import { expect, test } from 'vitest'
import { readPlaySource } from './playSource.ts'

/**
 * The letters outside ASCII show that decoded Base64 is read as UTF-8 and not byte by byte.
 */
const ADDRESS = 'https://video.example/größe.m3u8'
const clearKeys = { '0a': '1b' }
const base64 = (text: string) => Buffer.from(text).toString('base64')
const played = (src: string) => ({ src, drmConfig: { clearKeys } })
const json = { src: ADDRESS, startTime: 17, drmConfig: { servers: {} } }

test.each<[name: string, reference: string, source: object | undefined]>([
  ["an address keeps the page's query", ADDRESS, played(`${ADDRESS}?token=a%2Fb&targetLatency=10`)],
  ['an encoded address gets none', base64(ADDRESS), played(ADDRESS)],
  [
    'of JSON only the known fields are taken',
    base64(JSON.stringify({ ...json, onLicenseRequest: 1 })),
    json,
  ],
  ['JSON without an address is refused', base64('{"src":7}'), undefined],
  ['so is what is no Base64', 'what?!', undefined],
])('%s', (_name, reference, source) => {
  const query = new URLSearchParams('token=a/b&targetLatency=10')
  // `toEqual` ignores fields that are `undefined`, so the absent `mimeType` doesn't count.
  expect(readPlaySource(reference, query, clearKeys)).toEqual(source)
})
