import { isRecord } from '../../../shared/records.ts'
import { request } from '../../../shared/request.ts'
import { requireService } from '../../../shared/services.ts'

/** How long the station's hosts may stay silent before the page says so. */
export const RADIO_TIMEOUT_MS = 20_000

/** The streams of the station with that slug; `undefined` when the station list has no such entry. */
export async function fetchRadioStations(slug: string): Promise<readonly unknown[] | undefined> {
  const address = requireService('gpRadioStationList')
  const list: unknown = await request(address, { timeoutMs: RADIO_TIMEOUT_MS }, (response) => {
    if (!response.ok) throw new Error(`Failed to fetch ${address}`)
    return response.json()
  })
  const entries: unknown[] = isRecord(list) && Array.isArray(list.data) ? list.data : []
  const stations = entries.map((entry) => isRecord(entry) && entry.attributes).filter(isRecord)
  const station = stations.find((candidate) => candidate.slug === slug)
  console.info('[radio] Stations:', stations, 'Chosen:', station)
  if (!station) return undefined
  return Array.isArray(station.streams) ? station.streams : []
}
