import Box from '@mui/material/Box'
import ListItemButton, { type ListItemButtonProps } from '@mui/material/ListItemButton'
import { styled } from '@mui/material/styles'
import Typography from '@mui/material/Typography'
import type { ReactNode } from 'react'
import { Link } from 'react-router'
import type { ContentLink } from '../components/content/links.ts'

// What the lines of all content lists are made of.

export const LineList = styled('ul')(({ theme }) => ({
  margin: 0,
  padding: 0,
  listStyle: 'none',
  '& > li': { position: 'relative' },
  '& > li + li': { borderTop: `1px solid ${theme.palette.divider}` },
}))

/** The square that holds a line's leading icon or flag. */
export const Tile = styled('span')(({ theme: { palette } }) => ({
  display: 'grid',
  placeItems: 'center',
  flex: 'none',
  width: 36,
  height: 36,
  borderRadius: 8,
  color: palette.text.secondary,
  backgroundColor: palette.mode === 'dark' ? 'rgba(255, 255, 255, 0.1)' : 'rgba(0, 0, 0, 0.06)',
}))

interface LinkLineProps extends Pick<ListItemButtonProps, 'children' | 'selected' | 'sx'> {
  /** Without a link, the line can't be clicked. */
  link: ContentLink | undefined
  onContextMenu?: () => void
}

const LINE = { display: 'flex', alignItems: 'center', gap: 2, minHeight: 56, px: 2, py: 1 }

/** A line that is a link as a whole. Controls lie over it as siblings, so they never follow it. */
export function LinkLine({ link, selected, sx, ...props }: LinkLineProps) {
  const styles = [LINE, ...[sx ?? []].flat()]
  if (!link) return <Box sx={styles} {...props} />
  return <ListItemButton component={Link} {...link} selected={selected} sx={styles} {...props} />
}

export function LineText({ title, children }: { title: ReactNode; children?: ReactNode }) {
  return (
    <Box sx={{ flex: 1, minWidth: 0, overflowWrap: 'anywhere' }}>
      <Typography component="div" sx={{ fontWeight: 700 }}>
        {title}
      </Typography>
      {children && (
        <Typography component="div" variant="body2" color="textSecondary" sx={{ mt: 0.25 }}>
          {children}
        </Typography>
      )}
    </Box>
  )
}
