/*
 * Shows a strip of buttons over the video while the window is awake or the sync dialog is open.
 * The video's sizing is read from `windowState` and changed through `updateState`, so the only
 * state kept here is whether the dialog is open. Presses and double clicks on the strip are
 * stopped before they reach the window's own handlers.
 */
import Crop169 from '@mui/icons-material/Crop169'
import FitScreen from '@mui/icons-material/FitScreen'
import Sync from '@mui/icons-material/Sync'
import Fade from '@mui/material/Fade'
import IconButton from '@mui/material/IconButton'
import { styled } from '@mui/material/styles'
import Tooltip from '@mui/material/Tooltip'
import { type MouseEvent, type SyntheticEvent, useState } from 'react'
import type { PlayerWindowState, StreamData } from '../../shared/players/records.ts'
import { codeGroup } from '../main_window/kit/codeGroup.tsx'
import { KeyboardKey } from '../main_window/kit/KeyboardKey.tsx'
import { SpeedometerButton, type SpeedometerControls } from './onboard/SpeedometerButton.tsx'
import { trackPlayerFeature } from './page/playerEvents.ts'
import type { SyncControls } from './sync/LatencySyncDialog.tsx'
import { WatchPartyButton } from './watchParty/WatchPartyButton.tsx'

/**
 * The module is fetched only once `codeGroup` calls this function. The import of `SyncControls`
 * above is type-only, so it doesn't pull the dialog in early.
 */
const LatencySyncDialog = codeGroup(() => import('./sync/LatencySyncDialog.tsx'))(
  'LatencySyncDialog',
)

interface PlayerControlBarProps {
  /**
   * Hides the strip, unless the sync dialog is open.
   */
  idle: boolean
  syncControls: SyncControls
  /**
   * Used here only to describe the stream in the usage event.
   */
  streamData: StreamData | undefined
  windowState: PlayerWindowState
  updateState: (change: PlayerWindowState) => void
  /** Only on-board cameras have one. */
  speedometer?: SpeedometerControls
}

/**
 * A top of 50% and a shift by half its own height centre the column. The low layout must undo that
 * shift, because its row hangs from a fixed top of 40 px, just below the band of `PlayerTitleBar`.
 */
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
  // A column would reach under the title bar and over the controls.
  '@media (height < 300px)': {
    top: 40,
    translate: 'none',
    flexDirection: 'row',
    '& button': { padding: theme.spacing(0.5) },
  },
}))

/** The column of buttons at the right edge of a player window. */
export function PlayerControlBar(props: PlayerControlBarProps) {
  const { idle, syncControls, streamData, windowState, updateState } = props
  const [isSyncDialogOpen, setIsSyncDialogOpen] = useState(false)
  // Every value but 'cover', an unset one included, counts as fitting, so the first click in a new
  // window switches to 'cover'.
  const isFilling = windowState.videoSizing === 'cover'

  // Both the usage event and the update carry the new sizing, not the one being left. The update
  // names just the field that changes.
  function toggleVideoSizing(): void {
    const videoSizing = isFilling ? 'contain' : 'cover'
    trackPlayerFeature({ streamData }, 'player.toggle_video_sizing', { value: videoSizing })
    updateState({ videoSizing })
  }

  // Besides suppressing the browser's menu, this stops the event before a surrounding
  // `PlayerContainer` takes it for an opened menu, which would cancel its idle countdown and keep
  // the controls up until the mouse moves again.
  function quickSync(event: MouseEvent): void {
    event.preventDefault()
    keepFromWindow(event)
    syncControls.sync()
  }

  return (
    <>
      {/* It stays below the dialog, which gives the focus back to its button. */}
      <Fade in={!idle || isSyncDialogOpen} unmountOnExit>
        <Strip onMouseDown={keepFromWindow} onDoubleClick={keepFromWindow}>
          <WatchPartyButton />
          <Tooltip
            title={
              <>
                Configure sync (right click or press <KeyboardKey>S</KeyboardKey> to quick-sync)
              </>
            }
            placement="left"
            arrow
          >
            <IconButton
              color="inherit"
              aria-label="Configure sync"
              onClick={() => setIsSyncDialogOpen(true)}
              onContextMenu={quickSync}
            >
              <Sync />
            </IconButton>
          </Tooltip>
          <Tooltip
            title={`Scale video to ${isFilling ? 'fit' : 'fill'} frame`}
            placement="left"
            arrow
          >
            <IconButton color="inherit" onClick={toggleVideoSizing}>
              {isFilling ? <FitScreen /> : <Crop169 />}
            </IconButton>
          </Tooltip>
          {props.speedometer && <SpeedometerButton {...props.speedometer} />}
        </Strip>
      </Fade>
      {isSyncDialogOpen && (
        <LatencySyncDialog open onClose={() => setIsSyncDialogOpen(false)} {...syncControls} />
      )}
    </>
  )
}

/** On the rest of the window, a press drags it and a double click makes it full screen. */
function keepFromWindow(event: SyntheticEvent): void {
  // The strip passes only presses, double clicks and the quick-sync's right click through here.
  // Mouse moves still bubble, so moving over the buttons keeps the window awake.
  event.stopPropagation()
}
