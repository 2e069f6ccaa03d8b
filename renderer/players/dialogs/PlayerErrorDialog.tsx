import ErrorIcon from '@mui/icons-material/Error'
import Alert from '@mui/material/Alert'
import Dialog from '@mui/material/Dialog'
import DialogActions from '@mui/material/DialogActions'
import DialogContent from '@mui/material/DialogContent'
import DialogTitle from '@mui/material/DialogTitle'
import Divider from '@mui/material/Divider'
import type { PropsWithChildren, ReactNode } from 'react'

interface PlayerErrorDialogProps extends PropsWithChildren {
  title: string
  /** What went wrong; the children say what can be done about it. */
  notice: ReactNode
  icon?: ReactNode
  actions: ReactNode
  /** Without it, neither Escape nor a click outside closes the dialog. */
  onClose?: () => void
}

/** The frame of the dialogs that say why a player can't play. */
export function PlayerErrorDialog(props: PlayerErrorDialogProps) {
  const { title, notice, icon = <ErrorIcon />, actions, onClose, children } = props
  return (
    <Dialog
      open
      fullWidth
      maxWidth="sm"
      onClose={onClose}
      // Player windows are small.
      slotProps={{ paper: { sx: { m: 1, width: '100%', maxHeight: 'calc(100% - 16px)' } } }}
    >
      <DialogTitle>{title}</DialogTitle>
      <DialogContent sx={{ display: 'grid', gap: 2, gridAutoRows: 'max-content' }}>
        <Alert
          severity="error"
          icon={icon}
          sx={{ '& pre': { mt: 1, mb: 0, whiteSpace: 'pre-wrap', overflowWrap: 'anywhere' } }}
        >
          {notice}
        </Alert>
        {children}
      </DialogContent>
      <Divider />
      <DialogActions sx={{ flexWrap: 'wrap' }}>{actions}</DialogActions>
    </Dialog>
  )
}
