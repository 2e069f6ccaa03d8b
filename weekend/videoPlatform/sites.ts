/*
 * Describes the two video sites and the items they offer, and derives an item's handle and date.
 * An item refers to its channel by number, and the sites' channel lists tell which site it belongs
 * to, so a channel id should be in one list only. Times are kept as offsets from the running
 * session, which lets the same list fit whatever the calendar says.
 */
import { type Calendar, DAY_MS, HOUR_MS } from '../session/calendar.ts'
import { ON_BOARD_CAMERAS } from '../video/otherSeries.ts'

/** One of the two sites on the video platform. */
export interface Site {
  /**
   * Also the name its server listens under and its key in the record of services.
   */
  readonly service: 'indycarVideoSite' | 'fiawecVideoSite'
  /** Browsers take every name under "localhost" for this machine. */
  readonly domain: string
  readonly name: string
  readonly loginPath: string
  /**
   * Hex digits without "#", which the login page puts in front.
   */
  readonly colour: string
  readonly channels: readonly { readonly id: number; readonly name: string }[]
}

export interface Item {
  readonly kind: 'videos' | 'livestreams'
  readonly name: string
  /**
   * Has to be the id of a channel in `SITES`; an item without a site is answered with 404 when it
   * is asked for by handle.
   */
  readonly channelid: number
  /** From the start of the running session. */
  readonly afterMs: number
  /**
   * Hours, minutes and seconds, as in "01:02:03". The livestreams below have none.
   */
  readonly duration?: string
  /** The video service's channel; its main one unless given. */
  readonly feed?: number
  /**
   * The item stays in the lists, but its details come without a playback address.
   */
  readonly isGeoRestricted?: boolean
}

export const SITES: readonly Site[] = [
  {
    service: 'indycarVideoSite',
    domain: 'indycar.localhost',
    name: 'IndyCar Live',
    loginPath: '/login',
    colour: '1e78e6',
    channels: [
      { id: 4172, name: 'Races' },
      { id: 4173, name: 'Practice and qualifying' },
      { id: 6368, name: 'Highlights' },
    ],
  },
  {
    service: 'fiawecVideoSite',
    domain: 'fiawec.localhost',
    name: 'FIAWEC+',
    loginPath: '/en/login',
    colour: '00a693',
    channels: [
      { id: 7102, name: '6 Hours of Valdoré - Onboards' },
      { id: 7101, name: '6 Hours of Valdoré' },
      { id: 7103, name: '6 hours of Valdore - Additional Content' },
      { id: 7110, name: '8 Hours of Port Amsel' },
      { id: 7120, name: 'ELMS - 4 Hours of Kestrel Park' },
      { id: 7130, name: 'ALMS - 4 Hours of Teluk Biru' },
    ],
  },
]

// biome-ignore format: an item to a line
export const ITEMS: readonly Item[] = [
  { kind: 'livestreams', channelid: 4172, name: 'Grand Prix of Lakeshore: Race', afterMs: -HOUR_MS },
  { kind: 'livestreams', channelid: 4173, name: 'Prairie 250: Practice 1', afterMs: 5 * DAY_MS },
  { kind: 'videos', channelid: 4173, name: 'Grand Prix of Lakeshore: Qualifying', afterMs: -DAY_MS, duration: '01:02:03' },
  { kind: 'videos', channelid: 6368, name: 'Harbor 200: Highlights', afterMs: -7 * DAY_MS, duration: '00:12:34' },
  { kind: 'videos', channelid: 4172, name: 'Harbor 200: Race', afterMs: -7 * DAY_MS, duration: '02:11:40' },
  { kind: 'videos', channelid: 6368, name: 'Season preview: Home viewers only', afterMs: -60 * DAY_MS, duration: '00:00:45', isGeoRestricted: true },
  { kind: 'livestreams', channelid: 7120, name: 'Kestrel Park: Qualifying', afterMs: 6 * DAY_MS },
  { kind: 'livestreams', channelid: 7101, name: 'Six Hours of Valdoré: Race', afterMs: -HOUR_MS },
  ...ON_BOARD_CAMERAS.slice(0, 3).map(({ driver, channelId }): Item => (
    { kind: 'livestreams', channelid: 7102, name: `Car #${driver.number}: Onboard`, afterMs: -HOUR_MS, feed: channelId }
  )),
  { kind: 'videos', channelid: 7103, name: 'Valdoré: Track walk', afterMs: -2 * DAY_MS, duration: '00:21:09' },
  { kind: 'videos', channelid: 7110, name: 'Port Amsel: Race', afterMs: -21 * DAY_MS, duration: '08:14:52' },
  { kind: 'videos', channelid: 7130, name: 'Teluk Biru: Race', afterMs: -45 * DAY_MS, duration: '04:09:30' },
]

/**
 * NFD splits "é" into "e" and an accent, and the filter then drops the accent with the
 * punctuation: "Valdoré: Track walk" becomes "valdore-track-walk". Items of one kind need
 * different handles, as a lookup takes the first match.
 */
export function handleOf({ name }: Item): string {
  return name
    .normalize('NFD')
    .toLowerCase()
    .replace(/[^a-z\d ]/g, '')
    .replaceAll(' ', '-')
}

/**
 * A negative offset lies before the session's start: `-HOUR_MS` with a start at 14:00 UTC gives
 * 13:00 UTC. The calendar is read on each call, so the date follows its running session.
 */
export function dateOf({ afterMs }: Item, calendar: Calendar): string {
  return new Date(calendar.running.startTs + afterMs).toISOString()
}
