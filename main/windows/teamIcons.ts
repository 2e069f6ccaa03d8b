import type { NativeImage } from 'electron'
import { teamNameToRacingTeam } from '../../shared/teams.ts'
import { pngToNativeImage } from './icons.ts'

const PICTURES = import.meta.glob<string>('./*.png', {
  base: '../../shared/teamLogos',
  query: '?inline',
  import: 'default',
  eager: true,
})

const icons = new Map(
  Object.entries(PICTURES).map(([file, picture]) => [file, pngToNativeImage(picture)]),
)

/** Returns the team's logo for a native menu, or `undefined` for a team that we don't know. */
export function getTeamIcon(teamName: string): NativeImage | undefined {
  const team = teamNameToRacingTeam[teamName]
  return team && icons.get(`./${team}.png`)
}
