/*
 * Shows one window as a list row with two separate actions: the row is a link that opens the
 * window, and the checkbox adds it to a batch. The selection is owned by the parent, which gets
 * the key back through the toggle callback.
 */
import Checkbox from '@mui/material/Checkbox'
import ListItem from '@mui/material/ListItem'
import ListItemButton from '@mui/material/ListItemButton'
import ListItemIcon from '@mui/material/ListItemIcon'
import ListItemText from '@mui/material/ListItemText'
import type { ComponentType } from 'react'
import type { Config } from '../../../shared/config/config.ts'

export interface WindowTile {
  readonly key: string
  /**
   * Used behind a hash sign in the link, so it is written without one.
   */
  readonly route: string
  readonly Icon: ComponentType
  readonly title: string
  readonly description: string
  /** For a window that only some settings allow. */
  readonly isOffered?: (config: Config) => boolean
}

interface WindowTileListItemProps extends Pick<WindowTile, 'Icon' | 'title' | 'description'> {
  /**
   * React keeps the prop named key for itself and doesn't pass it on, so the tile's key is handed
   * over a second time under this name.
   */
  readonly windowKey: string
  readonly to: string
  readonly selected: boolean
  readonly onToggle: (windowKey: string) => void
}

export function WindowTileListItem({ Icon, title, selected, ...tile }: WindowTileListItemProps) {
  // The checkbox is a secondary action beside the link and not inside it, so ticking it doesn't
  // open the window. Its label includes the title, which tells the otherwise equal checkboxes
  // apart for screen readers.
  return (
    <ListItem
      disablePadding
      secondaryAction={
        <Checkbox
          edge="end"
          checked={selected}
          onChange={() => tile.onToggle(tile.windowKey)}
          slotProps={{ input: { 'aria-label': `Add ${title} to the batch to open` } }}
        />
      }
    >
      <ListItemButton
        href={`#${tile.to}`}
        target="_blank"
        selected={selected}
        sx={{ borderRadius: 1 }}
      >
        <ListItemIcon>
          <Icon />
        </ListItemIcon>
        <ListItemText primary={<b>{title}</b>} secondary={tile.description} />
      </ListItemButton>
    </ListItem>
  )
}
