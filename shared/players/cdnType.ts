import { services } from '../services.ts'

/** The delivery network that a stream comes from, for usage events and diagnostics. */
export function getCdnType(address: string | null | undefined): string | undefined {
  if (address === undefined || address === null) return undefined
  const text = address.toLowerCase()
  const known = Object.entries(services.videoCdnMarkers ?? {}).find(([, marker]) =>
    text.includes(marker.toLowerCase()),
  )
  return known?.[0] ?? 'unknown'
}
