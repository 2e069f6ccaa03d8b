/*
 * Fetches JSON documents for the IndyCar windows and hands on only the object under their `data`
 * field. A body of another shape counts as no document: the configuration is then undefined and
 * the list of live videos empty. A request that fails isn't caught here and rejects to the caller.
 */
import { isRecord } from '../../shared/records.ts'
import { fetchJson } from '../../shared/request.ts'
import { requireService } from '../../shared/services.ts'

export interface IndycarApiConfiguration {
  readonly APPSYNC_URI?: string
  readonly APPSYNC_APIKEY?: string
}

export interface IndycarMediaItem {
  readonly id: string
  readonly title: string
  readonly mediaUrl: string
  /** May be empty. */
  readonly thumbnailUrl: string
}

export function fetchApiConfiguration(): Promise<IndycarApiConfiguration | undefined> {
  return fetchDocument('ApiConfiguration.json')
}

export async function fetchLiveVideos(): Promise<readonly IndycarMediaItem[]> {
  const items = (await fetchDocument('video/live/LiveVideo.json'))?.items
  return Array.isArray(items) ? items : []
}

/** The document as it may be shown or logged. */
export function maskApiKey(configuration: IndycarApiConfiguration | undefined) {
  // Only a key that isn't empty is replaced, and in a copy, so the configuration that connects the
  // feed keeps its own.
  return configuration?.APPSYNC_APIKEY
    ? { ...configuration, APPSYNC_APIKEY: '[redacted]' }
    : configuration
}

async function fetchDocument(path: string): Promise<Record<string, unknown> | undefined> {
  const body = await fetchJson(`${requireService('indycarMobileCDN')}/data/2.0.0/prod/${path}`)
  return isRecord(body) && isRecord(body.data) ? body.data : undefined
}
