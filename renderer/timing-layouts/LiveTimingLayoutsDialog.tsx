/*
 * Shows the live timing layouts in a dialog that switches between the list and the editor of one
 * layout. The state holds just the selected id; the layout itself is looked up in the config on
 * each render, so stored edits show at once. Without a match the list is shown. Closing, going
 * back and deleting all lead to the list again, and adding a layout opens its editor.
 */
import Share from '@mui/icons-material/Share'
import Button from '@mui/material/Button'
import Dialog from '@mui/material/Dialog'
import DialogActions from '@mui/material/DialogActions'
import DialogContent from '@mui/material/DialogContent'
import DialogTitle from '@mui/material/DialogTitle'
import Stack from '@mui/material/Stack'
import Tooltip from '@mui/material/Tooltip'
import { useState } from 'react'
import {
  type LiveTimingLayout,
  liveTimingLayoutToSeries,
} from '../../shared/config/liveTimingLayouts.ts'
import { shortLink } from '../main_window/kit/makerLinks.ts'
import { useConfig } from '../main_window/kit/useConfig.tsx'
import { LiveTimingLayoutEditor } from './LiveTimingLayoutEditor.tsx'
import { LiveTimingLayoutList } from './LiveTimingLayoutList.tsx'
import { OpenSampleButton } from './OpenSampleButton.tsx'
import { useLayoutChanges } from './useLayoutChanges.ts'

interface LiveTimingLayoutsDialogProps {
  readonly open: boolean
  readonly onClose: () => void
}

interface EditorActionsProps {
  readonly layout: LiveTimingLayout
  readonly canDelete: boolean
  readonly onBack: () => void
}

/** The layouts of every series: their list, or the editor of one of them. */
export function LiveTimingLayoutsDialog({ open, onClose }: LiveTimingLayoutsDialogProps) {
  const layouts = useConfig().config.liveTimingLayouts
  const { addLayout } = useLayoutChanges()
  const [selectedId, setSelectedId] = useState<number>()
  // Undefined both when nothing is selected and when the selected layout is gone from the config,
  // so a deleted layout can't stay open in the editor.
  const selected = layouts.find(({ id }) => id === selectedId)
  const showList = () => setSelectedId(undefined)

  // The order matters: the blur has to come while the editor is still mounted, as its handler
  // stores the label. Going back to the list afterwards makes the next opening start there.
  function close(): void {
    // Escape leaves the focus in the label's field, which stores its text only on losing it.
    if (document.activeElement instanceof HTMLInputElement) document.activeElement.blur()
    onClose()
    showList()
  }

  return (
    <Dialog
      fullWidth
      maxWidth={selected?.type === 'timing-table' ? 'lg' : 'sm'}
      open={open}
      onClose={close}
    >
      <Stack direction="row" sx={{ pr: 2, alignItems: 'center', justifyContent: 'space-between' }}>
        <DialogTitle>Live timing layouts</DialogTitle>
        {selected && <CopyShareLinkButton layout={selected} />}
      </Stack>
      <DialogContent dividers sx={{ py: selected ? 3 : 1 }}>
        {selected ? (
          <LiveTimingLayoutEditor key={selected.id} layout={selected} />
        ) : (
          <LiveTimingLayoutList layouts={layouts} onEditLayoutClick={setSelectedId} />
        )}
      </DialogContent>
      {selected ? (
        <EditorActions layout={selected} canDelete={layouts.length > 1} onBack={showList} />
      ) : (
        <DialogActions sx={{ justifyContent: 'space-between' }}>
          <Button onClick={close}>Close</Button>
          <Button variant="contained" onClick={() => void addLayout().then(setSelectedId)}>
            Add new layout
          </Button>
        </DialogActions>
      )}
    </Dialog>
  )
}

function CopyShareLinkButton({ layout }: { readonly layout: LiveTimingLayout }) {
  // URLSearchParams encodes the JSON, so a label such as "Q&A + more" doesn't split the query or
  // turn its plus into a space. The link carries the layout as it is at this render.
  const query = new URLSearchParams({ layout: JSON.stringify(layout) })
  const link = shortLink(`/go/app/config/add-live-timing-layout?${query}`)
  return (
    <Tooltip describeChild title="Copy a link to this layout, so you can share it with others">
      <Button
        size="small"
        startIcon={<Share />}
        onClick={() => void window.f1rv.utils.copyToClipboard(link)}
      >
        Copy share link
      </Button>
    </Tooltip>
  )
}

/**
 * Back and Save do the same, since the editor stores changes as they are made. Clicking either
 * takes the focus from the label's field, which stores its text.
 */
function EditorActions({ layout, canDelete, onBack }: EditorActionsProps) {
  const { deleteLayout } = useLayoutChanges()

  // A no leaves the editor open with nothing changed. After a yes the deletion is awaited first,
  // so the list appears once it is done and a failed deletion doesn't lead back to it.
  async function askAndDelete(): Promise<void> {
    if (!window.confirm('Are you sure you want to delete this layout?')) return
    await deleteLayout(layout.id)
    onBack()
  }

  return (
    <DialogActions>
      <Button onClick={onBack} sx={{ mr: 'auto' }}>
        Back
      </Button>
      <Button color="error" disabled={!canDelete} onClick={() => void askAndDelete()}>
        Delete layout...
      </Button>
      {liveTimingLayoutToSeries[layout.type] === 'f1' && <OpenSampleButton />}
      <Button variant="contained" onClick={onBack}>
        Save
      </Button>
    </DialogActions>
  )
}
