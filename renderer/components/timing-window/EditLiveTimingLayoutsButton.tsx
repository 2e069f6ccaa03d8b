/*
 * Shows an edit button that opens the dialog for the timing layouts and records each click on it.
 */
import Edit from '@mui/icons-material/Edit'
import IconButton from '@mui/material/IconButton'
import Tooltip from '@mui/material/Tooltip'
import { useState } from 'react'
import { trackFeature } from '../../main_window/kit/analytics.ts'
import { codeGroup } from '../../main_window/kit/codeGroup.tsx'

// The dialog brings the columns of every series along, so it is fetched at the first click.
const LiveTimingLayoutsDialog = codeGroup(
  () => import('../../timing-layouts/LiveTimingLayoutsDialog.tsx'),
)('LiveTimingLayoutsDialog')

export function EditLiveTimingLayoutsButton() {
  // Has three states: undefined before the first click, so that the dialog isn't rendered and its
  // code isn't requested; true while open; and false once closed. False keeps the dialog mounted,
  // which lets its closing transition play.
  const [isOpen, setIsOpen] = useState<boolean>()

  function open(): void {
    trackFeature('live_timing.layouts.edit_click')
    setIsOpen(true)
  }

  return (
    <>
      <Tooltip title="Edit the Live Timing layouts">
        <IconButton size="small" onClick={open} sx={{ mx: 1 }}>
          <Edit fontSize="small" />
        </IconButton>
      </Tooltip>
      {isOpen !== undefined && (
        <LiveTimingLayoutsDialog open={isOpen} onClose={() => setIsOpen(false)} />
      )}
    </>
  )
}
