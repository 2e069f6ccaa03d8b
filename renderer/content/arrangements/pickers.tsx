/*
 * Offers saved layouts or setups in a searchable field that holds at most one entry. LayoutPicker
 * and SetupPicker turn their records into options and pass them to Picker, which adapts MUI's
 * multiple-choice Autocomplete to a single value. Where a create function is given, a typed name
 * becomes an option too, marked by its inputValue, and the chosen entry carries a chip telling new
 * from existing.
 */
import Autocomplete, { createFilterOptions } from '@mui/material/Autocomplete'
import Box from '@mui/material/Box'
import Chip from '@mui/material/Chip'
import type { PopperProps } from '@mui/material/Popper'
import Stack from '@mui/material/Stack'
import TextField, { type TextFieldProps } from '@mui/material/TextField'
import type { ReactNode } from 'react'
import { getNextLayoutId } from '../../../shared/config/liveTimingLayouts.ts'
import type { Layout } from '../../../shared/ipc/player.ts'
import type { Setup } from '../../../shared/ipc/setupManager.ts'

export interface PickerOption<Id> {
  readonly id: Id
  readonly title: string
  /** The typed name of an entry that isn't saved yet. */
  readonly inputValue?: string
}

interface ChoiceProps<Id> {
  readonly TextFieldProps?: Pick<TextFieldProps, 'label' | 'helperText' | 'autoFocus'>
  readonly value: PickerOption<Id> | undefined
  readonly onChange: (option: PickerOption<Id> | undefined) => void
}

interface LayoutPickerProps extends ChoiceProps<number> {
  readonly layouts: readonly Layout[]
  readonly creatable?: boolean
}

interface PickerProps<Id> extends ChoiceProps<Id> {
  readonly options: readonly PickerOption<Id>[]
  readonly noOptionsText: string
  /** Makes the entry for a typed name. Without it, only saved entries can be chosen. */
  readonly create?: (title: string) => PickerOption<Id>
  readonly chip?: ReactNode
}

/** The list covers the hint line below the field. */
const FIELD_HEIGHT_PX = 56

export function LayoutPicker({ layouts, creatable, ...choice }: LayoutPickerProps) {
  // Setting inputValue marks the entry as unsaved. Names typed against the same list all get the
  // same id, which is why Picker compares titles as well as ids. The id is provisional, since
  // saving works out its own.
  const create = (title: string) => ({ id: getNextLayoutId(layouts), title, inputValue: title })
  // Without a value this picks the replacing chip, which does no harm because Picker draws the
  // chip only beside a value.
  const chip =
    choice.value?.inputValue === undefined ? (
      <Chip size="small" color="warning" label="Replacing existing layout" />
    ) : (
      <Chip size="small" color="success" label="New layout" />
    )
  // Without creatable neither create nor chip is passed, so the field accepts saved entries only
  // and shows no chip.
  return (
    <Picker
      {...choice}
      {...(creatable && { create, chip })}
      options={layouts.map(({ id, title }) => ({ id, title }))}
      noOptionsText="No matching existing layouts"
    />
  )
}

export function SetupPicker({
  setups,
  ...choice
}: ChoiceProps<string> & { readonly setups: readonly Setup[] }) {
  // Setups carry a name where options need a title. No create is passed, so typed text only
  // filters.
  return (
    <Picker
      {...choice}
      options={setups.map(({ id, name }) => ({ id, title: name }))}
      noOptionsText="No matching existing setups"
    />
  )
}

function Picker<Id extends string | number>(props: PickerProps<Id>) {
  const { options, noOptionsText, create, chip, TextFieldProps, value, onChange } = props
  // The default filter ignores case and matches within the title, so "rac" finds "Race".
  const filter = createFilterOptions<PickerOption<Id>>()
  // With free text allowed, Autocomplete can pass plain strings as well as options.
  const titleOf = (entry: PickerOption<Id> | string) =>
    typeof entry === 'string' ? entry : entry.title

  return (
    <Box sx={{ position: 'relative' }}>
      {/* The entry stands beside the typed text as in a multiple choice, but only the latest is kept. */}
      <Autocomplete
        multiple
        openOnFocus
        forcePopupIcon
        slots={{ popper: DropDown }}
        slotProps={{ paper: { elevation: 8 } }}
        freeSolo={create !== undefined}
        options={options}
        noOptionsText={noOptionsText}
        value={value ? [value] : []}
        onChange={(_event, entries) => {
          // A newly picked entry is appended to the current one: after "Old", picking "New" gives
          // both, and the last is kept. Removing the entry gives an empty array, so latest is
          // undefined and the choice is cleared.
          const latest = entries.at(-1)
          // Enter on free text delivers a string, which create turns into an entry like those from
          // the list.
          onChange(typeof latest === 'string' ? create?.(latest) : latest)
        }}
        filterOptions={(all, state) => {
          const { inputValue } = state
          // This comparison is exact, unlike the filter. Typing "Old" when it exists offers only
          // that entry; typing "old" offers "Old" and also the creation of "old".
          const isNew = inputValue !== '' && !all.some(({ title }) => title === inputValue)
          return [...filter(all, state), ...(create && isNew ? [create(inputValue)] : [])]
        }}
        getOptionLabel={titleOf}
        isOptionEqualToValue={(option, chosen) =>
          typeof chosen !== 'string' && option.id === chosen.id && option.title === chosen.title
        }
        renderOption={({ key: _key, ...item }, { id, title, inputValue }) => (
          <li key={id} {...item}>
            {inputValue === undefined ? title : `Create new layout "${inputValue}"`}
          </li>
        )}
        renderValue={() =>
          value && (
            <Stack direction="row" spacing={1} sx={{ pl: 0.75, alignItems: 'center' }}>
              <span>{value.title}</span>
              {chip}
            </Stack>
          )
        }
        renderInput={(field) => <TextField {...field} {...TextFieldProps} />}
      />
    </Box>
  )
}

/** The list is open while the dialog still grows. A popper would stay behind; this moves with the field. */
function DropDown({ open, children }: PopperProps) {
  // Only open and children are used; the anchor and placement that Autocomplete passes are
  // ignored, since the box is positioned against the relative one in Picker.
  if (!open) return null
  return (
    <Box sx={{ position: 'absolute', zIndex: 2, top: FIELD_HEIGHT_PX, width: '100%' }}>
      {children as ReactNode}
    </Box>
  )
}
