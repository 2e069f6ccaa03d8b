/*
 * Tells the user that the service refused another stream, and suggests closing some or upgrading.
 * It is open while its owner passes errorEvent, and only the presence of that response matters:
 * neither its status nor its body is shown.
 */
import Button from '@mui/material/Button'
import Typography from '@mui/material/Typography'
import { ExternalLink } from '../../main_window/kit/ExternalLink.tsx'
import { shortLink } from '../../main_window/kit/makerLinks.ts'
import type { RefusedResponse } from '../engine/engineErrors.ts'
import { CommunityOffer } from './CommunityOffer.tsx'
import { PlayerErrorDialog } from './PlayerErrorDialog.tsx'

interface TooManyStreamsDialogProps {
  errorEvent?: RefusedResponse
  /**
   * Serves the Dismiss button as well as Escape and a click outside. It leaves the player window
   * open, unlike "Close window", so the owner has to clear errorEvent here.
   */
  onClose: () => void
}

export function TooManyStreamsDialog({ errorEvent, onClose }: TooManyStreamsDialogProps) {
  if (!errorEvent) return null
  return (
    <PlayerErrorDialog
      title="Too many open streams"
      onClose={onClose}
      notice={
        <>
          Ravelton wasn't able to play the video because F1 TV returned a "too many open streams"
          error. Try closing streams or upgrade to{' '}
          <ExternalLink href={shortLink('/f1tv/subscribe')} color="inherit">
            F1 TV Premium
          </ExternalLink>
          .
        </>
      }
      actions={
        <>
          <Button onClick={onClose}>Dismiss</Button>
          <Button variant="contained" onClick={() => window.close()}>
            Close window
          </Button>
        </>
      }
    >
      <Typography>
        If all that doesn't work, <CommunityOffer />
      </Typography>
    </PlayerErrorDialog>
  )
}
