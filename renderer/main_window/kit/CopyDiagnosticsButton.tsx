/*
 * A button that collects a report, redacts it and puts it on the clipboard as indented JSON. The
 * success notice comes only after both calls to the main process have resolved.
 */
import Button from '@mui/material/Button'
import { redactValue } from '../../../shared/redaction/redactValue.ts'
import type { DiagnosticsReportType } from './DiagnosticsReportType.ts'
import { useNotifications } from './notifications.tsx'

interface CopyDiagnosticsButtonProps {
  type: DiagnosticsReportType
  /** The fields of the report between its type and the system information. */
  details: object
}

export function CopyDiagnosticsButton({ type, details }: CopyDiagnosticsButtonProps) {
  const { enqueue } = useNotifications()

  async function copy(): Promise<void> {
    try {
      // The order of the spread decides clashes: a `type` inside `details` would replace the prop,
      // while `systemInfo` replaces any field of that name.
      const report = { type, ...details, systemInfo: await window.f1rv.utils.getSystemInfo() }
      await window.f1rv.utils.copyToClipboard(JSON.stringify(redactValue(report), null, 2))
      enqueue('Copied diagnostics information', {
        variant: 'success',
        anchorOrigin: { vertical: 'top', horizontal: 'center' },
      })
    } catch (error) {
      // A failure of either call ends up here and is only logged.
      console.warn("[diagnostics] Couldn't copy the diagnostics", error)
    }
  }

  return <Button onClick={copy}>Copy diagnostics</Button>
}
