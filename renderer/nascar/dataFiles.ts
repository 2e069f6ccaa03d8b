/*
 * Downloads NASCAR's JSON files and types the fields that the app reads. The requests share
 * `fetchFile`, which vouches only for the outer shape of an answer, so the declared types are
 * assumptions about the content and leave many fields optional. Files with a fixed path get their
 * address from `onCDN`, whereas the live feed takes a whole address, such as the default one built
 * here. `isNascarAddress` lets a caller test an address before it is used.
 */
import { hostSet, originSet } from '../../shared/hostSet.ts'
import { toQueryString } from '../../shared/queryString.ts'
import { isRecord } from '../../shared/records.ts'
import { fetchJson } from '../../shared/request.ts'
import { requireService, services } from '../../shared/services.ts'

export const NASCAR_SERIES_NAMES = {
  '1': 'Cup Series',
  '2': 'Xfinity Series',
  '3': 'Craftsman Truck Series',
} as const

/**
 * The ids are the strings '1', '2' and '3', not numbers, because they are the keys of the object
 * above.
 */
export type NascarSeriesId = keyof typeof NASCAR_SERIES_NAMES

export interface NascarSeriesConfig {
  readonly live?: boolean
  readonly data?: readonly {
    readonly componentName: string
    readonly videos?: readonly {
      readonly id: string | number
      readonly title: string
      readonly stream1: string
      readonly driverID?: number
    }[]
  }[]
}

export interface NascarDriver {
  readonly Nascar_Driver_ID: number
  readonly Firesuit_Image?: string
  readonly Team?: string
}

/** Times are in seconds. */
export interface NascarVehicle {
  readonly running_position?: number
  readonly vehicle_number?: string
  readonly driver?: {
    readonly driver_id: number
    readonly first_name: string
    readonly last_name: string
  }
  readonly vehicle_manufacturer?: string
  /** The time behind the leader or, when negative, the number of laps. */
  readonly delta?: number
  readonly last_lap_time?: number
  readonly best_lap_time?: number
  readonly best_lap_speed?: number
  readonly pit_stops?: readonly { readonly pit_stop_duration?: number }[]
}

const DEFAULT_FEED_PATH = '/live/feeds/series_2/5319/live_feed.json'
const NASCAR_HOSTS = [originSet(services.nascarDataCDN), hostSet(['https'], services.nascarHosts)]

export function fetchNascarSeriesConfig(seriesId: NascarSeriesId): Promise<NascarSeriesConfig> {
  // The current time makes the address differ from one request to the next, so that a cache
  // doesn't answer with an old copy.
  return fetchFile(onCDN(`/drive/${seriesId}/configs-ng.json?${toQueryString({ _: Date.now() })}`))
}

export function fetchNascarDrivers(): Promise<{ response?: readonly NascarDriver[] }> {
  return fetchFile(onCDN('/cacher/drivers.json'))
}

/**
 * Series '2' has its address under `live_feed_url_series2`. The record is partial, so a caller
 * must expect a series without an entry.
 */
export function fetchNascarLiveOps(): Promise<
  Partial<Record<`live_feed_url_series${NascarSeriesId}`, string>>
> {
  return fetchFile(onCDN('/live-ops/live-ops.json'))
}

export function fetchNascarLiveFeed(
  address: string,
): Promise<{ vehicles?: readonly NascarVehicle[] }> {
  return fetchFile(address)
}

export function getDefaultFeedAddress(): string {
  return onCDN(DEFAULT_FEED_PATH)
}

export function isNascarAddress(address: string): boolean {
  // `URL.parse` returns null for text that isn't an absolute address, where the constructor would
  // throw. Such text therefore counts as foreign.
  const url = URL.parse(address)
  return url !== null && NASCAR_HOSTS.some((hosts) => hosts.has(url))
}

function onCDN(path: string): string {
  return requireService('nascarDataCDN') + path
}

async function fetchFile(address: string): Promise<Record<string, unknown>> {
  const body = await fetchJson(address)
  if (!isRecord(body)) throw new Error("NASCAR's data service sent an unexpected answer")
  return body
}
