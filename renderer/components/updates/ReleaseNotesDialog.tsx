/*
 * Shows the notes of an offered release in a dialog, with a request for support above them and the
 * ways to proceed below. It holds no state: the parent decides whether it is open and passes in
 * the offer and the button that starts the update.
 */
import Button from '@mui/material/Button'
import Dialog from '@mui/material/Dialog'
import DialogActions from '@mui/material/DialogActions'
import DialogContent from '@mui/material/DialogContent'
import DialogTitle from '@mui/material/DialogTitle'
import Stack from '@mui/material/Stack'
import Typography from '@mui/material/Typography'
import type { ReactNode } from 'react'
import { opensOutside } from '../../main_window/kit/ExternalLink.tsx'
import { Markdown } from '../../main_window/kit/Markdown.tsx'
import { websiteLink } from '../../main_window/kit/makerLinks.ts'
import { displayHeading } from '../../main_window/kit/theme.ts'
import { DonateButton } from '../community/DonateButton.tsx'
import { GreenHeart } from '../community/thankYouEmoji.tsx'
import type { UpdateOffer } from './useUpdateCheck.ts'

/**
 * `updateAction` is a finished element because the banner owns the progress of the update. Its
 * button here and the one in the banner therefore turn busy, or fall back to the download page,
 * together.
 */
interface ReleaseNotesDialogProps {
  open: boolean
  onClose: () => void
  offer: UpdateOffer
  updateAction: ReactNode
}

export function ReleaseNotesDialog({
  open,
  onClose,
  offer,
  updateAction,
}: ReleaseNotesDialogProps) {
  // Cancel, the changelog link and the dialog's own close events all go through `onClose`. The
  // update button doesn't, so the dialog stays open while an update is under way.
  return (
    <Dialog open={open} onClose={onClose} maxWidth="sm" fullWidth>
      <DialogTitle variant="h4" sx={displayHeading}>
        Release notes for {offer.name}
      </DialogTitle>
      <Stack direction="row" sx={{ alignItems: 'center', px: 3, py: 1.5, bgcolor: 'action.hover' }}>
        <Typography sx={{ flexGrow: 1, fontWeight: 600 }}>
          If you like this app, consider supporting the developer <GreenHeart />
        </Typography>
        <DonateButton />
      </Stack>
      <DialogContent>
        <Markdown>{offer.notes}</Markdown>
      </DialogContent>
      <DialogActions sx={{ p: 2 }}>
        <Button color="error" onClick={onClose}>
          Cancel
        </Button>
        <Button
          href={websiteLink('/changelog', { utm_campaign: 'update-banner' })}
          {...opensOutside}
          onClick={onClose}
        >
          Read what's new
        </Button>
        {updateAction}
      </DialogActions>
    </Dialog>
  )
}
