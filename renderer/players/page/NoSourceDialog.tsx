/*
 * Chooses the dialog for content without a source. A failed request is put into the same shape as
 * the service's own answer, so one error dialog can show both.
 */
import { errorMessage } from '../../../shared/errors.ts'
import { F1TVApiError } from '../../../shared/f1tv/contentRequest.ts'
import { StreamBlockedDialog, VPN_BLOCK_STATUS } from '../dialogs/StreamBlockedDialog.tsx'
import { StreamErrorDialog } from '../dialogs/StreamErrorDialog.tsx'
import type { PlayerContent } from './usePlayerContent.ts'

/** Says why there is nothing to play. */
export function NoSourceDialog({ content }: { content: PlayerContent }) {
  const { failure, playbackData, retry } = content
  // Only an API error carries a response, and its status decides whether the general error dialog
  // is left out in favour of the blocked one.
  const response = failure instanceof F1TVApiError ? failure.response : undefined
  const answer = failure ? describeAsAnswer(failure) : playbackData
  return (
    <>
      <StreamBlockedDialog response={response} onRetry={retry} />
      {response?.status !== VPN_BLOCK_STATUS && (
        <StreamErrorDialog playbackData={answer} onRetry={retry} />
      )}
    </>
  )
}

function describeAsAnswer(failure: unknown) {
  const errorDescription = failure instanceof Error ? failure.name : 'Error'
  return { errorDescription, message: errorMessage(failure) }
}
