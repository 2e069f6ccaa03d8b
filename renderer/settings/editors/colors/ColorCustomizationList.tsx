/*
 * Lists the stored colour customisations, each with a picker, a preview and a delete button, and
 * offers a dialog for adding more. A row shows a picked colour at once from its own draft and
 * writes it to the configuration after a pause. Entries have no id: type and team name together
 * identify one, so entries that agree in both are recoloured and deleted together.
 */
import Add from '@mui/icons-material/Add'
import Close from '@mui/icons-material/Close'
import Box from '@mui/material/Box'
import IconButton from '@mui/material/IconButton'
import List from '@mui/material/List'
import ListItem from '@mui/material/ListItem'
import Typography from '@mui/material/Typography'
import { useRef } from 'react'
import {
  type ColorCustomization,
  ColorCustomizationType,
  colorCustomizationTypeLabels,
} from '../../../../shared/config/colorCustomizations.ts'
import { keepFocusInList } from '../../../main_window/kit/lastingFocus.ts'
import { useConfig } from '../../../main_window/kit/useConfig.tsx'
import { useDraft } from '../../../main_window/kit/useDraft.ts'
import { DialogButton } from '../buttons.tsx'
import { ColorCustomizationPreview } from './ColorCustomizationPreview.tsx'
import { ColorSwatchPicker } from './ColorSwatchPicker.tsx'
import { CreateColorCustomizationDialog } from './CreateColorCustomizationDialog.tsx'

/** Dragging across the picker shouldn't write the configuration file at every step. */
const WRITE_DELAY_MS = 1000

export function ColorCustomizationList() {
  const entries = useConfig().config.colorCustomizations
  return (
    <Box sx={{ pl: 4, pr: 2, pb: 1 }}>
      <List ref={keepFocusInList} disablePadding>
        {entries.map((entry, index) => {
          // Counts the earlier entries with the same identity, to keep the keys unique: two
          // entries for one team end in /0 and /1. The colour and the overall index stay out of
          // the key, so a row keeps its draft and timer when it is recoloured or a different entry
          // above it goes.
          const earlierTwins = entries.slice(0, index).filter((other) => isSameEntry(other, entry))
          return (
            <ColorCustomizationRow
              key={`${entry.type}/${entry.teamName}/${earlierTwins.length}`}
              entry={entry}
            />
          )
        })}
      </List>
      <DialogButton
        dialog={CreateColorCustomizationDialog}
        variant="text"
        startIcon={<Add />}
        sx={{ mt: 1 }}
      >
        Add color customization
      </DialogButton>
    </Box>
  )
}

function ColorCustomizationRow({ entry }: { entry: ColorCustomization }) {
  const { updateConfig } = useConfig()
  const [color, setColor] = useDraft(entry.colorHex)
  // The timer outlives the row on purpose: closing the dialog must not lose the last colour.
  const writeTimer = useRef<number>(undefined)
  const title = describeEntry(entry)

  // Each call cancels the write that is still waiting. Changes at 0, 200 and 400 ms therefore lead
  // to one write, at about 1400 ms, with the last colour.
  function changeColor(colorHex: string): void {
    setColor(colorHex)
    window.clearTimeout(writeTimer.current)
    // The updater receives the list as it is when the timer fires, so entries added or removed
    // during the delay are respected. If this entry is gone by then, nothing matches and the list
    // keeps its contents.
    writeTimer.current = window.setTimeout(() => {
      void updateConfig(({ colorCustomizations }) => ({
        colorCustomizations: colorCustomizations.map((other) =>
          isSameEntry(other, entry) ? { ...other, colorHex } : other,
        ),
      }))
    }, WRITE_DELAY_MS)
  }

  function remove(): void {
    // Without this, a waiting colour could land on an entry of the same type and team that is
    // created within the delay.
    window.clearTimeout(writeTimer.current)
    void updateConfig(({ colorCustomizations }) => ({
      colorCustomizations: colorCustomizations.filter((other) => !isSameEntry(other, entry)),
    }))
  }

  return (
    <ListItem
      disableGutters
      divider
      sx={{ flexWrap: 'wrap', justifyContent: 'flex-end', gap: 2, py: 1.5 }}
    >
      <Box sx={{ flex: '1 1 140px', overflowWrap: 'anywhere' }}>
        <Typography sx={{ mb: 0.75, fontWeight: 600 }}>{title}</Typography>
        <ColorSwatchPicker color={color} onChange={changeColor} />
      </Box>
      <ColorCustomizationPreview type={entry.type} color={color} />
      <IconButton aria-label={`Delete ${title}`} onClick={remove}>
        <Close />
      </IconButton>
    </ListItem>
  )
}

/**
 * Labels come as parts, which are joined with a colon. The result also names the delete button for
 * screen readers.
 */
function describeEntry({ type, teamName = '' }: ColorCustomization): string {
  if (type === ColorCustomizationType.TEAM) return `Team: ${teamName}`
  // A newer version may have stored a type that this one doesn't know.
  return colorCustomizationTypeLabels[type]?.join(': ') ?? type
}

/**
 * The colour is left out on purpose: the row's `entry` may hold an older colour than the list that
 * an updater receives. Team names are compared exactly, including case.
 */
function isSameEntry(a: ColorCustomization, b: ColorCustomization): boolean {
  return a.type === b.type && a.teamName === b.teamName
}
