/*
 * Checks for a newer release at a fixed interval and shows a banner for it, with the release notes
 * and a button to update. Each new offer goes through `prepare` first, so by the time the banner
 * appears the download has been tried. Where updating in place isn't possible, or has failed, the
 * button becomes a link to the download page.
 */
import Alert from '@mui/material/Alert'
import Button, { type ButtonProps } from '@mui/material/Button'
import Stack from '@mui/material/Stack'
import { useState } from 'react'
import parseVersion from 'semver/functions/parse.js'
import { errorMessage } from '../../../shared/errors.ts'
import { codeGroup } from '../../main_window/kit/codeGroup.tsx'
import { DownloadUpdateButton } from './DownloadUpdateButton.tsx'
import { downloadUpdate, restartIntoUpdate } from './downloadUpdate.ts'
import { type UpdateOffer, useUpdateCheck } from './useUpdateCheck.ts'

/**
 * Loaded by a dynamic import, which keeps the dialog's code out of the banner's own.
 */
const ReleaseNotesDialog = codeGroup(() => import('./ReleaseNotesDialog.tsx'))('ReleaseNotesDialog')

const CHECK_INTERVAL_MS = 15 * 60_000

/** Offers a newer release while there is one. */
export function UpdateBanner({ disableGutters = false }) {
  const { version, offer } = useUpdateCheck({ refreshInterval: CHECK_INTERVAL_MS, prepare })
  const [areNotesOpen, setAreNotesOpen] = useState(false)
  const [isUpdating, setIsUpdating] = useState(false)
  // Starts as false on Linux. It only ever goes from true to false, so after a failure the
  // download link stays until the banner is mounted anew.
  const [canUpdateInPlace, setCanUpdateInPlace] = useState(window.f1rv.platform !== 'linux')

  // Stands after the hooks, which must run at each render. `compare` gives 1 only for a greater
  // version; a name that can't be parsed gives undefined, and so no banner. For an installed
  // 2.9.0, "v2.10.0" passes, and "2.9.0" doesn't.
  if (!offer || !version || parseVersion(offer.name)?.compare(version) !== 1) return null

  async function updateAndRestart(): Promise<void> {
    setIsUpdating(true)
    try {
      // Waits for a running download and throws when nothing has been downloaded, which is how a
      // silent failure in `prepare` comes to light.
      await restartIntoUpdate()
    } catch (error) {
      setCanUpdateInPlace(false)
      window.alert(`Failed to download update: ${errorMessage(error)}`)
    } finally {
      // Also runs after a failure, so the button doesn't stay busy.
      setIsUpdating(false)
    }
  }

  // Called twice, for the banner and for the dialog. Both buttons read the same state and differ
  // only in look and campaign.
  const renderUpdateAction = (campaign: string, look: ButtonProps) =>
    canUpdateInPlace ? (
      <Button {...look} loading={isUpdating} loadingPosition="start" onClick={updateAndRestart}>
        Update and restart
      </Button>
    ) : (
      <DownloadUpdateButton {...look} campaign={campaign} />
    )

  return (
    <>
      <Alert
        variant="filled"
        severity="info"
        icon={false}
        sx={{
          my: 2,
          mx: disableGutters ? 0 : 2,
          alignItems: 'center',
          color: '#fff',
          // Where text and buttons don't fit side by side, the buttons go below.
          flexWrap: 'wrap',
          '& .MuiAlert-message': { flex: '1 1 240px' },
        }}
        action={
          <Stack direction="row" spacing={1} sx={{ whiteSpace: 'nowrap' }}>
            <Button color="inherit" size="small" onClick={() => setAreNotesOpen(true)}>
              Release notes
            </Button>
            {renderUpdateAction('update-banner', {
              color: 'inherit',
              size: 'small',
              variant: 'outlined',
              // The grey of a busy button is lost on the banner.
              sx: { '&.Mui-disabled': { color: 'inherit' } },
            })}
          </Stack>
        }
      >
        <strong>Update available:</strong> You currently have version v{version} installed, but{' '}
        {offer.name} is available.
      </Alert>
      <ReleaseNotesDialog
        open={areNotesOpen}
        onClose={() => setAreNotesOpen(false)}
        offer={offer}
        updateAction={renderUpdateAction('update-banner-dialog', { variant: 'contained' })}
      />
    </>
  )
}

/** The offer is shown even when the download fails: the download page is still there. */
async function prepare({ name }: UpdateOffer): Promise<void> {
  try {
    // The returned boolean is ignored on purpose of the flow: a download that reports false still
    // lets the offer through, and the restart checks again.
    if (name) await downloadUpdate(name)
  } catch (error) {
    console.warn("[updates] couldn't download the update:", error)
  }
}
