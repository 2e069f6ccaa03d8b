/*
 * Supplies the buttons that settings entries show in place of a value: one that opens a given
 * dialog, one that leads to another settings section, and two that reset things. The reset buttons
 * start their work and discard the promise, so they neither wait for it nor show its progress.
 */
import Button, { type ButtonProps } from '@mui/material/Button'
import { type ComponentType, useState } from 'react'
import { resetWidevineAndRestart } from '../../main_window/kit/resetWidevine.ts'
import { useSettingsDialog } from '../../main_window/kit/useSettingsDialog.ts'
import { RESET_ALL, useResetSettings } from '../engine/reset.tsx'

interface DialogButtonProps extends ButtonProps {
  dialog: ComponentType<{ open: boolean; onClose: () => void }>
}

/** The dialog isn't mounted before the first click, so it loads and reads nothing until then. */
export function DialogButton({ dialog: Dialog, ...button }: DialogButtonProps) {
  // Undefined means never opened. After that the value switches between true and false, and the
  // dialog stays mounted when closed, so it can fade out and keeps its state; a dialog that should
  // start afresh must reset itself.
  const [isOpen, setIsOpen] = useState<boolean>()
  // `onClick` follows the spread, so a handler passed in by the caller is replaced, whereas a
  // passed `variant` wins over the default.
  return (
    <>
      <Button variant="contained" {...button} onClick={() => setIsOpen(true)} />
      {isOpen !== undefined && <Dialog open={isOpen} onClose={() => setIsOpen(false)} />}
    </>
  )
}

export function OpenColorCustomizationsButton() {
  const { openSettings } = useSettingsDialog()
  return (
    <Button
      variant="outlined"
      onClick={() => openSettings({ section: 'accessibility', setting: 'color-customizations' })}
    >
      Open in Accessibility
    </Button>
  )
}

export function ResetWidevineButton() {
  return (
    <Button variant="outlined" color="error" onClick={() => void resetWidevineAndRestart()}>
      Reset Widevine and restart
    </Button>
  )
}

export function RestoreDefaultsButton() {
  const reset = useResetSettings()
  return (
    <Button
      variant="contained"
      color="error"
      onClick={() => void reset(RESET_ALL, 'Restored default settings')}
    >
      Restore default settings
    </Button>
  )
}
