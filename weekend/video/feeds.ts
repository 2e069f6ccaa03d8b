import { DRIVERS, type Driver } from '../session/drivers.ts'
import type { Look } from './media/picture.ts'
import { getSoundTrack, type Language, type SoundTrack } from './tracks.ts'

export interface Feed {
  readonly channelId: number
  /** The channel's name, or the driver's three letters. */
  readonly title: string
  /** Only on-board cameras have one. */
  readonly driver?: Driver
  readonly isEncrypted: boolean
  /** The first one is the default. */
  readonly sounds: readonly SoundTrack[]
  readonly look: Look
}

export const MAIN_CHANNEL_ID = 1025
export const ENCRYPTED_CHANNEL_ID = 1040
const FIRST_ON_BOARD_CHANNEL_ID = 1001

const ALL_COMMENTARIES: readonly Language[] = ['eng', 'deu', 'fra', 'spa', 'nld', 'por', 'fx']

/**
 * The feeds of every session: five channels, an encrypted one, and a camera on each car.
 *
 * The encrypted feed is one of its own, so that all others play in a browser without Widevine.
 */
export const FEEDS: readonly Feed[] = [
  channel(MAIN_CHANNEL_ID, 'INTERNATIONAL', 'The world feed', 'E10600', ALL_COMMENTARIES),
  channel(1033, 'F1 LIVE', 'From our own studio', 'B14CF0', ['eng', 'fx']),
  channel(1022, 'PIT LANE', 'Stops and strategy', 'F5A623', ['eng', 'fx']),
  channel(1023, 'TRACKER', 'Every car on the circuit', '19B8D8', ['eng', 'fx']),
  channel(1024, 'DATA', 'Times and gaps', '2FBF71', ['eng', 'fx']),
  channel(ENCRYPTED_CHANNEL_ID, 'PROTECTED', 'Plays with a licence only', 'D9B64E', ['eng', 'fx']),
  ...DRIVERS.map(onBoardCamera),
]

export function findFeed(channelId: string | number): Feed | undefined {
  return FEEDS.find((feed) => String(feed.channelId) === String(channelId))
}

function channel(
  channelId: number,
  title: string,
  caption: string,
  colour: string,
  languages: readonly Language[],
): Feed {
  return {
    channelId,
    title,
    isEncrypted: channelId === ENCRYPTED_CHANNEL_ID,
    sounds: languages.map(getSoundTrack),
    look: { heading: title, caption, colour, isOnBoard: false },
  }
}

function onBoardCamera(driver: Driver, index: number): Feed {
  const { number, tla, firstName, lastName, team } = driver
  return {
    channelId: FIRST_ON_BOARD_CHANNEL_ID + index,
    title: tla,
    driver,
    isEncrypted: false,
    // The radio isn't the default: a player has to choose it, as its user's languages say.
    sounds: [getSoundTrack('fx'), getSoundTrack('teamradio')],
    look: {
      heading: `${firstName} ${lastName}`,
      caption: `${tla} ${number} · ${team.name}`,
      colour: team.colour,
      isOnBoard: true,
    },
  }
}
