import { isRecord } from '../../../shared/records.ts'

/** Asks where one of the maker's short links leads, and goes there. */
export async function openShortLink(address: string): Promise<void> {
  const response = await fetch(address, { method: 'OPTIONS' })
  if (!response.ok) return

  const body: unknown = await response.json()
  const destination = isRecord(body) ? String(body.destination) : ''
  if (/^(ravelton|f1rv|ravo):\/\//i.test(destination)) {
    await window.f1rv.deepLink.openURL(destination)
  } else if (/^(https?|mailto):/i.test(destination)) {
    // No other scheme: a "javascript:" address would run with the rights of this page.
    window.open(destination, '_blank', 'noopener')
  }
}
