import ErrorIcon from '@mui/icons-material/Error'
import Alert from '@mui/material/Alert'
import Box from '@mui/material/Box'
import Button from '@mui/material/Button'
import Dialog from '@mui/material/Dialog'
import DialogActions from '@mui/material/DialogActions'
import DialogContent from '@mui/material/DialogContent'
import DialogTitle from '@mui/material/DialogTitle'
import Divider from '@mui/material/Divider'
import type { ContentPlayResponse } from '../../../shared/f1tv/playbackModel.ts'
import { findPlaybackErrorRule } from '../playbackErrorRules.tsx'
import { closePlayerWindows } from './closePlayerWindows.ts'
import { RetryButton } from './RetryButton.tsx'

interface StreamErrorDialogProps {
  playbackData?: ContentPlayResponse
  onRetry?: () => Promise<unknown>
}

/** Explains a play answer that holds no stream. It can't be dismissed: there is nothing behind it. */
export function StreamErrorDialog({ playbackData, onRetry }: StreamErrorDialogProps) {
  if (!playbackData || playbackData.message === '200' || playbackData.resultObj?.url) return null
  const { errorDescription, message = '' } = playbackData
  const advice = findPlaybackErrorRule(message)

  return (
    <Dialog open fullWidth maxWidth="sm">
      <DialogTitle>Error loading video source</DialogTitle>
      <DialogContent sx={{ display: 'grid', gap: 2 }}>
        <Alert severity="error" icon={<ErrorIcon />}>
          While trying to load the video source, Ravelton encountered the following error:
          <Box
            component="pre"
            sx={{ mt: 1, mb: 0, whiteSpace: 'pre-wrap', overflowWrap: 'anywhere' }}
          >
            {errorDescription}: {message}
          </Box>
        </Alert>
        {advice && <advice.rule.RichMessage match={advice.match} />}
      </DialogContent>
      <Divider />
      <DialogActions sx={{ flexWrap: 'wrap' }}>
        <Button onClick={closePlayerWindows}>Close all windows</Button>
        <Button onClick={() => window.close()}>Close window</Button>
        {onRetry && <RetryButton onRetry={onRetry} />}
      </DialogActions>
    </Dialog>
  )
}
