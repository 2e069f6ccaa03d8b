/*
 * Draws one row of a sortable list by joining the sorting hook to the list-item components. The
 * hook's item props move the whole row, while its handle props go to the grip alone, so a press on
 * the texts or the action starts no drag.
 */
import ListItem from '@mui/material/ListItem'
import ListItemText from '@mui/material/ListItemText'
import type { ReactNode } from 'react'
import { DragHandle, useSortableItem } from './SortableList.tsx'

interface SortableLineProps {
  /**
   * Has to equal what the list's `getId` returns for this item, or the drag can't find its place
   * in the order.
   */
  readonly id: string | number
  /** Tells the handles apart for a screen reader. */
  readonly name: string
  readonly primary: ReactNode
  readonly secondary: ReactNode
  readonly action: ReactNode
}

/** The usual line of a `SortableList`: a handle, two texts and an action. */
export function SortableLine({ id, name, primary, secondary, action }: SortableLineProps) {
  const { itemProps, handleProps, isDragging } = useSortableItem(id)
  return (
    <ListItem
      {...itemProps}
      disableGutters
      divider
      sx={{
        gap: 1,
        py: 0.25,
        '&:last-of-type': { borderBottomColor: 'transparent' },
        ...(isDragging && { bgcolor: 'background.paper', boxShadow: 8, borderRadius: 1 }),
      }}
    >
      <DragHandle {...handleProps} aria-label={`Move ${name}`} />
      <ListItemText primary={primary} secondary={secondary} sx={{ overflowWrap: 'anywhere' }} />
      {action}
    </ListItem>
  )
}
