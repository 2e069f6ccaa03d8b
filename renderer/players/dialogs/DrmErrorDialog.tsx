import Button from '@mui/material/Button'
import Typography from '@mui/material/Typography'
import { useState } from 'react'
import { CopyDiagnosticsButton } from '../../main_window/kit/CopyDiagnosticsButton.tsx'
import { DiagnosticsReportType } from '../../main_window/kit/DiagnosticsReportType.ts'
import {
  type EngineError,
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
}

export function DrmErrorDialog({ drmLicenseError: error }: DrmErrorDialogProps) {
  const [isResetting, setIsResetting] = useState(false)
  if (!error) return null

  async function resetAndRestart(): Promise<void> {
    setIsResetting(true)
    await window.f1rv.utils.resetWidevine()
    await window.f1rv.utils.relaunchApp()
  }

  const [code, drmLicenseErrorBody, drmLicenseError] = isEngineError(error)
    ? [error.code, getRefusedResponse(error)?.data, describeForReport(error)]
    : [error.status, error.data, error]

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
            type={DiagnosticsReportType.PlayerV2DRMError}
            details={{ drmLicenseErrorBody, drmLicenseError }}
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
