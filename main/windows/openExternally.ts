import { shell } from 'electron'

// Other schemes can start programs and open files.
const SYSTEM_SCHEMES = ['http:', 'https:', 'mailto:']

/** Hands a web or mail address to the operating system; any other is dropped. Never fails. */
export async function openExternally(address: string): Promise<void> {
  const url = URL.parse(address)
  if (!url || !SYSTEM_SCHEMES.includes(url.protocol)) {
    console.warn('[windows] not opening an address with the scheme', url?.protocol ?? '(none)')
    return
  }
  try {
    await shell.openExternal(url.href)
  } catch (error) {
    console.error('[windows] the system could not open a link to', url.host, error)
  }
}
