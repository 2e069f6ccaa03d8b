/*
 * Tells the user that the token has expired and offers the ways to sign in again, with advice for
 * a sign-in that fails. It holds no state: whoever renders it decides when it appears and
 * disappears.
 */
import Alert from '@mui/material/Alert'
import Dialog from '@mui/material/Dialog'
import DialogContent from '@mui/material/DialogContent'
import DialogTitle from '@mui/material/DialogTitle'
import Typography from '@mui/material/Typography'
import { services } from '../../../shared/services.ts'
import { F1TVSignInChoices } from '../../components/accounts/F1TVSignInChoices.tsx'
import { ExternalLink } from '../kit/ExternalLink.tsx'
import { displayHeading } from '../kit/theme.ts'

/**
 * The dialog is open for as long as it is mounted. It has no onClose, so Escape and a click on the
 * backdrop do nothing, and only the parent can take it away by no longer rendering it.
 */
export function SignInAgainDialog() {
  return (
    <Dialog open maxWidth="sm" fullWidth>
      <DialogTitle variant="h4" sx={displayHeading}>
        Your token has expired
      </DialogTitle>
      <DialogContent>
        <Typography>
          Unfortunately, your token has expired. Ravelton can't automatically refresh your token, so
          you need to sign in again.
        </Typography>
        <Alert severity="info" sx={{ my: 2 }}>
          <strong>If you get an error saying "Sorry something went wrong",</strong> please try the
          "Sign in using Google Chrome" option. That should prevent this error. If that doesn't
          work, reach out on Discord.
          <br />
          For "Sign in using Chrome", Chrome is required. You can{' '}
          <ExternalLink href={services.chromeDownloadPage}>download it here</ExternalLink>.
        </Alert>
        <F1TVSignInChoices />
      </DialogContent>
    </Dialog>
  )
}
