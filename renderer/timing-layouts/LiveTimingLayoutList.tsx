/*
 * Lists the layouts as sortable lines with an edit button. Dragging a line hands the new order to
 * reorderLayouts, while editing just reports the layout's id to the parent, which decides what to
 * show. This list keeps no state of its own.
 */
import Edit from '@mui/icons-material/Edit'
import IconButton from '@mui/material/IconButton'
import List from '@mui/material/List'
import Tooltip from '@mui/material/Tooltip'
import {
  type LiveTimingLayout,
  liveTimingLayoutTypeLabels,
} from '../../shared/config/liveTimingLayouts.ts'
import { countOf } from '../../shared/text.ts'
import { SortableLine } from '../main_window/kit/SortableLine.tsx'
import { SortableList } from '../main_window/kit/SortableList.tsx'
import { columnRegistries, getColumnIds } from './columnRegistries.ts'
import { useLayoutChanges } from './useLayoutChanges.ts'

interface LiveTimingLayoutListProps {
  readonly layouts: readonly LiveTimingLayout[]
  readonly onEditLayoutClick: (id: number) => void
}

interface LiveTimingLayoutListItemProps {
  readonly layout: LiveTimingLayout
  readonly onEditLayoutClick: (id: number) => void
}

export function LiveTimingLayoutList({ layouts, onEditLayoutClick }: LiveTimingLayoutListProps) {
  const { reorderLayouts } = useLayoutChanges()
  return (
    <List disablePadding aria-label="Layouts">
      <SortableList items={layouts} getId={({ id }) => id} onReorder={reorderLayouts}>
        {(layout) => (
          <LiveTimingLayoutListItem layout={layout} onEditLayoutClick={onEditLayoutClick} />
        )}
      </SortableList>
    </List>
  )
}

/**
 * The line's name is the plain label, while its visible text can also carry the number of columns.
 */
function LiveTimingLayoutListItem({ layout, onEditLayoutClick }: LiveTimingLayoutListItemProps) {
  return (
    <SortableLine
      id={layout.id}
      name={layout.label}
      primary={describeLayout(layout)}
      secondary={liveTimingLayoutTypeLabels[layout.type]}
      action={
        <Tooltip title="Edit layout">
          <IconButton onClick={() => onEditLayoutClick(layout.id)}>
            <Edit fontSize="small" />
          </IconButton>
        </Tooltip>
      }
    />
  )
}

/**
 * A type without a table gives the bare label, as it has no columns to count.
 */
function describeLayout(layout: LiveTimingLayout): string {
  const registry = columnRegistries[layout.type]
  if (!registry) return layout.label
  // Counts the ids stored for the current type, unknown ones included. Three ids of which one is
  // unknown still read "(3 columns)", and a type whose own field is unset reads "(0 columns)".
  const count = getColumnIds(layout, registry).length
  return `${layout.label} (${countOf(count, 'column')})`
}
