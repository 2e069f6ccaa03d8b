/*
 * Edits one live timing layout: its label, its type and, for a type with a table, the columns and
 * their order. The layout comes in as a prop and changes go out through changeLayout, which is
 * handed just the member that changed. The label alone has a local draft, stored when its field
 * loses the focus. The column parts share one value and onChange pair, so adding, removing and
 * reordering all send a complete new list of ids.
 */
import Add from '@mui/icons-material/Add'
import Delete from '@mui/icons-material/Delete'
import ErrorTwoTone from '@mui/icons-material/ErrorTwoTone'
import IconButton from '@mui/material/IconButton'
import List from '@mui/material/List'
import Stack from '@mui/material/Stack'
import TextField from '@mui/material/TextField'
import Tooltip from '@mui/material/Tooltip'
import Typography from '@mui/material/Typography'
import { useEffect, useState } from 'react'
import {
  type LiveTimingLayout,
  type LiveTimingLayoutType,
  liveTimingLayoutTypeLabels,
} from '../../shared/config/liveTimingLayouts.ts'
import { dropOnEscape } from '../main_window/kit/fields.ts'
import { keepFocusInList } from '../main_window/kit/lastingFocus.ts'
import { SortableLine } from '../main_window/kit/SortableLine.tsx'
import { SortableList } from '../main_window/kit/SortableList.tsx'
import {
  type ColumnRegistry,
  columnRegistries,
  getColumnHeading,
  getColumnIds,
} from './columnRegistries.ts'
import { type ColumnListProps, TimingTableColumnPicker } from './TimingTableColumnPicker.tsx'
import { useLayoutChanges } from './useLayoutChanges.ts'

interface TimingTableColumnListItemProps {
  readonly registry: ColumnRegistry
  readonly column: string
  readonly onRemoveColumnClick: (id: string) => void
}

/** Every change is stored at once, so open timing windows follow it. */
export function LiveTimingLayoutEditor({ layout }: { readonly layout: LiveTimingLayout }) {
  const { changeLayout } = useLayoutChanges()
  // A draft of the label, so that typing doesn't store each keystroke. The blur handler stores it,
  // and skips a text that equals the stored one.
  const [label, setLabel] = useState(layout.label)
  // useState reads its argument on the first render only, so this brings a label changed elsewhere
  // into the field. It depends on the label alone: a new type or column list leaves the draft as
  // it is.
  useEffect(() => setLabel(layout.label), [layout.label])
  // Undefined for a type that is no table, which hides the column section. After a change of type
  // this is another registry with another field, so the section shows the ids stored for that
  // table and not those of the former one.
  const registry = columnRegistries[layout.type]

  return (
    <Stack spacing={3}>
      <Stack direction="row" spacing={2}>
        <TextField
          fullWidth
          autoFocus
          label="Label"
          value={label}
          onChange={(event) => setLabel(event.target.value)}
          onBlur={() => label !== layout.label && void changeLayout(layout.id, { label })}
          onKeyDown={dropOnEscape(() => setLabel(layout.label))}
        />
        <TextField
          fullWidth
          select
          label="Type"
          slotProps={{ select: { native: true } }}
          value={layout.type}
          onChange={({ target }) =>
            void changeLayout(layout.id, { type: target.value as LiveTimingLayoutType })
          }
        >
          {Object.entries(liveTimingLayoutTypeLabels).map(([type, text]) => (
            <option key={type} value={type}>
              {text}
            </option>
          ))}
        </TextField>
      </Stack>
      {registry && (
        <ColumnSection
          registry={registry}
          value={getColumnIds(layout, registry)}
          onChange={(ids) => changeLayout(layout.id, { [registry.field]: ids })}
        />
      )}
    </Stack>
  )
}

/**
 * The picker sits in the heading while there are columns, and in the middle of the empty message
 * otherwise. These are two separate instances, so going from no columns to some mounts a fresh
 * picker with its pop-up closed.
 */
function ColumnSection(props: ColumnListProps) {
  // Counts stored ids, including those the registry doesn't know. A layout with nothing but
  // unknown columns still gets the list, where they can be removed.
  const hasColumns = props.value.length > 0
  return (
    <section>
      <Stack direction="row" sx={{ mb: 1, alignItems: 'center', justifyContent: 'space-between' }}>
        <div>
          <Typography variant="h5" component="h3">
            Table columns
          </Typography>
          <Typography variant="body2" color="textSecondary">
            Drag the handle to reorder the columns
          </Typography>
        </div>
        {hasColumns && <TimingTableColumnPicker {...props} placement="bottom-end" />}
      </Stack>
      {hasColumns ? (
        <TimingTableColumnList {...props} />
      ) : (
        <Stack spacing={2} sx={{ py: 3, alignItems: 'center' }}>
          <ErrorTwoTone color="error" fontSize="large" />
          <Typography>This layout has no columns.</Typography>
          <TimingTableColumnPicker
            {...props}
            placement="bottom"
            variant="contained"
            startIcon={<Add />}
          >
            Add columns
          </TimingTableColumnPicker>
        </Stack>
      )}
    </section>
  )
}

/**
 * The ids double as the sortable lines' identities, so an id should occur once in the value.
 * Removal filters by id rather than by index and passes on a new array, leaving the layout's own
 * list untouched.
 */
function TimingTableColumnList({ registry, value, onChange }: ColumnListProps) {
  return (
    <List ref={keepFocusInList} disablePadding aria-label="Table columns">
      <SortableList items={value} getId={(id) => id} onReorder={onChange}>
        {(column) => (
          <TimingTableColumnListItem
            registry={registry}
            column={column}
            onRemoveColumnClick={(id) => void onChange(value.filter((other) => other !== id))}
          />
        )}
      </SortableList>
    </List>
  )
}

/**
 * Works for unknown ids too. Their heading has a label but no title, so the line's name falls back
 * to the label, while removal goes by the id and not by the text shown.
 */
function TimingTableColumnListItem(props: TimingTableColumnListItemProps) {
  const { registry, column, onRemoveColumnClick } = props
  const { label, title } = getColumnHeading(registry, column)
  return (
    <SortableLine
      id={column}
      name={title ?? label}
      primary={label}
      secondary={title}
      action={
        <Tooltip title="Remove column" disableInteractive>
          <IconButton color="error" onClick={() => onRemoveColumnClick(column)}>
            <Delete fontSize="small" />
          </IconButton>
        </Tooltip>
      }
    />
  )
}
