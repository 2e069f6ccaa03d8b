/*
 * Shows the error text of a play answer along with advice matched to its message, and offers to
 * close or retry.
 */
import Button from '@mui/material/Button'
import type { ContentPlayResponse } from '../../../shared/f1tv/playbackModel.ts'
import { findPlaybackErrorRule } from '../../components/f1tv/playbackErrorRules.tsx'
import { closePlayerWindows } from './closePlayerWindows.ts'
import { PlayerErrorDialog } from './PlayerErrorDialog.tsx'
import { RetryButton } from './RetryButton.tsx'

interface StreamErrorDialogProps {
  playbackData?: ContentPlayResponse
  onRetry?: () => Promise<unknown>
}

/** Explains a play answer that holds no stream. It can't be dismissed: there is nothing behind it. */
export function StreamErrorDialog({ playbackData, onRetry }: StreamErrorDialogProps) {
  // Either sign of success is enough to stay hidden: the message "200", which is compared as a
  // string, or a stream address in the result.
  if (!playbackData || playbackData.message === '200' || playbackData.resultObj?.url) return null
  const { errorDescription, message = '' } = playbackData
  // Looked up by the message, or by an empty string if the answer has none. If no rule is found
  // the dialog has no advice; otherwise the rule's component gets the match to word its text.
  const advice = findPlaybackErrorRule(message)

  return (
    <PlayerErrorDialog
      title="Error loading video source"
      notice={
        <>
          While trying to load the video source, Ravelton encountered the following error:
          <pre>
            {errorDescription}: {message}
          </pre>
        </>
      }
      actions={
        <>
          <Button onClick={closePlayerWindows}>Close all windows</Button>
          <Button onClick={() => window.close()}>Close window</Button>
          {onRetry && <RetryButton onRetry={onRetry} />}
        </>
      }
    >
      {advice && <advice.rule.RichMessage match={advice.match} />}
    </PlayerErrorDialog>
  )
}
