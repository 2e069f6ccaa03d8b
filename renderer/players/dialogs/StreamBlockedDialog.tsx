/*
 * Explains a play request refused with status 451, and stays hidden for any other status. It sends
 * one analytics event when the block is shown and another after a retry that succeeded. The owner
 * decides with its response prop when the dialog goes, as no onClose is passed to the frame.
 */
import OpenInNewIcon from '@mui/icons-material/OpenInNew'
import WarningIcon from '@mui/icons-material/Warning'
import Button from '@mui/material/Button'
import Typography from '@mui/material/Typography'
import { trackFeature } from '../../main_window/kit/analytics.ts'
import { opensOutside } from '../../main_window/kit/ExternalLink.tsx'
import { shortLink } from '../../main_window/kit/makerLinks.ts'
import { useRunOnce } from '../useRunOnce.ts'
import { closePlayerWindows } from './closePlayerWindows.ts'
import { PlayerErrorDialog } from './PlayerErrorDialog.tsx'
import { RetryButton } from './RetryButton.tsx'

/** "Unavailable For Legal Reasons": how the streaming service refuses what it takes for a VPN. */
export const VPN_BLOCK_STATUS = 451

interface StreamBlockedDialogProps {
  /** The refused answer to the play request. */
  response?: { readonly status: number }
  /**
   * Should reject when the retry fails: that is what keeps a failure from being counted. Without
   * it no retry button is shown.
   */
  onRetry?: () => Promise<unknown>
}

export function StreamBlockedDialog({ response, onRetry }: StreamBlockedDialogProps) {
  const isOpen = response?.status === VPN_BLOCK_STATUS
  // The second argument holds the event back while the dialog is closed, so a 403 followed by a
  // 451 counts once. The hook stands before the early return because it must run on every render.
  useRunOnce(() => trackFeature('vpn-detected.error'), !isOpen)

  // Tracks only after the await, so a rejected retry skips the event and its error goes on to
  // RetryButton, which logs it.
  async function retry(): Promise<void> {
    await onRetry?.()
    trackFeature('vpn-detected.retry')
  }

  if (!isOpen) return null
  return (
    <PlayerErrorDialog
      title="VPN detection on F1 TV's end has blocked playback"
      icon={<WarningIcon />}
      notice="F1 TV has detected that you are using a VPN or proxy service to access their content. This is against their terms of service, and they have blocked playback."
      actions={
        <>
          <Button
            {...opensOutside}
            href={shortLink('/f1tv/vpn-block')}
            color="error"
            endIcon={<OpenInNewIcon />}
            sx={{ mr: 'auto' }}
          >
            Read more
          </Button>
          {onRetry && <RetryButton onRetry={retry} />}
          <Button variant="outlined" onClick={closePlayerWindows}>
            Close all players
          </Button>
          <Button variant="contained" onClick={() => window.close()}>
            Close player
          </Button>
        </>
      }
    >
      <Typography variant="body2">
        We tried to play the video but due to geo restrictions in F1 TV's terms of service, they
        have blocked access to all F1 TV Pro/Premium content as they believe you're connecting to
        their service with a VPN. You will need to disconnect from your VPN to watch F1 TV. If your
        region doesn't have F1 TV Pro/Premium, you will be unable to watch F1 TV Pro/Premium content
        at this time.
      </Typography>
    </PlayerErrorDialog>
  )
}
