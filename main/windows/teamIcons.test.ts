/*
 * Checks the logo lookup against the whole team table and two names that must find nothing;
 * "constructor" is one that a plain object inherits.
 */
import { expect, test, vi } from 'vitest'
import { teamColorTable } from '../../shared/teams.ts'
import { getTeamIcon } from './teamIcons.ts'

vi.mock('electron', () => import('../../test/support/fakeElectron.ts'))

test('every known team name has an icon, and no other text has', () => {
  const names = [...teamColorTable.map(({ teamName }) => teamName), 'mclaren', 'constructor']
  expect(names.filter((name) => !getTeamIcon(name))).toEqual(['mclaren', 'constructor'])
})
