/*
 * Checks the country lookups and the flags together, including that the two country tables and the
 * set of flag pictures agree with each other.
 */
import { render } from '@testing-library/react'
import { expect, test } from 'vitest'
import { CountryFlag } from './CountryFlag.tsx'
import { countriesById } from './countries.ts'
import { findMeetingCountry, meetingCountries } from './meetingCountries.ts'

/**
 * Undefined when the component draws no image.
 */
function pictureOf(code: string | undefined) {
  return render(<CountryFlag countryCode={code} />).container.querySelector('img')?.src
}

// '01' finds nothing because keys are compared as text, not as numbers.
test('a key is found as a number or as its exact decimal text', () => {
  const names = [1, '1', '01', 194, undefined].map((key) => countriesById(key)?.countryName)
  expect(names).toEqual(['Spain', 'Spain', undefined, undefined, undefined])
  const places = [21, '21', 20, undefined].map((key) => findMeetingCountry(key)?.location)
  expect(places).toEqual(['Yas Marina', 'Yas Marina', undefined, undefined])
})

// A new meeting country therefore needs a flag and a matching `isoCode2` under the same key. The
// code is passed as the message to name the failing entry.
test('every meeting country has a flag, and both tables agree on its code', () => {
  for (const { key, code } of meetingCountries) {
    expect(pictureOf(code), code).toBeDefined()
    expect(countriesById(key)?.isoCode2).toBe(code)
  }
})

test('a flag is drawn for known codes in capitals only', () => {
  expect(pictureOf('GB')).toContain('1f1ec-1f1e7')
  expect(pictureOf('SF')).toBe(pictureOf('FR'))
  expect(['gb', 'XX', undefined].map(pictureOf)).toEqual([undefined, undefined, undefined])
})
