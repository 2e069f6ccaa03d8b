/*
 * Offers the extra windows of a timing session, to be opened singly or as a batch. A click on a
 * row follows that row's link and leaves the dialog open, while the checkboxes collect keys that
 * the main button opens together. The same button closes the dialog and, if asked to, switches off
 * the setting that shows it at the start.
 */
import ArrowForward from '@mui/icons-material/ArrowForward'
import OpenInNew from '@mui/icons-material/OpenInNew'
import Button from '@mui/material/Button'
import Checkbox from '@mui/material/Checkbox'
import Dialog from '@mui/material/Dialog'
import DialogActions from '@mui/material/DialogActions'
import DialogContent from '@mui/material/DialogContent'
import DialogTitle from '@mui/material/DialogTitle'
import FormControlLabel from '@mui/material/FormControlLabel'
import List from '@mui/material/List'
import Typography from '@mui/material/Typography'
import { memo, useState } from 'react'
import { countOf } from '../../../shared/text.ts'
import { toggled } from '../../../shared/toggled.ts'
import { onFirstClick } from '../../main_window/kit/onFirstClick.ts'
import { openInNewWindow } from '../../main_window/kit/openInNewWindow.ts'
import { displayHeading } from '../../main_window/kit/theme.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { type WindowTile, WindowTileListItem } from './WindowTileListItem.tsx'

/** The setting that opens a series' dialog when its timing window starts. */
export type PopoutSettingKey =
  | 'telemetryShowPopoutWindowDialogOnStart'
  | 'fiawecShowPopoutWindowDialogOnStart'

interface PopoutWindowsDialogProps {
  /**
   * Every tile given here is listed. Its isOffered condition isn't evaluated in the dialog, so the
   * caller has to filter first.
   */
  readonly tiles: readonly WindowTile[]
  readonly settingKey: PopoutSettingKey
  readonly open: boolean
  readonly onClose: () => void
}

export const PopoutWindowsDialog = memo(function PopoutWindowsDialog({
  tiles,
  settingKey,
  ...props
}: PopoutWindowsDialogProps) {
  const { config, updateConfig } = useConfig()
  const [tickedKeys, setTickedKeys] = useState<readonly string[]>([])
  // Held locally until the main button is clicked. Closing the dialog in another way leaves the
  // setting as it was.
  const [isUnwanted, setIsUnwanted] = useState(false)
  // Sorting makes a copy, so the caller's array keeps its order.
  const sortedTiles = tiles.toSorted((a, b) => a.title.localeCompare(b.title))
  const count = tickedKeys.length

  function proceed(): void {
    // Goes through the sorted tiles and not the ticks, so windows open in the order of the list,
    // whatever order they were ticked in. With nothing ticked, none opens and the dialog just
    // closes.
    for (const { key, route } of sortedTiles) if (tickedKeys.includes(key)) openInNewWindow(route)
    // Only ever writes false. The checkbox is shown only while the setting is on, so this dialog
    // can't turn it back on.
    if (isUnwanted) void updateConfig({ [settingKey]: false })
    props.onClose()
  }

  // The ticks are cleared once the closing transition has ended, not in proceed. Clearing them
  // earlier would change the button's label and icon while the dialog is still fading out.
  return (
    <Dialog
      {...props}
      fullWidth
      maxWidth="sm"
      // Old ticks would open the same windows a second time.
      slotProps={{ transition: { onExited: () => setTickedKeys([]) } }}
    >
      <DialogTitle variant="h4" sx={displayHeading}>
        Open additional windows
      </DialogTitle>
      <DialogContent dividers>
        <Typography color="textSecondary">
          Click a window to open it, or tick a few and open them together.
        </Typography>
        <List>
          {sortedTiles.map(({ key, route, ...tile }) => (
            <WindowTileListItem
              key={key}
              windowKey={key}
              to={route}
              selected={tickedKeys.includes(key)}
              onToggle={() => setTickedKeys(toggled(tickedKeys, key))}
              {...tile}
            />
          ))}
        </List>
      </DialogContent>
      <DialogActions sx={{ gap: 2 }}>
        {config[settingKey] && (
          <FormControlLabel
            label="Don't show this again"
            labelPlacement="start"
            control={
              <Checkbox checked={isUnwanted} onChange={(_event, isOn) => setIsUnwanted(isOn)} />
            }
          />
        )}
        <Button
          variant="contained"
          endIcon={count > 0 ? <OpenInNew /> : <ArrowForward />}
          onClick={onFirstClick(proceed)}
        >
          {count > 0 ? `Open ${countOf(count, 'window')}` : 'Continue to live timing'}
        </Button>
      </DialogActions>
    </Dialog>
  )
})
