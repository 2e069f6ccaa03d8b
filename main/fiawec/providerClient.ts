import { net } from 'electron'
import type { ProviderId } from '../../shared/fiawec/state.ts'
import { encodePathSegment } from '../../shared/pathSegment.ts'
import { type RequestOptions, request } from '../../shared/request.ts'
import { requireService } from '../../shared/services.ts'
import type { GriiipBootstrap, GriiipLiveSession, GriiipTrackPoint } from './providerRecords.ts'

/** Discoveries don't overlap, so a request that hung would block every later one. */
const REQUEST_TIMEOUT_MS = 30_000

export function fetchScheduleLive(): Promise<readonly GriiipLiveSession[]> {
  return fetchFromProvider('/meta/sessions-schedule-live')
}

export async function fetchBootstrap(sid: ProviderId): Promise<GriiipBootstrap> {
  return fetchFromProvider(`/api/v2/public/live/session/${encodePathSegment(sid)}/bootstrap`)
}

export async function fetchTrackMap(sid: ProviderId): Promise<{ points?: GriiipTrackPoint[] }> {
  return fetchFromProvider(`/live/track-map/${encodePathSegment(sid)}`)
}

async function fetchFromProvider<Body>(path: string): Promise<Body> {
  const url = `${requireService('fiawecTimingAPI')}${path}`
  const options: RequestOptions = {
    client: net,
    timeoutMs: REQUEST_TIMEOUT_MS,
    // The request rules add the timing site's origin. Given here, Electron may hold it to CORS.
    headers: { accept: 'application/json, text/plain, */*' },
    credentials: 'omit',
  }
  return request(url, options, async (response) => {
    if (!response.ok) throw new Error(`Griiip request failed ${response.status} for ${path}`)
    return (await response.json()) as Body
  })
}
