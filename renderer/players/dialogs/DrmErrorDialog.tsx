/*
 * Tells the user that DRM stopped playback, and offers to reset Widevine and restart the app, or
 * to copy diagnostics. Either of two errors opens it: a licence error, which may be a bare refused
 * response or an engine error, or the event of the Classic engine. Both are reduced to one code
 * for the notice and to plain details for the report.
 */
import Button from '@mui/material/Button'
import Typography from '@mui/material/Typography'
import { useState } from 'react'
import { CopyDiagnosticsButton } from '../../main_window/kit/CopyDiagnosticsButton.tsx'
import { DiagnosticsReportType } from '../../main_window/kit/DiagnosticsReportType.ts'
import {
  type EngineError,
  getErrorName,
  getRefusedResponse,
  isEngineError,
  type RefusedResponse,
} from '../engine/engineErrors.ts'
import { CommunityOffer } from './CommunityOffer.tsx'
import { describeForReport } from './describeForReport.ts'
import { PlayerErrorDialog } from './PlayerErrorDialog.tsx'

interface DrmErrorDialogProps {
  /** The licence server's refusal, or any other DRM error of the engine. */
  drmLicenseError?: RefusedResponse | EngineError
  /** The Classic engine's error, to which a refusal only adds its details. */
  errorEvent?: EngineError
}

export function DrmErrorDialog({ drmLicenseError, errorEvent }: DrmErrorDialogProps) {
  const [isResetting, setIsResetting] = useState(false)
  // Has to come after useState: hooks must run on every render, also while there is nothing to
  // show.
  if (!drmLicenseError && !errorEvent) return null

  // The relaunch waits for the reset to finish. The loading state is never taken back here, since
  // the restart ends this window.
  async function resetAndRestart(): Promise<void> {
    setIsResetting(true)
    await window.f1rv.utils.resetWidevine()
    await window.f1rv.utils.relaunchApp()
  }

  // Brings both shapes to the same three values: the code to show, the server's answer body and
  // the details for the report. A bare refusal with status 403 gives 403 as its code. With no
  // licence error at all, the second branch gives undefined three times.
  const [licenseCode, body, described] = isEngineError(drmLicenseError)
    ? [
        drmLicenseError.code,
        getRefusedResponse(drmLicenseError)?.data,
        describeForReport(drmLicenseError),
      ]
    : [drmLicenseError?.status, drmLicenseError?.data, drmLicenseError]
  // The event's name wins over the licence code when both are present. The report type below is
  // chosen by the same test.
  const code = errorEvent ? getErrorName(errorEvent) : licenseCode

  return (
    <PlayerErrorDialog
      title="A DRM-related error occurred"
      notice={`Ravelton wasn't able to play the video because of a DRM-related error. You can try resetting widevine and restarting the app to resolve this. (error code: ${code})`}
      actions={
        <>
          <Button onClick={() => window.close()}>Close window</Button>
          <Button color="error" loading={isResetting} onClick={resetAndRestart}>
            Reset widevine and restart app
          </Button>
          <CopyDiagnosticsButton
            type={
              errorEvent
                ? DiagnosticsReportType.PlayerDRMError
                : DiagnosticsReportType.OpenPlayerDRMError
            }
            details={{
              drmLicenseErrorBody: body,
              drmLicenseError: described,
              errorEvent: errorEvent && describeForReport(errorEvent),
            }}
          />
        </>
      }
    >
      <Typography>
        You can usually resolve this by resetting widevine and restarting the app. If this also
        doesn't work, make sure you're not using a Dock/splitter or similar software/hardware that
        might interfere with the DRM system. If all that doesn't work, <CommunityOffer />{' '}
        <strong>
          After opening your ticket, please click "Copy diagnostics and paste in Discord so we can
          better help you.
        </strong>
      </Typography>
    </PlayerErrorDialog>
  )
}
