import Close from '@mui/icons-material/Close'
import GlobalStyles from '@mui/material/GlobalStyles'
import IconButton from '@mui/material/IconButton'
import { styled } from '@mui/material/styles'
import type { PropsWithChildren } from 'react'
import { useHotkeys } from 'react-hotkeys-hook'
import { UNLESS_TYPING } from '../../main_window/kit/hotkeyOptions.ts'
import { useWindowDrag } from '../../main_window/kit/useWindowDrag.ts'

interface TransparentWindowFrameProps {
  /** The form that the window was opened in, which it can't change while it lives. */
  readonly isTransparent: boolean
  /** Called for the key "t". It should store the other form and have the window reopened. */
  readonly onToggle?: () => void
}

/** A control with this class is visible only while the pointer is over the window. */
export const SHOWN_ON_HOVER_CLASS = 'shown-on-hover'

const Frame = styled('div')(({ theme }) => ({
  position: 'fixed',
  inset: 0,
  '& > svg': { display: 'block', width: '100%', height: '100%' },
  [`& .${SHOWN_ON_HOVER_CLASS}`]: {
    opacity: 0,
    transition: theme.transitions.create('opacity', { duration: theme.transitions.duration.short }),
    '&:focus-visible': { opacity: 1 },
  },
  [`&:hover .${SHOWN_ON_HOVER_CLASS}`]: { opacity: 1 },
}))

/** The buttons at the top right, opposite the close button and in its style. */
export const FrameButtons = styled('div')({
  position: 'absolute',
  top: 8,
  right: 8,
  display: 'flex',
  gap: 8,
  '& > button': { color: '#fff', backgroundColor: 'rgba(0, 0, 0, 0.3)' },
})

const NO_SCROLLING = { 'html, body, #root': { overflow: 'hidden' } }

// The doubled selectors outweigh the page's own background, whichever style sheet comes last.
const SEE_THROUGH = {
  'html:root, :root body, :root #root': { backgroundColor: 'transparent' },
  ':root #root': { borderRadius: 10, transition: 'box-shadow 0.2s, background 0.2s linear 1s' },
  ':root #root:hover': {
    backgroundColor: 'rgba(0, 0, 0, 0.1)',
    boxShadow: 'inset 0 0 0 2px rgba(255, 255, 255, 0.8)',
  },
}

/** Fills a window with one drawing. In the transparent form the window is dragged by that drawing. */
export function TransparentWindowFrame({
  isTransparent,
  onToggle,
  children,
}: PropsWithChildren<TransparentWindowFrameProps>) {
  const { handleMouseDown } = useWindowDrag()
  useHotkeys('t', () => onToggle?.(), UNLESS_TYPING, [onToggle])

  return (
    <Frame onMouseDown={isTransparent ? handleMouseDown : undefined}>
      <GlobalStyles styles={NO_SCROLLING} />
      {isTransparent && <GlobalStyles styles={SEE_THROUGH} />}
      {children}
      <IconButton
        aria-label="Close"
        className={SHOWN_ON_HOVER_CLASS}
        onClick={() => window.close()}
        sx={{ position: 'absolute', top: 8, left: 8, color: '#fff', bgcolor: 'rgba(0, 0, 0, 0.3)' }}
      >
        <Close />
      </IconButton>
    </Frame>
  )
}
