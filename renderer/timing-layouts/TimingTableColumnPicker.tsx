/*
 * Lets the user tick table columns in a pop-up with a filter field, and hands the result over as
 * one list when the pop-up closes. The picker owns a draft of the ids, which starts as a copy of
 * the stored ones; ColumnOptions shows it and reports changes, but stores nothing. Escape, a click
 * outside and the Apply button all end in apply, so there is no way to cancel a choice.
 */
import Check from '@mui/icons-material/Check'
import Autocomplete from '@mui/material/Autocomplete'
import Button, { type ButtonProps } from '@mui/material/Button'
import ListItemText from '@mui/material/ListItemText'
import Popover from '@mui/material/Popover'
import TextField from '@mui/material/TextField'
import { type ReactNode, useRef, useState } from 'react'
import { type ColumnRegistry, getColumnHeading } from './columnRegistries.ts'

export interface ColumnListProps {
  readonly registry: ColumnRegistry
  readonly value: readonly string[]
  readonly onChange: (ids: readonly string[]) => Promise<void>
}

interface TimingTableColumnPickerProps
  extends ColumnListProps,
    Omit<ButtonProps, 'value' | 'onChange'> {
  readonly placement?: keyof typeof ALIGNED_EDGES
}

interface ColumnOptionsProps {
  readonly registry: ColumnRegistry
  readonly options: readonly string[]
  readonly selection: string[]
  readonly onSelect: (ids: string[]) => void
  readonly onClose: () => void
}

/**
 * The edge that the button and the pop-up have in common. With 'bottom-end' their right edges line
 * up, so the pop-up extends to the left.
 */
const ALIGNED_EDGES = { 'bottom-start': 'left', bottom: 'center', 'bottom-end': 'right' } as const

/** A button with a pop-up of columns to tick. However the pop-up is closed, the choice is applied. */
export function TimingTableColumnPicker(props: TimingTableColumnPickerProps) {
  const { registry, value, onChange, placement = 'bottom-start', children, ...buttonProps } = props
  const button = useRef<HTMLButtonElement>(null)
  // Both the draft and the open state: undefined means closed, an array means open. An empty array
  // is truthy, so the pop-up stays open, and an empty choice is applied, after the last column is
  // unticked.
  const [pending, setPending] = useState<string[]>()
  const horizontal = ALIGNED_EDGES[placement]
  // Chosen ids that the registry offers, in the layout's order. They lead the options, and the Set
  // drops their second mention: with b chosen and an order of a, b, c the options are b, a, c.
  // Other chosen ids aren't listed but stay in the draft, so applying doesn't lose them.
  const offered = value.filter((id) => registry.order.includes(id))

  function apply(): void {
    if (pending) void onChange(pending)
    setPending(undefined)
  }

  return (
    <>
      <Button {...buttonProps} ref={button} onClick={() => setPending([...value])}>
        {children ?? 'Add/change columns'}
      </Button>
      {pending && (
        <Popover
          open
          anchorEl={button.current}
          anchorOrigin={{ vertical: 'bottom', horizontal }}
          transformOrigin={{ vertical: 'top', horizontal }}
          slotProps={{ paper: { sx: { width: 300 } } }}
          onClose={apply}
        >
          <ColumnOptions
            registry={registry}
            options={[...new Set([...offered, ...registry.order])]}
            selection={pending}
            onSelect={setPending}
            onClose={apply}
          />
          {/* The field keeps the focus; losing it would close the pop-up under the pointer. */}
          <Button fullWidth onMouseDown={(event) => event.preventDefault()} onClick={apply}>
            Apply changes
          </Button>
        </Popover>
      )}
    </>
  )
}

/**
 * The Autocomplete is held open for as long as the pop-up exists, so its close event is passed on
 * to close the whole pop-up. A click on the input reports 'toggleInput', which is ignored, or
 * clicking into the field would apply the choice.
 */
function ColumnOptions({ registry, options, selection, onSelect, onClose }: ColumnOptionsProps) {
  // The filter outlasts a choice, so that "sector" serves for all three sectors.
  const [filter, setFilter] = useState('')
  return (
    <Autocomplete
      open
      multiple
      disableClearable
      disableCloseOnSelect
      forcePopupIcon={false}
      options={options}
      noOptionsText="No columns found"
      value={selection}
      onChange={(event, ids) => {
        // With an empty filter, Backspace makes a multiple Autocomplete drop its last value. The
        // chosen values aren't drawn in the field, so a column would vanish unnoticed; such
        // changes are ignored.
        const isErasing = 'key' in event && (event.key === 'Backspace' || event.key === 'Delete')
        if (!isErasing) onSelect(ids)
      }}
      inputValue={filter}
      onInputChange={(_event, text, reason) => reason === 'input' && setFilter(text)}
      onClose={(_event, reason) => reason !== 'toggleInput' && onClose()}
      getOptionKey={(id) => id}
      getOptionLabel={(id) => {
        // This is the text the filter searches, so both the short label and the title can be
        // typed. The visible option is drawn separately by renderOption.
        const { label, title } = getColumnHeading(registry, id)
        return `${label} (${title})`
      }}
      slots={{ popper: InPlace, paper: InPlace }}
      slotProps={{ listbox: { sx: { height: 340, maxHeight: '50vh' } } }}
      renderValue={() => null}
      renderInput={(field) => (
        <TextField {...field} autoFocus variant="filled" label="Filter columns" />
      )}
      renderOption={({ key, ...option }, id, { selected }) => {
        const { label, title } = getColumnHeading(registry, id)
        return (
          <li key={key} {...option}>
            <Check fontSize="small" sx={{ mr: 1.5, visibility: selected ? 'visible' : 'hidden' }} />
            <ListItemText primary={label} secondary={title} sx={{ my: 0 }} />
          </li>
        )
      }}
    />
  )
}

/** Puts the options below the field, instead of into a second pop-up. */
function InPlace({ children }: { readonly children?: unknown }) {
  // Passes on the children alone. The positioning and styling props that a popper or paper would
  // receive are dropped, so the options follow the normal flow of the page.
  return <div>{children as ReactNode}</div>
}
