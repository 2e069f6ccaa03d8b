/*
 * Lets the user reorder, rename and delete saved setups in a dialog that switches between a list
 * and an editor for one setup. Each change is a function from the stored list to a new one;
 * `changeSetups` queues it, applies it to a fresh read, writes the result and then refreshes the
 * list on screen. The setup being edited is remembered by id, and that id decides which of the two
 * views is shown.
 */
import ArrowBack from '@mui/icons-material/ArrowBack'
import Edit from '@mui/icons-material/Edit'
import Button from '@mui/material/Button'
import Dialog from '@mui/material/Dialog'
import DialogActions from '@mui/material/DialogActions'
import DialogContent from '@mui/material/DialogContent'
import DialogTitle from '@mui/material/DialogTitle'
import IconButton from '@mui/material/IconButton'
import List from '@mui/material/List'
import TextField from '@mui/material/TextField'
import Tooltip from '@mui/material/Tooltip'
import Typography from '@mui/material/Typography'
import { useState } from 'react'
import type { Setup } from '../../../shared/ipc/setupManager.ts'
import { createTaskQueue } from '../../../shared/taskQueue.ts'
import { countOf } from '../../../shared/text.ts'
import { useSavedSetups } from '../../components/arrangements/savedArrangements.ts'
import { dropOnEscape } from '../../main_window/kit/fields.ts'
import { SortableLine } from '../../main_window/kit/SortableLine.tsx'
import { SortableList } from '../../main_window/kit/SortableList.tsx'
import { displayHeading } from '../../main_window/kit/theme.ts'
import { useDraft } from '../../main_window/kit/useDraft.ts'

/**
 * Gets the list as read from storage, which may differ from the one on screen, so a change should
 * look up its setups by id and not by position.
 */
type SetupsChange = (stored: readonly Setup[]) => readonly Setup[]

// A click on "Delete setup..." also leaves the label's field, so two changes can start together.
const inTurn = createTaskQueue()

export function SetupsDialog({ open, onClose }: { open: boolean; onClose: () => void }) {
  const { setups, refresh } = useSavedSetups(open)
  const [editedId, setEditedId] = useState<string>()
  // Looking the setup up at each render gives the editor its current name after a refresh. If the
  // setup has vanished from the list, this is undefined and the dialog falls back to the list.
  const edited = setups?.find(({ id }) => id === editedId)
  const showList = () => setEditedId(undefined)

  /** Works on the list as it is stored now, because another window may have saved a setup since. */
  async function changeSetups(change: SetupsChange): Promise<void> {
    const { getSetups, writeSetups } = window.f1rv.setupManager
    // Reading and writing form one task. If only the write were queued, two changes could both
    // read the old list, and the later write would undo the earlier one.
    await inTurn(async () => writeSetups(change(await getSetups())))
    // The screen is refreshed after the write, so it shows what was stored. A failed write skips
    // this and rejects, which callers have to handle.
    await refresh()
  }

  // For event handlers that nobody awaits: a failure ends in the console and not as an unhandled
  // rejection. Reordering calls `changeSetups` directly and hands its promise to the list.
  function changeOrLog(change: SetupsChange): void {
    changeSetups(change).catch((error) => console.error("Couldn't store the setups", error))
  }

  // Filtering by id makes this harmless when another window has already deleted the setup. The
  // view returns to the list at once, without waiting for the write.
  function remove({ id }: Setup): void {
    if (!window.confirm('Are you sure you want to delete this setup?')) return
    changeOrLog((stored) => stored.filter((setup) => setup.id !== id))
    showList()
  }

  // The component keeps its state while closed, so the edited id is cleared here; otherwise the
  // dialog would open again in the editor.
  function close(): void {
    onClose()
    showList()
  }

  return (
    <Dialog open={open} onClose={close} maxWidth="sm" fullWidth>
      <DialogTitle variant="h4" sx={displayHeading}>
        Setups
      </DialogTitle>
      <DialogContent dividers>
        {edited && (
          <SetupLabelEditor
            name={edited.name}
            onRename={(name) =>
              changeOrLog((stored) =>
                stored.map((setup) => (setup.id === edited.id ? { ...setup, name } : setup)),
              )
            }
          />
        )}
        {!edited && setups && (
          <SetupList
            setups={setups}
            onEdit={setEditedId}
            onReorder={(sorted) => changeSetups((stored) => inOrderOf(sorted, stored))}
          />
        )}
      </DialogContent>
      {edited ? (
        <DialogActions>
          <Button startIcon={<ArrowBack />} sx={{ mr: 'auto' }} onClick={showList}>
            Back
          </Button>
          <Button color="error" onClick={() => remove(edited)}>
            Delete setup...
          </Button>
          <Button variant="contained" onClick={showList}>
            Save
          </Button>
        </DialogActions>
      ) : (
        <DialogActions key="list">
          <Button onClick={onClose}>Close</Button>
        </DialogActions>
      )}
    </Dialog>
  )
}

interface SetupListProps {
  setups: readonly Setup[]
  onEdit: (setupId: string) => void
  onReorder: (sorted: readonly Setup[]) => Promise<void>
}

/**
 * Expects a loaded list. The dialog draws nothing in its place while `setups` is still undefined,
 * so the message for an empty list doesn't flash up during loading.
 */
function SetupList({ setups, onEdit, onReorder }: SetupListProps) {
  if (setups.length === 0)
    return <Typography color="textSecondary">You haven't saved any setups yet.</Typography>
  return (
    <List disablePadding>
      <SortableList items={setups} getId={({ id }) => id} onReorder={onReorder}>
        {(setup) => <SetupListItem setup={setup} onEdit={() => onEdit(setup.id)} />}
      </SortableList>
    </List>
  )
}

function SetupListItem({
  setup: { id, name, windows },
  onEdit,
}: {
  setup: Setup
  onEdit: () => void
}) {
  return (
    <SortableLine
      id={id}
      name={name}
      primary={name}
      secondary={countOf(windows.length, 'window')}
      action={
        <Tooltip title="Edit setup" disableInteractive>
          <IconButton onClick={onEdit}>
            <Edit fontSize="small" />
          </IconButton>
        </Tooltip>
      }
    />
  )
}

/**
 * The name is stored when the field loses focus, and only if it differs. A click on "Save" or
 * "Back" causes that blur first, which is why those buttons merely return to the list. The Escape
 * callback puts the stored name back into the field, after which a blur finds nothing to store.
 */
function SetupLabelEditor({ name, onRename }: { name: string; onRename: (name: string) => void }) {
  const [text, setText] = useDraft(name)
  return (
    <TextField
      label="Label"
      fullWidth
      autoFocus
      sx={{ my: 1 }}
      value={text}
      onChange={(event) => setText(event.target.value)}
      onBlur={() => text !== name && onRename(text)}
      onKeyDown={dropOnEscape(() => setText(name))}
    />
  )
}

/** The setups that `sorted` doesn't know stay at the end. */
function inOrderOf(sorted: readonly Setup[], stored: readonly Setup[]): Setup[] {
  // Maps each id to its wanted position. With `sorted` C, A and `stored` A, B, C the places are C
  // 0 and A 1; B is unknown and gets 2, so the result is C, A, B.
  const places = new Map(sorted.map(({ id }, index) => [id, index]))
  const placeOf = ({ id }: Setup) => places.get(id) ?? sorted.length
  // The result is built from `stored` alone, so a setup deleted meanwhile doesn't come back and
  // newer names are kept. The sort is stable, so unknown setups, which share one place, keep their
  // stored order among themselves.
  return stored.toSorted((a, b) => placeOf(a) - placeOf(b))
}
