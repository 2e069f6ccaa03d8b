/** Removes the Widevine module and what the pages have stored. After a failure there is no restart. */
export async function resetWidevineAndRestart(): Promise<void> {
  localStorage.clear()
  await window.f1rv.utils.resetWidevine()
  await window.f1rv.utils.relaunchApp()
}
