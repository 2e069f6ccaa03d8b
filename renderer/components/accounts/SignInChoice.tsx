/*
 * Holds the building blocks of the sign-in lists: a clickable row, a divider and a Chrome icon. A
 * row is either a link out of the app or a button that runs onClick, depending on whether it has
 * an href.
 */
import ChevronRight from '@mui/icons-material/ChevronRight'
import Box from '@mui/material/Box'
import Divider from '@mui/material/Divider'
import ListItemButton from '@mui/material/ListItemButton'
import ListItemText from '@mui/material/ListItemText'
import SvgIcon from '@mui/material/SvgIcon'
import Typography from '@mui/material/Typography'
import type { ReactNode } from 'react'
import { opensOutside } from '../../main_window/kit/ExternalLink.tsx'
import { onFirstClick } from '../../main_window/kit/onFirstClick.ts'

interface SignInChoiceProps {
  icon: ReactNode
  title: string
  subtitle: string
  /** Makes the row a link that opens in the system browser. */
  href?: string
  /**
   * Can be left out, as in the link rows, where following the href is the whole action.
   */
  onClick?: () => void
  /**
   * Reaches the ListItemButton through rowProps, as does dense.
   */
  disabled?: boolean
  /** Set for a row that opens a panel below it. */
  expanded?: boolean
  dense?: boolean
}

/** One way to sign in, as a row. */
export function SignInChoice({
  icon,
  title,
  subtitle,
  href,
  onClick,
  expanded,
  ...rowProps
}: SignInChoiceProps) {
  // Without an href the row becomes a real button element, so it works with the keyboard and is
  // announced as a button.
  const element = href ? { component: 'a', href, ...opensOutside } : { component: 'button' }
  return (
    <ListItemButton
      {...element}
      {...rowProps}
      // A second sign-in would spoil the first.
      onClick={onClick && onFirstClick(onClick)}
      aria-expanded={expanded}
      sx={{ gap: 2, width: '100%' }}
    >
      <Box aria-hidden sx={{ display: 'flex', flex: 'none', color: 'text.secondary' }}>
        {icon}
      </Box>
      <ListItemText
        primary={title}
        secondary={subtitle}
        slotProps={{ primary: { sx: { fontWeight: 600 } } }}
      />
      <ChevronRight
        color="action"
        sx={{ rotate: expanded ? '90deg' : '0deg', transition: 'rotate 200ms' }}
      />
    </ListItemButton>
  )
}

export function AlternativesDivider() {
  return (
    <Divider>
      <Typography variant="overline" color="textDisabled" sx={{ fontWeight: 700 }}>
        Alternatives
      </Typography>
    </Divider>
  )
}

/**
 * Drawn in currentColor, so it takes the colour of the icon box around it, like the other row
 * icons. The outer ring reaches 9.2 + 0.9 = 10.1 units from the centre at 12, which keeps it
 * inside the 24-unit view box of SvgIcon.
 */
export function ChromeIcon() {
  return (
    <SvgIcon>
      <g fill="none" stroke="currentColor" strokeWidth="1.8">
        <circle cx="12" cy="12" r="9.2" />
        <circle cx="12" cy="12" r="3.6" />
        <path d="M12 8.4h8.5M8.9 13.8 4.6 6.5M15.1 13.8l-4.2 7.3" />
      </g>
    </SvgIcon>
  )
}
