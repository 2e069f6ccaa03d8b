/*
 * Collects a type, a colour and, for teams, a name, and appends them as a new entry to the stored
 * colour customisations. All the fields live in one state object, which feeds the inputs and the
 * live preview; the configuration isn't touched until `create` runs. Choosing a type also sets the
 * colour to that type's default, so the preview starts from a fitting one.
 */
import Autocomplete from '@mui/material/Autocomplete'
import Box from '@mui/material/Box'
import Button from '@mui/material/Button'
import Dialog from '@mui/material/Dialog'
import DialogActions from '@mui/material/DialogActions'
import DialogContent from '@mui/material/DialogContent'
import DialogTitle from '@mui/material/DialogTitle'
import { type PaletteMode, useTheme } from '@mui/material/styles'
import TextField from '@mui/material/TextField'
import Typography from '@mui/material/Typography'
import { useState } from 'react'
import {
  ColorCustomizationType,
  colorCustomizationTypeLabels,
} from '../../../../shared/config/colorCustomizations.ts'
import { teamColorTable } from '../../../../shared/teams.ts'
import {
  circleOfDoomCustomizationColor,
  circleOfDoomPaletteForMode,
  DEFAULT_PIT_WINDOW_COLOR,
} from '../../../components/circle-of-doom/palette.ts'
import { displayHeading } from '../../../main_window/kit/theme.ts'
import { useChangeEffect } from '../../../main_window/kit/useChangeEffect.ts'
import { useConfig } from '../../../main_window/kit/useConfig.tsx'
import { ColorCustomizationPreview } from './ColorCustomizationPreview.tsx'
import { ColorSwatchPicker, PICKER_WIDTH_PX } from './ColorSwatchPicker.tsx'

/**
 * `Object.keys` is typed as plain strings, hence the cast. The order of the label table becomes
 * the order of the menu, and types of one group should stand together there, since Autocomplete
 * starts a new heading whenever the group changes.
 */
const TYPES = Object.keys(colorCustomizationTypeLabels) as ColorCustomizationType[]
/**
 * `sort` works in place, but on the new array that `map` returns, so the shared table keeps its
 * order.
 */
const TEAM_NAMES = teamColorTable.map(({ teamName }) => teamName).sort()
const FALLBACK_COLOR = '#ffffff'
const NEW_ENTRY = {
  type: ColorCustomizationType.TEAM,
  teamName: 'Red Bull Racing',
  colorHex: FALLBACK_COLOR,
}

export function CreateColorCustomizationDialog({
  open,
  onClose,
}: {
  open: boolean
  onClose: () => void
}) {
  const { updateConfig } = useConfig()
  const { mode } = useTheme().palette
  const [{ type, teamName, colorHex }, setFields] = useState(NEW_ENTRY)
  // Merges into the latest state, not the one of this render, so two changes from one user action
  // don't overwrite each other, such as a blurred name field and a newly picked type.
  const change = (fields: Partial<typeof NEW_ENTRY>) => setFields((old) => ({ ...old, ...fields }))
  // A closed dialog can stay mounted with its old fields. They are reset on opening and not on
  // closing, so the contents don't change while the dialog fades out.
  useChangeEffect(open, () => open && setFields(NEW_ENTRY))
  const isTeam = type === ColorCustomizationType.TEAM

  function create(): void {
    // The button can still be clicked while the dialog fades out.
    if (!open || (isTeam && teamName === '')) return
    // The name stays in the state when the user switches away from the team type, so it is added
    // for teams alone; spreading `false` adds nothing. Leaving it in would matter, because the
    // list compares names when it identifies entries.
    const entry = { type, colorHex, ...(isTeam && { teamName }) }
    // The updater appends to the list as it is at the time of writing, so entries stored since
    // this render aren't lost.
    void updateConfig(({ colorCustomizations }) => ({
      colorCustomizations: [...colorCustomizations, entry],
    }))
    // Closes without waiting for the write. The `open` test above then stops a second click from
    // adding the entry again.
    onClose()
  }

  return (
    <Dialog open={open} onClose={onClose} maxWidth="sm" fullWidth>
      <DialogTitle variant="h4" sx={displayHeading}>
        Create color customization
      </DialogTitle>
      <DialogContent dividers>
        <Box sx={{ display: 'grid', gap: 2.5, mt: 1, mb: 3 }}>
          <ColorCustomizationTypeField
            value={type}
            onChange={(chosen) => change({ type: chosen, colorHex: defaultColorOf(chosen, mode) })}
          />
          {isTeam && (
            <TeamNameField value={teamName} onChange={(name) => change({ teamName: name })} />
          )}
        </Box>
        {/* Side by side, because in a low window the picker opens over whatever is above its button. */}
        <Box sx={{ display: 'flex', flexWrap: 'wrap', columnGap: 2 }}>
          <Box sx={{ flex: 'auto' }}>
            <Typography variant="h5" component="h3">
              Preview
            </Typography>
            <Box sx={{ my: 2 }}>
              <ColorCustomizationPreview type={type} color={colorHex} />
            </Box>
          </Box>
          <Box sx={{ width: PICKER_WIDTH_PX }}>
            <Typography color="textSecondary" sx={{ mb: 0.75 }}>
              Color override
            </Typography>
            <ColorSwatchPicker color={colorHex} onChange={(color) => change({ colorHex: color })} />
          </Box>
        </Box>
      </DialogContent>
      <DialogActions>
        <Button onClick={onClose}>Cancel</Button>
        <Button variant="contained" onClick={create}>
          Create color customization
        </Button>
      </DialogActions>
    </Dialog>
  )
}

interface FieldProps<Value> {
  value: Value
  onChange: (value: Value) => void
}

/**
 * Each label is a pair: the first part serves as the group heading, the second as the entry's
 * text. `disableClearable` rules out an empty choice, so `onChange` needs no null case.
 */
function ColorCustomizationTypeField({ value, onChange }: FieldProps<ColorCustomizationType>) {
  return (
    <Autocomplete
      disableClearable
      forcePopupIcon
      openOnFocus
      noOptionsText="No color customization type found"
      options={TYPES}
      groupBy={(type) => colorCustomizationTypeLabels[type][0]}
      getOptionLabel={(type) => colorCustomizationTypeLabels[type][1]}
      // Labels recur in different groups.
      getOptionKey={(type) => type}
      value={value}
      onChange={(_event, type) => onChange(type)}
      renderInput={(field) => (
        <TextField
          {...field}
          label="Color customization type"
          helperText="Select the type for which to add a color customization"
        />
      )}
    />
  )
}

/**
 * `freeSolo` admits names that aren't in the list. Clearing the field delivers null, which becomes
 * an empty string, and `create` refuses that for a team. The blur comes before the click on the
 * create button, so a name typed just before is already in the state.
 */
function TeamNameField({ value, onChange }: FieldProps<string>) {
  return (
    <Autocomplete
      freeSolo
      forcePopupIcon
      openOnFocus
      options={TEAM_NAMES}
      value={value}
      onChange={(_event, name) => onChange(name?.trim() ?? '')}
      renderInput={(field) => (
        <TextField
          {...field}
          label="Team name"
          helperText="Select or type the team name for which to change the color (case insensitive)"
          // Otherwise a name that was typed without Enter would colour the team chosen before it.
          onBlur={(event) => onChange(event.target.value.trim())}
        />
      )}
    />
  )
}

/**
 * The pit window has a default outside the palette and is handled first. For the others the
 * palette of the current mode is asked, and a type for which it yields no colour starts with
 * white. A colour picked earlier is replaced when the type changes.
 */
function defaultColorOf(type: ColorCustomizationType, mode: PaletteMode): string {
  if (type === ColorCustomizationType.CIRCLE_OF_DOOM_PIT_WINDOW) return DEFAULT_PIT_WINDOW_COLOR
  return circleOfDoomCustomizationColor(type, circleOfDoomPaletteForMode(mode)) ?? FALLBACK_COLOR
}
