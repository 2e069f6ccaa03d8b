import CheckCircle from '@mui/icons-material/CheckCircleTwoTone'
import ErrorMark from '@mui/icons-material/ErrorTwoTone'
import Info from '@mui/icons-material/InfoTwoTone'
import Warning from '@mui/icons-material/WarningTwoTone'
import CircularProgress from '@mui/material/CircularProgress'
import ListItem from '@mui/material/ListItem'
import ListItemText from '@mui/material/ListItemText'
import Stack from '@mui/material/Stack'
import { type ReactNode, useEffect } from 'react'
import { redactReportFields, redactReportText } from '../../../shared/redaction/redactReport.ts'
import { useDeepEqualMemo } from '../../main_window/kit/useDeepEqualMemo.ts'
import { type Outcome, TroubleshootingStatus } from './outcome.ts'
import type { CheckKey, CheckProps } from './results.ts'

interface CheckRowProps extends CheckProps {
  checkKey: CheckKey
  title: string
  /** Shown while the outcome has no message. */
  waitingText?: string
  /** Shows the waiting text for as long as the check loads, in place of an interim message. */
  hidesInterimMessage?: boolean
  /** Shows the status instead of the spinner while the check loads. */
  hidesSpinner?: boolean
  isLoading: boolean
  outcome: Outcome
  /** The check's action buttons. */
  children?: ReactNode
}

const MARKS = {
  [TroubleshootingStatus.SUCCESS]: <CheckCircle color="success" titleAccess="Passed" />,
  [TroubleshootingStatus.ERROR]: <ErrorMark color="error" titleAccess="Error" />,
  [TroubleshootingStatus.WARNING]: <Warning color="warning" titleAccess="Warning" />,
  [TroubleshootingStatus.INFO]: <Info color="info" titleAccess="Information" />,
  [TroubleshootingStatus.UNKNOWN]: <Warning titleAccess="Unknown" />,
}

/** Shows a check's outcome and reports each change of it. Both get the redacted outcome only. */
export function CheckRow({
  checkKey,
  title,
  waitingText,
  hidesInterimMessage,
  hidesSpinner,
  isLoading,
  outcome,
  onStateChange,
  children,
}: CheckRowProps) {
  const { status } = outcome
  const key = useDeepEqualMemo(checkKey)
  const message = outcome.message && redactReportText(outcome.message)
  const details = useDeepEqualMemo(outcome.details && redactReportFields(outcome.details))

  useEffect(() => {
    onStateChange(key, status, isLoading, message, details)
    if (!isLoading) return
    // The maker's list of videos can lose one while it is checked, and a ticket waits until none is loading.
    return () => onStateChange(key, status, false, message, details)
  }, [onStateChange, key, status, isLoading, message, details])

  return (
    <ListItem aria-busy={isLoading} sx={{ gap: 2, py: 0.5 }}>
      <CheckStatusIcon loading={isLoading && !hidesSpinner} status={status} />
      <ListItemText
        primary={title}
        secondary={isLoading && hidesInterimMessage ? waitingText : (message ?? waitingText)}
        slotProps={{ primary: { sx: { fontWeight: 600 } } }}
        sx={{ overflowWrap: 'anywhere' }}
      />
      {children && (
        <Stack direction="row" spacing={1} sx={{ flexShrink: 0 }}>
          {children}
        </Stack>
      )}
    </ListItem>
  )
}

export function CheckStatusIcon({
  loading,
  status,
}: {
  loading?: boolean
  status: TroubleshootingStatus
}) {
  if (!loading) return MARKS[status]
  return <CircularProgress size={24} aria-label="Checking" sx={{ flexShrink: 0 }} />
}
