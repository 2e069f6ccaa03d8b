/** Closes this window too when it failed before it could register as a player. */
export async function closePlayerWindows(): Promise<void> {
  await window.f1rv.setupManager.closeWindowsOfType('f1tv.player')
  window.close()
}
