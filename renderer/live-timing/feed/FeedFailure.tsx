/*
 * Explains a failed feed twice: in place of the timing, and in a dialog on top with advice,
 * technical details and a way to the account. The reason comes from the diagnosis of the error
 * detail if there is one, and otherwise from the feed's own error code. Advice follows the same
 * order, with the state of the account as the fallback. Both places offer the same retry, which is
 * left to the caller.
 */
import Box from '@mui/material/Box'
import Button from '@mui/material/Button'
import Dialog from '@mui/material/Dialog'
import DialogActions from '@mui/material/DialogActions'
import DialogContent from '@mui/material/DialogContent'
import DialogTitle from '@mui/material/DialogTitle'
import Typography from '@mui/material/Typography'
import { useState } from 'react'
import { getSubscribedProducts } from '../../../shared/f1tv/entitlements.ts'
import type { FeedStatus } from '../../../shared/liveTiming/engineProtocol.ts'
import { diagnoseFeedError, FeedErrorCause } from '../../../shared/liveTiming/feedErrors.ts'
import { AccountProvider } from '../../components/accounts/accountDescriptors.ts'
import { useAccountsDialog } from '../../components/accounts/useAccountsDialog.tsx'
import { useSubscriptionToken } from '../../main_window/kit/accountTokens.ts'
import { CopyDiagnosticsButton } from '../../main_window/kit/CopyDiagnosticsButton.tsx'
import { DiagnosticsReportType } from '../../main_window/kit/DiagnosticsReportType.ts'
import { displayHeading } from '../../main_window/kit/theme.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { LiveTimingUnavailable } from './LiveTimingUnavailable.tsx'

/**
 * The `Record` type demands a sentence for each error code, so a new code in `FeedStatus` fails to
 * compile until it is described here.
 */
const DESCRIPTIONS: Readonly<Record<NonNullable<FeedStatus['error']>, string>> = {
  connection: "Ravelton couldn't get the timing from F1's timing server.",
  'load-failed': "The recording of this session couldn't be read.",
  'no-data': 'There is no timing data for this session. It may not have started yet.',
  'partial-data': "The recording of this session is incomplete and can't be played.",
}

/**
 * Keyed by cause, so a new `FeedErrorCause` needs its advice here. The sign-in text also serves
 * `useAccountAdvice`, which reaches the same conclusion without a diagnosis.
 */
const ADVICE: Readonly<Record<FeedErrorCause, string>> = {
  [FeedErrorCause.Blocked]: 'Turn off your VPN or proxy, or use another network, then try again.',
  [FeedErrorCause.SignInRejected]: 'Sign in to F1 TV, then try again.',
}

/** A feed that has given up: why, what helps, and the way to start it again. */
export function FeedFailure({ status, onRetry }: { status: FeedStatus; onRetry: () => void }) {
  // Starts open, so the failure shows at once. Closing the dialog still leaves the message and the
  // retry button behind it.
  const [isOpen, setIsOpen] = useState(true)
  const { openAccounts, accountsDialog } = useAccountsDialog()
  const detail = status.errorDetail
  // The engine counts a session that the archive doesn't have as a failed connection.
  const isUnrecorded = status.mode === 'replay' && detail?.httpStatus === 404
  // A replay that failed with status 404 becomes `no-data` even if the engine reported
  // `connection`. A status without an error code is treated as a failed connection.
  const error = isUnrecorded ? 'no-data' : (status.error ?? 'connection')
  const diagnosis = diagnoseFeedError(detail)
  const summary = diagnosis?.summary ?? DESCRIPTIONS[error]
  // Called whether or not a diagnosis makes its answer unnecessary, because a hook must run on
  // every render.
  const accountAdvice = useAccountAdvice(detail?.httpStatus)
  // A diagnosis names a definite cause, so its advice wins over what the account merely suggests.
  const advice = diagnosis ? ADVICE[diagnosis.cause] : accountAdvice
  // Absent and empty parts are dropped, and with none left the technical details aren't shown at
  // all.
  const details = [detail?.message, detail?.url, detail?.responseBody].filter(Boolean)

  const retry = (
    <Button variant="contained" color="secondary" onClick={onRetry}>
      Try again
    </Button>
  )

  // For a connection error without a diagnosis, the description behind the dialog is left
  // `undefined`, and only the dialog shows the general sentence.
  return (
    <>
      <LiveTimingUnavailable
        description={error === 'connection' ? diagnosis?.summary : summary}
        action={retry}
      />
      <Dialog open={isOpen} fullWidth maxWidth="sm" onClose={() => setIsOpen(false)}>
        <DialogTitle variant="h4" sx={displayHeading}>
          {status.mode === 'replay'
            ? "Couldn't load the replay"
            : "Couldn't connect to live timing"}
        </DialogTitle>
        <DialogContent dividers sx={{ display: 'grid', gap: 2 }}>
          <Typography sx={{ fontSize: 16 }}>{summary}</Typography>
          {advice && <Typography color="textSecondary">{advice}</Typography>}
          {details.length > 0 && (
            <Box
              component="details"
              sx={{ color: 'text.secondary', '& summary': { cursor: 'pointer' } }}
            >
              <summary>Technical details</summary>
              <Box
                component="pre"
                sx={{ mb: 0, fontSize: 12, whiteSpace: 'pre-wrap', overflowWrap: 'anywhere' }}
              >
                {details.join('\n\n')}
              </Box>
            </Box>
          )}
        </DialogContent>
        <DialogActions>
          <CopyDiagnosticsButton
            type={DiagnosticsReportType.LiveTimingConnection}
            details={{ mode: status.mode, error, errorDetail: detail, diagnosis }}
          />
          <Button onClick={() => openAccounts(AccountProvider.F1TV)}>F1 TV account</Button>
          <Box sx={{ flex: 1 }} />
          <Button color="inherit" onClick={() => setIsOpen(false)}>
            Close
          </Button>
          {retry}
        </DialogActions>
      </Dialog>
      {accountsDialog}
    </>
  )
}

/** The hub doesn't say why it refuses, but the account often tells. */
function useAccountAdvice(httpStatus: number | undefined): string | undefined {
  // The products that count come from the configuration, and having any one of them is enough.
  const { telemetryRequiredSubscriptions: required } = useConfig().config
  const { data: tokens, isLoading } = useSubscriptionToken()
  // Only 401 and 403 are refusals that an account could explain. While the tokens load, nothing is
  // said, since a user who is signed in would briefly be told to sign in.
  if (isLoading || (httpStatus !== 401 && httpStatus !== 403)) return undefined
  if (!tokens?.subscriptionToken) return ADVICE[FeedErrorCause.SignInRejected]
  const hasTiming = getSubscribedProducts(tokens).some((product) => required.includes(product))
  // With a suitable subscription the account doesn't explain the refusal, so no advice is given
  // rather than a misleading one.
  return hasTiming ? undefined : "Your F1 TV subscription doesn't seem to include live timing."
}
