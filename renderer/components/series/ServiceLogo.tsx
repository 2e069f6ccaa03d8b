/*
 * Draws a logo for a streaming service as inline SVG, from a table that holds its name, colour and
 * circuit path. The one base colour yields the background gradient, the track and, in light mode,
 * the text, so a new service needs no separate dark palette. The theme's mode decides whether the
 * shades go towards black or white.
 */
import { darken, lighten, useTheme } from '@mui/material/styles'
import { type SVGProps, useId } from 'react'
import { DISPLAY_FONT } from '../../main_window/kit/theme.ts'

/** Pictures of our own: each service's name beside a circuit of the kind that its series races on. */
const SERVICES = {
  f1tv: {
    name: 'F1 TV',
    color: '#e10600',
    circuit:
      'M96 68H140Q152 68 147 57L132 24Q127 14 121 24L116 34Q113 40 106 37L99 34Q90 31 90 41V62Q90 68 96 68Z',
  },
  indycar: {
    name: 'IndyCar',
    color: '#1e78e6',
    circuit: 'M108 26H134Q148 26 148 40V50Q148 64 134 64H108Q94 64 94 50V40Q94 26 108 26Z',
  },
  nascar: {
    name: 'NASCAR',
    color: '#e69500',
    circuit: 'M109 26H133A16 16 0 0 1 140 56L127 63Q121 66 115 63L102 56A16 16 0 0 1 109 26Z',
  },
  fiawec: {
    name: 'FIAWEC+',
    color: '#00a693',
    circuit:
      'M101 22Q106 16 113 21L147 56Q153 65 143 68L130 71Q123 72 120 65T110 56Q97 56 96 44Q95 29 101 22Z',
  },
} as const

export type ServiceId = keyof typeof SERVICES

/** A 16:9 picture in a light and a dark form. Give it a width or a height. */
export function ServiceLogo({
  service,
  ...props
}: { service: ServiceId } & SVGProps<SVGSVGElement>) {
  const { name, color, circuit } = SERVICES[service]
  const isDark = useTheme().palette.mode === 'dark'
  // Higher amounts lie further from the base colour. In dark mode a red channel of 225 drops to
  // about 18 at 0.92 and to about 101 at 0.55, so the picture brightens towards the lower right.
  const shade = isDark ? darken : lighten
  // Ids are shared by the whole page, so with a fixed one several logos could all pick up the
  // first logo's gradient.
  const gradientId = useId()

  // The white stroke shows as three dots: dashes of zero length with round caps, at 0, 6 and 15
  // hundredths of the circuit. The dash pattern adds up to the path length of 100, so it doesn't
  // repeat within a lap.
  return (
    <svg viewBox="0 0 160 90" role="img" aria-label={name} {...props}>
      <linearGradient id={gradientId} x2="1" y2="1">
        <stop stopColor={shade(color, 0.92)} />
        <stop offset="1" stopColor={shade(color, isDark ? 0.55 : 0.68)} />
      </linearGradient>
      <rect width="160" height="90" fill={`url(#${gradientId})`} />
      <g fill="none" strokeLinecap="round">
        <path d={circuit} stroke={color} strokeWidth="6" />
        <path
          d={circuit}
          stroke="#fff"
          strokeWidth="2.5"
          pathLength="100"
          strokeDasharray="0 6 0 9 0 85"
        />
      </g>
      <text
        x="11"
        y="51"
        fill={isDark ? '#fff' : darken(color, 0.6)}
        style={{ font: `italic 800 17px ${DISPLAY_FONT}` }}
      >
        {name}
      </text>
    </svg>
  )
}
