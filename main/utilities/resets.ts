import { rm } from 'node:fs/promises'
import { join } from 'node:path'
import { app, session } from 'electron'

/** Has the DRM module installed afresh at the next start. Never fails. */
export async function handleResetWidevine(): Promise<void> {
  try {
    const { defaultSession } = session
    await defaultSession.clearCodeCaches({})
    await defaultSession.clearCache()
    await defaultSession.clearStorageData()
  } catch (error) {
    console.error('Failed to clear session data:', error)
  }

  // Electron keeps the session's data in the user-data folder itself; Chromium has a profile there.
  for (const folder of ['WidevineCdm', 'GPUCache', 'Default/GPUCache']) {
    await rm(join(app.getPath('sessionData'), folder), { recursive: true, force: true }).catch(
      (error) => console.error(`Failed to delete ${folder} directory:`, error),
    )
  }
}

/** Clears what pages have stored. Sign-ins live in other sessions, and stay. Never fails. */
export async function handleClearStorage(): Promise<void> {
  try {
    await session.defaultSession.clearStorageData()
  } catch (error) {
    console.error('Failed to clear storage data:', error)
  }
}
