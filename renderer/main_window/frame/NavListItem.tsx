/*
 * Draws one entry of a navigation list, and lets its props decide whether that is an outside link,
 * a route or a button. A route's entry compares its path with the current one to find out whether
 * it is selected. The caller's remaining props are spread last, so an explicit `selected` wins
 * over the computed one.
 */
import ListItemButton, { type ListItemButtonProps } from '@mui/material/ListItemButton'
import { alpha, styled } from '@mui/material/styles'
import type { ReactNode } from 'react'
import { Link, useLocation } from 'react-router'

/** A route with `to`, an outside page with `href`, a plain button with neither. */
export interface NavListItemProps extends Pick<ListItemButtonProps, 'onClick' | 'selected' | 'sx'> {
  label: string
  startIcon?: ReactNode
  endIcon?: ReactNode
  to?: string
  href?: string
  target?: string
  caseSensitive?: boolean
  /** Selected only at `to` itself, not at the routes below it. */
  end?: boolean
}

/**
 * An icon that follows the label is smaller and moves to the right edge.
 */
const Entry = styled(ListItemButton)(({ theme: { palette, spacing } }) => ({
  flex: 'none',
  gap: spacing(1.5),
  margin: spacing(0, 1),
  padding: spacing(0.75, 1.5),
  borderRadius: 8,
  '& svg': { fontSize: 20, color: palette.text.secondary },
  '& span + svg': { marginLeft: 'auto', fontSize: 14 },
  '&.Mui-selected, &.Mui-selected:hover, &.Mui-selected.Mui-focusVisible': {
    fontWeight: 600,
    backgroundColor: alpha(palette.secondary.main, palette.mode === 'dark' ? 0.2 : 0.1),
    '& svg': { color: palette.secondary[palette.mode === 'dark' ? 'light' : 'main'] },
  },
}))

export function NavListItem({
  label,
  startIcon,
  endIcon,
  to,
  href,
  target,
  caseSensitive = false,
  end = false,
  ...props
}: NavListItemProps) {
  const { pathname } = useLocation()

  function getLinkProps(): object {
    // `href` wins if both are given, and opens a new window unless `target` says otherwise.
    if (href) return { href, target: target ?? '_blank', rel: 'noopener noreferrer' }
    if (!to) return {}
    const fold = (path: string) => (caseSensitive ? path : path.toLowerCase())
    const [current, own] = [fold(pathname), fold(to)]
    // The added slash keeps siblings apart: `/F1/Videos` is selected at `/f1/videos/12`, but not
    // at `/f1/videos2`.
    const selected = current === own || (!end && current.startsWith(`${own}/`))
    return { component: Link, to, target, selected, 'aria-current': selected && 'page' }
  }

  return (
    <Entry {...getLinkProps()} {...props}>
      {startIcon}
      <span>{label}</span>
      {endIcon}
    </Entry>
  )
}
