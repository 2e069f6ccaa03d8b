/*
 * Checks the fallbacks of the picture lookups: from season to newest season, and from there to the
 * default headshot or the season's first team.
 */
import { expect, test, vi } from 'vitest'
import { getDriverHeadshot, getDriverPortrait } from './headshots.ts'

// The built-in entries are all one drawing, which couldn't tell one choice from another.
vi.mock('./driverPictures.ts', () => ({
  HEADSHOTS_BY_SEASON: { MAA: { 2023: 'newest', 2019: 'oldest' } },
  DEFAULT_HEADSHOTS: { MAA: 'unused', QUI: 'default' },
  PORTRAITS_BY_SEASON: {
    MAA: { 2025: { racingbulls: 'first', redbullracing: 'second' }, 2024: { rb: 'earlier' } },
  },
}))

// 2020 has no entry and gets the newest picture, not the nearest. Codes are matched with their
// case, so "maa" finds nothing.
test.each([
  ['MAA', '2019', 'oldest'],
  ['MAA', 2020, 'newest'],
  ['MAA', undefined, 'newest'],
  ['QUI', 2023, 'default'],
  ['maa', 2023, undefined],
])('the headshot of %s in %s is %s', (tla, season, picture) => {
  expect(getDriverHeadshot(tla, season)).toBe(picture)
})

// The 2024 entry has no key "redbullracing", so its only team stands in.
test.each([
  ['MAA', 2025, 'Red Bull Racing', 'second'],
  ['MAA', 2024, 'Red Bull Racing', 'earlier'],
  ['MAA', 2020, undefined, 'first'],
  ['QUI', 2025, 'McLaren', undefined],
])('the portrait of %s in %s for %s is %s', (tla, season, team, picture) => {
  expect(getDriverPortrait(tla, season, team)).toBe(picture)
})
