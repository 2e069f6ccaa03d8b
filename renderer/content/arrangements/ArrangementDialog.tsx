import Alert from '@mui/material/Alert'
import Button from '@mui/material/Button'
import Dialog from '@mui/material/Dialog'
import DialogActions from '@mui/material/DialogActions'
import DialogContent from '@mui/material/DialogContent'
import type { PropsWithChildren, ReactNode } from 'react'
import type { F1TVAdditionalStream } from '../../../shared/f1tv/contentModel.ts'

export interface DialogProps {
  readonly open: boolean
  readonly onClose: () => void
}

/** The content that saved windows are opened on. */
export interface ContentProps {
  readonly contentId: string
  readonly streams: readonly F1TVAdditionalStream[]
}

interface ArrangementDialogProps extends DialogProps, PropsWithChildren {
  readonly heading: ReactNode
  /** The text of the button that submits, which also names the dialog. */
  readonly action: string
  readonly canSubmit: boolean
  readonly onSubmit: () => void
}

/** The frame of the dialogs that save and open setups and layouts. Enter submits it. */
export function ArrangementDialog(props: ArrangementDialogProps) {
  const { open, onClose, heading, action, canSubmit, onSubmit, children } = props
  return (
    <Dialog
      fullWidth
      open={open}
      onClose={onClose}
      // A picker's list reaches beyond the dialog's lower edge.
      slotProps={{ paper: { elevation: 4, 'aria-label': action, sx: { overflow: 'visible' } } }}
    >
      <form
        onSubmit={(event) => {
          event.preventDefault()
          // The second click of a double click meets the dialog while it fades.
          if (open && canSubmit) onSubmit()
        }}
      >
        {heading}
        <DialogContent
          dividers
          sx={{ display: 'grid', gap: 2.5, py: 2.5, borderBottom: 0, overflow: 'visible' }}
        >
          {children}
        </DialogContent>
        <DialogActions sx={{ px: 3, pb: 2 }}>
          <Button onClick={onClose}>Cancel</Button>
          <Button type="submit" variant="contained" disabled={!canSubmit}>
            {action}
          </Button>
        </DialogActions>
      </form>
    </Dialog>
  )
}

export function Obstacle({ lead, children }: PropsWithChildren<{ readonly lead: string }>) {
  return (
    <Alert severity="error">
      <b>{lead}</b> {children}
    </Alert>
  )
}
