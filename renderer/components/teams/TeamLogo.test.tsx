/*
 * Renders the logo of every team and compares the markup, to catch a missing or a doubled picture.
 */
import { render } from '@testing-library/react'
import { expect, test } from 'vitest'
import { RacingTeam } from '../../../shared/teams.ts'
import { TeamLogo } from './TeamLogo.tsx'

const draw = (team?: RacingTeam) => render(<TeamLogo team={team} />).container.innerHTML

test('every team has a picture of its own, and an unknown one borrows the first', () => {
  const pictures = Object.values(RacingTeam).map(draw)

  expect(pictures.filter((picture) => !picture.includes('<path'))).toEqual([])
  // One fewer than the teams, because the unknown team repeats the first picture.
  expect(new Set(pictures).size).toBe(pictures.length - 1)
  expect([draw(), draw(RacingTeam.UNKNOWN)]).toEqual([pictures[0], pictures[0]])
})
