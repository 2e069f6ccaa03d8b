/*
 * Renders a panel whose header button shows and hides the content below it. One boolean drives
 * both the Collapse and the button's aria-expanded attribute, and the header's styles select on
 * that attribute, so the look and what a screen reader hears can't drift apart.
 */
import ExpandMore from '@mui/icons-material/ExpandMore'
import ButtonBase from '@mui/material/ButtonBase'
import Collapse from '@mui/material/Collapse'
import Divider from '@mui/material/Divider'
import { styled } from '@mui/material/styles'
import Typography from '@mui/material/Typography'
import { type PropsWithChildren, type ReactNode, useState } from 'react'
import { displayHeading } from '../main_window/kit/theme.ts'
import { Panel } from './pageParts.tsx'

interface CollapsiblePanelProps extends PropsWithChildren {
  icon: ReactNode
  title: ReactNode
  openByDefault: boolean
}

/**
 * The header takes its rounding from the panel around it. While open it squares its lower corners,
 * because the divider and the content follow directly below.
 */
const Header = styled(ButtonBase)(({ theme: { palette, spacing, transitions } }) => ({
  width: '100%',
  gap: spacing(2),
  padding: spacing(1.25, 2),
  borderRadius: 'inherit',
  textAlign: 'left',
  '&:hover': { backgroundColor: palette.action.hover },
  '&[aria-expanded=true]': { borderBottomLeftRadius: 0, borderBottomRightRadius: 0 },
  '& > svg': { color: palette.text.secondary, transition: transitions.create('rotate') },
  '&[aria-expanded=true] > svg': { rotate: '180deg' },
}))

/** While it is closed its content isn't built. */
export function CollapsiblePanel({ icon, title, openByDefault, children }: CollapsiblePanelProps) {
  // The prop is only the initial value. Changing it later neither opens nor closes a mounted
  // panel; that takes a remount, for example through a new key.
  const [isOpen, setIsOpen] = useState(openByDefault)
  return (
    <Panel>
      <Header aria-expanded={isOpen} onClick={() => setIsOpen(!isOpen)}>
        {icon}
        <Typography component="span" sx={{ ...displayHeading, flex: 1, fontSize: 17 }}>
          {title}
        </Typography>
        <ExpandMore />
      </Header>
      <Collapse in={isOpen} timeout={200} unmountOnExit>
        <Divider />
        {children}
      </Collapse>
    </Panel>
  )
}
