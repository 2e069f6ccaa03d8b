/*
 * Shows a playback failure of any kind, with its code and category if it came from the engine, and
 * offers to close, retry or copy diagnostics. The dialog has no open state of its own: it shows
 * for as long as its owner passes an error, and onClose asks the owner to end that.
 */
import Button from '@mui/material/Button'
import Typography from '@mui/material/Typography'
import { CopyDiagnosticsButton } from '../../main_window/kit/CopyDiagnosticsButton.tsx'
import { DiagnosticsReportType } from '../../main_window/kit/DiagnosticsReportType.ts'
import { isEngineError } from '../engine/engineErrors.ts'
import { CommunityOffer } from './CommunityOffer.tsx'
import { closePlayerWindows } from './closePlayerWindows.ts'
import { describeForReport } from './describeForReport.ts'
import { PlayerErrorDialog } from './PlayerErrorDialog.tsx'
import { RetryButton } from './RetryButton.tsx'

interface PlaybackErrorDialogProps {
  error?: unknown
  /**
   * May return anything, a promise or not. Without it there is no retry button.
   */
  onRetry?: () => unknown
  onClose: () => void
}

export function PlaybackErrorDialog({ error, onRetry, onClose }: PlaybackErrorDialogProps) {
  if (!error) return null
  // Promise.try turns a retry that throws at once into a rejection, just like an asynchronous
  // failure. onClose runs only after success, so a failed retry leaves the dialog open.
  return (
    <PlayerErrorDialog
      title="Something went wrong during playback"
      onClose={onClose}
      notice={
        <>
          Ravelton wasn't able to play the video because of an unexpected player error.
          {isEngineError(error) && (
            <pre>
              Error code {error.code} (category {error.category})
            </pre>
          )}
        </>
      }
      actions={
        <>
          <Button onClick={closePlayerWindows}>Close all windows</Button>
          <Button onClick={() => window.close()}>Close window</Button>
          <CopyDiagnosticsButton
            type={DiagnosticsReportType.OpenPlayerError}
            details={{ error: describeForReport(error) }}
          />
          {onRetry && <RetryButton onRetry={() => Promise.try(onRetry).then(onClose)} />}
        </>
      }
    >
      <Typography>
        You can try reloading the stream. If the problem persists, <CommunityOffer />{' '}
        <strong>
          After opening your ticket, please click "Copy diagnostics" and paste it in Discord so we
          can better help you.
        </strong>
      </Typography>
    </PlayerErrorDialog>
  )
}
