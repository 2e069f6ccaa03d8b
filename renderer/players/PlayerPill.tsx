/*
 * Fades a button in over the video and takes it out of the page once it has faded out. The row
 * that places it spans the window but lets the pointer through to the video, and only the pill
 * itself takes clicks. Those clicks end here and don't reach the window's handlers.
 */
import ButtonBase from '@mui/material/ButtonBase'
import Fade from '@mui/material/Fade'
import { styled } from '@mui/material/styles'
import Tooltip from '@mui/material/Tooltip'
import type { MouseEvent, PropsWithChildren, ReactNode } from 'react'

const Row = styled('div')(({ theme }) => ({
  position: 'absolute',
  inset: 'auto 0 84px',
  zIndex: theme.zIndex.fab,
  display: 'flex',
  justifyContent: 'flex-end',
  paddingRight: theme.spacing(2),
  pointerEvents: 'none',
  // In a low window it stands right below the page's other buttons.
  '@media (height < 300px)': { bottom: 44, paddingRight: theme.spacing(1) },
}))

const Pill = styled(ButtonBase)(({ theme }) => ({
  ...theme.typography.body2,
  gap: theme.spacing(0.75),
  padding: theme.spacing(0.75, 1.75),
  fontWeight: 600,
  color: '#fff',
  background: 'rgba(0, 0, 0, 0.7)',
  border: '1px solid rgba(255, 255, 255, 0.3)',
  borderRadius: 999,
  pointerEvents: 'auto',
  '&:hover': { background: 'rgba(48, 48, 48, 0.9)' },
}))

interface PlayerPillProps extends PropsWithChildren {
  show: boolean
  tooltip: ReactNode
  /**
   * Gets no event, as the pill has already consumed it.
   */
  onClick: () => void
}

/** A button that floats above the control bar while there is a reason for it. */
export function PlayerPill({ show, tooltip, onClick, children }: PlayerPillProps) {
  return (
    <Fade in={show} unmountOnExit>
      <Row>
        <Tooltip title={tooltip} placement="left" arrow describeChild>
          <Pill
            onClick={(event) => {
              // Comes first, so that the click is stopped even if `onClick` throws.
              consume(event)
              onClick()
            }}
            onDoubleClick={consume}
          >
            {children}
          </Pill>
        </Tooltip>
      </Row>
    </Fade>
  )
}

/**
 * For a double click, `onClick` has run twice by then, and stopping the event keeps the container
 * from toggling full screen.
 */
function consume(event: MouseEvent): void {
  event.preventDefault()
  event.stopPropagation()
}
