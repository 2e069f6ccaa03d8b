/*
 * A centred column of icon, title, description and action, of which only the title is required. In
 * a window at most 240px high it becomes a row, since the usual minimum height of 400px would not
 * fit there.
 */
import WarningTwoTone from '@mui/icons-material/WarningTwoTone'
import Box, { type BoxProps } from '@mui/material/Box'
import { styled } from '@mui/material/styles'
import Typography from '@mui/material/Typography'
import type { ReactNode } from 'react'
import { displayHeading } from './theme.ts'

interface EmptyStateProps {
  /**
   * Left out, it is a red warning sign. Pass null for no icon, because the default replaces only
   * `undefined`.
   */
  icon?: ReactNode
  title: ReactNode
  description?: ReactNode
  action?: ReactNode
  /**
   * Spread onto the outer box, for example to adjust its `sx`.
   */
  containerProps?: BoxProps
}

const Column = styled(Box)(({ theme }) => ({
  display: 'flex',
  flexDirection: 'column',
  alignItems: 'center',
  justifyContent: 'center',
  gap: theme.spacing(4),
  padding: theme.spacing(5),
  minHeight: 400,
  textAlign: 'center',
  // A window that is only a strip.
  '@media (max-height: 240px)': { flexDirection: 'row', minHeight: '100vh', padding: 8 },
}))

/** Stands in the place of a screen that has nothing to show, or that failed. */
export function EmptyState({
  icon = <WarningTwoTone color="error" fontSize="large" />,
  title,
  description,
  action,
  containerProps,
}: EmptyStateProps) {
  // The description renders as a `div`, so it may hold block elements and adds no heading to the
  // outline.
  return (
    <Column {...containerProps}>
      {icon}
      <Typography variant="h4" sx={displayHeading}>
        {title}
      </Typography>
      {description && (
        <Typography variant="h6" component="div" color="textDisabled" sx={{ maxWidth: 500 }}>
          {description}
        </Typography>
      )}
      {action}
    </Column>
  )
}
