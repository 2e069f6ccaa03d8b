import Crop169 from '@mui/icons-material/Crop169'
import FitScreen from '@mui/icons-material/FitScreen'
import Fade from '@mui/material/Fade'
import IconButton from '@mui/material/IconButton'
import { styled } from '@mui/material/styles'
import Tooltip from '@mui/material/Tooltip'
import type { SyntheticEvent } from 'react'
import type { PlayerWindowState } from '../../shared/players/records.ts'
import { trackFeature } from '../main_window/kit/analytics.ts'

interface PlayerControlBarProps {
  idle: boolean
  windowState: PlayerWindowState
  updateState: (change: PlayerWindowState) => void
}

const Strip = styled('div')(({ theme }) => ({
  position: 'fixed',
  top: '50%',
  right: theme.spacing(1),
  translate: '0 -50%',
  zIndex: 10,
  display: 'flex',
  flexDirection: 'column',
  borderRadius: 20,
  color: theme.palette.common.white,
  backgroundColor: 'rgba(0, 0, 0, 0.7)',
}))

/** The column of buttons at the right edge of a player window. */
export function PlayerControlBar({ idle, windowState, updateState }: PlayerControlBarProps) {
  const isFilling = windowState.videoSizing === 'cover'

  function toggleVideoSizing(): void {
    const videoSizing = isFilling ? 'contain' : 'cover'
    trackFeature('player.toggle_video_sizing', { value: videoSizing })
    updateState({ videoSizing })
  }

  return (
    <Fade in={!idle} unmountOnExit>
      <Strip onMouseDown={keepFromWindow} onDoubleClick={keepFromWindow}>
        <Tooltip title={`Scale video to ${isFilling ? 'fit' : 'fill'} frame`} placement="left">
          <IconButton color="inherit" onClick={toggleVideoSizing}>
            {isFilling ? <FitScreen /> : <Crop169 />}
          </IconButton>
        </Tooltip>
      </Strip>
    </Fade>
  )
}

/** On the rest of the window, a press drags it and a double click makes it full screen. */
function keepFromWindow(event: SyntheticEvent): void {
  event.stopPropagation()
}
