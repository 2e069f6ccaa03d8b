/*
 * Holds the dialogs that save the open player windows as a layout and that open a saved one. Both
 * read the saved layouts while open, keep the picked entry as state and leave the form to
 * ArrangementDialog. Saving goes through saveLayout, which reads the list again before writing it
 * whole; opening looks up the picked entry and hands its windows to the bridge.
 */
import DialogTitle from '@mui/material/DialogTitle'
import Typography from '@mui/material/Typography'
import { useState } from 'react'
import { getNextLayoutId } from '../../../shared/config/liveTimingLayouts.ts'
import { countOf } from '../../../shared/text.ts'
import { usePlayerCount, useSavedLayouts } from '../../components/arrangements/savedArrangements.ts'
import { trackFeature } from '../../main_window/kit/analytics.ts'
import { useBusy } from '../../main_window/kit/useBusy.ts'
import {
  ArrangementDialog,
  type ContentProps,
  type DialogProps,
  Obstacle,
} from './ArrangementDialog.tsx'
import { LayoutPicker, type PickerOption } from './pickers.tsx'

export function SaveLayoutDialog({ open, onClose }: DialogProps) {
  const { layouts = [], refresh } = useSavedLayouts(open)
  const count = usePlayerCount(open)
  const [choice, setChoice] = useState<PickerOption<number>>()
  const [isSaving, run] = useBusy()

  // If a step throws, onClose isn't reached, so the dialog stays open with its choice and the
  // handler given to run logs the error.
  async function save(): Promise<void> {
    if (!choice) return
    // The returned entry has no inputValue. Keeping it as the choice makes a further save replace
    // this layout instead of adding another.
    const saved = await saveLayout(choice)
    if (saved) setChoice(saved)
    await refresh()
    onClose()
  }

  // Submitting needs a count above zero and a choice. A count that is still undefined blocks it
  // just as zero does, but only zero shows the obstacle.
  return (
    <ArrangementDialog
      open={open}
      onClose={onClose}
      heading={<DialogTitle>Save current layout</DialogTitle>}
      action="Save layout"
      canSubmit={Boolean(count && choice) && !isSaving}
      onSubmit={() => void run(save, (error) => console.error("Couldn't save the layout", error))}
    >
      {count === 0 && (
        <Obstacle lead="Can't save layout:">
          You need to open at least one stream to save a layout
        </Obstacle>
      )}
      <Typography>
        Save your layout for later use.
        {count !== undefined && ` Your current layout state contains ${countOf(count, 'window')}.`}
      </Typography>
      <LayoutPicker
        creatable
        layouts={layouts}
        value={choice}
        onChange={setChoice}
        TextFieldProps={{
          autoFocus: true,
          label: 'Layout name',
          helperText:
            'Select an existing layout to replace, or enter a name to create a new layout',
        }}
      />
    </ArrangementDialog>
  )
}

export function OpenLayoutDialog({
  open,
  onClose,
  contentId,
  streams,
}: DialogProps & ContentProps) {
  const { layouts } = useSavedLayouts(open)
  const [choice, setChoice] = useState<PickerOption<number>>()
  // The choice carries just an id and a title, so the windows come from the list. If the entry is
  // no longer there, layout is undefined and the button is disabled.
  const layout = layouts?.find(({ id }) => id === choice?.id)

  function restore(): void {
    if (!layout) return
    trackFeature('layouts.open', { f1tv_content_id: contentId, value: layout.windows.length })
    window.f1rv.layouts.restoreLayout(layout.windows, contentId, streams)
    onClose()
  }

  return (
    <ArrangementDialog
      open={open}
      onClose={onClose}
      heading={<DialogTitle>Open saved layout</DialogTitle>}
      action="Open layout"
      canSubmit={layout !== undefined}
      onSubmit={restore}
    >
      {layouts?.length === 0 && (
        <Obstacle lead="Can't open layout:">You don't have any saved layouts yet</Obstacle>
      )}
      <Typography>
        Open one of your existing saved layouts and restore the player windows and their positions.
      </Typography>
      <LayoutPicker
        layouts={layouts ?? []}
        value={choice}
        onChange={setChoice}
        TextFieldProps={{
          autoFocus: true,
          label: 'Saved layout',
          helperText: 'Select an existing layout to open',
        }}
      />
    </ArrangementDialog>
  )
}

/** Reads the list afresh, since another window may have saved meanwhile. Returns the entry if it was written. */
async function saveLayout({ id: chosenId, title, inputValue }: PickerOption<number>) {
  const bridge = window.f1rv.layouts
  const windows = await bridge.getWindowState()
  const present = (await bridge.getLayouts())?.layouts ?? []
  // A picked entry keeps its id, so it is replaced. For a typed name the picker's id is dropped
  // and a new one is taken from the list just read: with 6 and 7 present it becomes 8, even if the
  // picker's older list held only 6.
  const id = inputValue === undefined ? chosenId : getNextLayoutId(present)
  // The old entry is filtered out and the new one appended, so a replaced layout moves to the end.
  const layouts = [...present.filter((other) => other.id !== id), { id, title, windows }]
  return (await bridge.writeLayouts({ version: '1', layouts })) && { id, title }
}
