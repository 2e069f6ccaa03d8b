/*
 * Sets the window's title in every case, and draws it in a band that stays transparent until it is
 * hovered or pressed. There is no band on macOS or while the window fills the screen.
 */
import { styled } from '@mui/material/styles'
import { useSyncExternalStore } from 'react'
import { useDocumentTitle } from '../main_window/kit/useDocumentTitle.ts'
import { useWindowDrag } from '../main_window/kit/useWindowDrag.ts'
import { followResizes } from '../main_window/kit/useWindowSize.ts'

/**
 * The 39 px line and the 1 px border add up to the height of 40, which centres the text.
 */
const Band = styled('div')(({ theme }) => ({
  position: 'fixed',
  inset: '0 0 auto',
  zIndex: theme.zIndex.tooltip + 1,
  boxSizing: 'border-box',
  height: 40,
  padding: theme.spacing(0, 2),
  overflow: 'hidden',
  fontSize: 14,
  lineHeight: '39px',
  textAlign: 'center',
  textOverflow: 'ellipsis',
  whiteSpace: 'nowrap',
  userSelect: 'none',
  color: '#fff',
  background: 'rgba(0, 0, 0, 0.8)',
  borderBottom: '1px solid rgba(255, 255, 255, 0.1)',
  opacity: 0,
  transition: theme.transitions.create('opacity', { duration: theme.transitions.duration.short }),
  '&:hover, &:active': { opacity: 1 },
}))

/** Names the frameless window, and shows that name while the pointer is at its top. */
export function PlayerTitleBar({ title }: { title?: string }) {
  const windowTitle = title ? `${title} — Ravelton` : 'Ravelton'
  useDocumentTitle(windowTitle)
  const { handleMouseDown } = useWindowDrag()
  // The snapshot is a boolean, so a resize renders the bar again only when the answer flips.
  const isFullScreen = useSyncExternalStore(followResizes, fillsScreen)

  if (window.f1rv.platform === 'darwin' || isFullScreen) return null
  return (
    <Band
      onMouseDown={(event) => {
        // The container below would start a second drag.
        event.stopPropagation()
        handleMouseDown(event)
      }}
    >
      {windowTitle}
    </Band>
  )
}

function fillsScreen(): boolean {
  // Both sides must match: 1920×1040 on a 1920×1080 screen keeps the band.
  return window.innerWidth === screen.width && window.innerHeight === screen.height
}
