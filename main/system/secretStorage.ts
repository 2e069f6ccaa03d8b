/*
 * Lets a setting choose the Linux secret store and reports what Chromium made of that choice. The
 * switch has to be set before Chromium initialises its encryption, while status and log describe
 * the result afterwards. Other platforms ignore the setting and report only whether encryption is
 * available.
 */
import { app, safeStorage } from 'electron'
import type { SecretStorageStatus } from '../../shared/ipc/utils.ts'

/** Whether a Linux backend really protects what it keeps. */
export function isRealSecretStore(backend: string): boolean {
  return backend !== 'basic_text' && backend !== 'unknown'
}

export function applyLinuxSecretStore(requested: unknown): void {
  // A missing, empty or `auto` setting adds no switch, which leaves the choice to Chromium.
  const isChosen = typeof requested === 'string' && requested !== '' && requested !== 'auto'
  if (process.platform === 'linux' && isChosen)
    app.commandLine.appendSwitch('password-store', requested)
}

export function getSecretStorageStatus(requested: string): SecretStorageStatus {
  const available = safeStorage.isEncryptionAvailable()
  if (process.platform !== 'linux') return { available }
  return { available, requested, backend: safeStorage.getSelectedStorageBackend() }
}

export function logSecretStorageStatus(requested: string): void {
  const { available, backend } = getSecretStorageStatus(requested)
  const availability = `encryption available: ${available ? 'yes' : 'no'}`
  // The status has a backend only on Linux, so elsewhere the log ends with this line.
  if (backend === undefined) {
    console.info(`[secret-storage] ${availability}`)
    return
  }

  const store = requested === 'auto' ? requested : `${requested} (set in your settings)`
  console.info(`[secret-storage] store ${store}, Chromium selected ${backend}, ${availability}`)
  if (available) return
  const consequence = 'so saved sign-ins are stored unencrypted and remember me is off.'
  // The advice depends on the backend: a real store that is unavailable isn't running, whereas
  // `basic_text` or `unknown` means that none was found.
  console.warn(
    isRealSecretStore(backend)
      ? `[secret-storage] ${backend} was selected but isn't running, ${consequence}`
      : `[secret-storage] no secret store was found, ${consequence} If this machine has a keyring, name it with the secret storage setting.`,
  )
}
