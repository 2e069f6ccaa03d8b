/*
 * Resets Widevine for a link and restarts the application, once the user has agreed. A failure at
 * any step lands in the same catch, which logs it and shows its message.
 */
import { errorMessage } from '../../shared/errors.ts'
import { relaunchApp } from '../system/relaunch.ts'
import { handleResetWidevine } from '../utilities/resets.ts'
import { showError } from '../windows/messageBox.ts'
import { confirm } from './confirm.ts'

export async function handleResetWidevineAndRestart(): Promise<void> {
  try {
    const isConfirmed = await confirm({
      title: 'Do you want to reset Widevine and restart app?',
      message:
        'Resetting Widevine often fixes DRM related issues, but requires a restart of the app. Do you want to continue?',
      confirmLabel: 'Reset Widevine and Restart App',
    })
    if (!isConfirmed) return
    // Awaited, so that a failed reset skips the restart and gets reported.
    await handleResetWidevine()
    relaunchApp()
  } catch (error) {
    console.error('[deep-link] could not reset Widevine:', error)
    showError('Error', `Couldn't reset Widevine: ${errorMessage(error)}`)
  }
}
