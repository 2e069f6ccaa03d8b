/*
 * Checks that a wildcard host pattern covers the domain itself and its subdomains, but neither
 * lookalike names nor another scheme.
 */
import { expect, test } from 'vitest'
import { hostSet } from './hostSet.ts'

test.each([
  ['https://example.com/', true],
  ['https://a.b.example.com/', true],
  ['https://evilexample.com/', false],
  ['https://example.com.evil.example/', false],
  ['http://a.example.com/', false],
])('"*.example.com" over https has %s: %s', (address, expected) => {
  expect(hostSet(['https'], ['*.example.com']).has(new URL(address))).toBe(expected)
})
