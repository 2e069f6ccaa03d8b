import { type CdnType, services } from '../services.ts'

/** An address belongs to the first network whose marker it contains. */
const CDN_TYPES: readonly CdnType[] = [
  'cloudfront',
  'cloudfront-fer',
  'fastly',
  'fastly-fer',
  'akamai',
]

/** The delivery network that a stream comes from, for usage events and diagnostics. */
export function getCdnType(address: string | null | undefined): CdnType | 'unknown' | undefined {
  if (address === undefined || address === null) return undefined
  const known = CDN_TYPES.find((type) => {
    const marker = services.videoCdnMarkers?.[type]
    return marker && address.toLowerCase().includes(marker.toLowerCase())
  })
  return known ?? 'unknown'
}
