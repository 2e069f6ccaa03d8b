import Link, { type LinkProps } from '@mui/material/Link'

/** The main process hands new windows at outside addresses to the system browser. */
export const opensOutside = { target: '_blank', rel: 'noopener noreferrer' } as const

export function ExternalLink(props: LinkProps) {
  return <Link {...opensOutside} {...props} />
}
