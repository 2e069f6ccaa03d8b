/*
 * Puts the markup of a team's logo file inside an svg element that carries the theme's text
 * colour. The shared team module decides whose file is used, also when no team is given.
 */
import { useTheme } from '@mui/material/styles'
import type { SVGProps } from 'react'
import { getLogoOwner, type RacingTeam } from '../../../shared/teams.ts'

/**
 * Loaded eagerly as raw text, so a logo is there at the first render. The keys are paths relative
 * to the base folder, and a name without a file gives an empty picture.
 */
const LOGOS = import.meta.glob<string>('./*.svg', {
  base: '../../../shared/teamLogos',
  query: '?raw',
  import: 'default',
  eager: true,
})

export function TeamLogo({ team, ...props }: { team?: RacingTeam } & SVGProps<SVGSVGElement>) {
  const { palette } = useTheme()
  return (
    <svg
      viewBox="0 0 120 120"
      aria-hidden="true"
      color={palette.text.primary}
      // biome-ignore lint/security/noDangerouslySetInnerHtml: our own files, inline so that they take the text colour
      dangerouslySetInnerHTML={{ __html: LOGOS[`./${getLogoOwner(team)}.svg`] ?? '' }}
      {...props}
    />
  )
}
