/*
 * Turns a programme of grands prix and the fixed library into one flat list of videos, each with
 * its own id. Broadcasts and the extras of a meeting come first, then the shelves, then the
 * classics. The shelves and classics are also returned separately, holding the same video objects
 * as the flat list. Pages rely on the order of that list when they pick the latest videos, and ids
 * follow from keys and positions, so reordering the input changes what clients see.
 */
import type { Broadcast, GrandPrix, Programme } from '../programme.ts'
import { MINUTE_MS, type Session } from '../session/calendar.ts'
import { FEEDS, type Feed } from '../video/feeds.ts'
import { DOCUMENTARY_SHELVES, PROBED_VIDEOS, SHOW_SHELVES, type Shelf } from './library.ts'

export interface Video {
  readonly contentId: number
  readonly title: string
  readonly subtype: string
  readonly durationMs: number
  /** The lowest subscription that may watch it. */
  readonly tier: 'Access' | 'Pro'
  /** The simulated session that it shows, whatever its title and length say. */
  readonly source: Session
  /** Empty for a video that has only its main feed. */
  readonly feeds: readonly Feed[]
  readonly grandPrix?: GrandPrix
  readonly broadcast?: Broadcast
}

export interface VideoRow {
  readonly label: string
  readonly videos: readonly Video[]
}

export interface Catalogue extends Programme {
  readonly videos: readonly Video[]
  readonly shows: readonly VideoRow[]
  readonly documentaries: readonly VideoRow[]
  readonly classics: readonly Video[]
}

/**
 * Each range has room for 100,000 ids. As a meeting takes ten, its key must stay below 10,000 to
 * keep clear of the shows.
 */
const MEETING_IDS = 1_000_100_000
const SHOW_IDS = 1_000_200_000
const DOCUMENTARY_IDS = 1_000_300_000

/**
 * Keyed by the state of a broadcast. The home page looks for 'LIVE' to feature what is running, so
 * an upcoming broadcast needs a subtype of its own.
 */
const SUBTYPES = { recorded: 'REPLAY', running: 'LIVE', upcoming: 'LIVE_EVENT' }

/** What is published about a meeting, and the session that must be over by then. */
const EXTRAS = [
  ['Drivers Press Conference', 'PRESS_CONFERENCE', 34, 'practice'],
  ['Qualifying Highlights', 'HIGHLIGHTS', 7, 'qualifying'],
  ['Race Highlights', 'RACE_HIGHLIGHTS', 8, 'race'],
  ['Post-Race Show', 'SHOW', 42, 'race'],
] as const

export function createCatalogue(programme: Programme, recording: Session): Catalogue {
  // Spread first into each video below, so that a property given there, such as the tier of a
  // classic, replaces the default.
  const plain = { tier: 'Access', source: recording, feeds: [] } as const

  const stock = (shelves: readonly Shelf[], firstId: number) =>
    shelves.map(({ label, subtype, titles }, shelf) => ({
      label,
      videos: titles.map(([title, minutes], place): Video => {
        // A shelf has a hundred ids: the third title on the second shelf of shows gets
        // 1_000_200_000 + 100 + 2 = 1_000_200_102. A longer shelf would run into the ids of the
        // next.
        const contentId = firstId + shelf * 100 + place
        return { ...plain, contentId, title, subtype, durationMs: minutes * MINUTE_MS }
      }),
    }))
  const shows = stock(SHOW_SHELVES, SHOW_IDS)
  const documentaries = stock(DOCUMENTARY_SHELVES, DOCUMENTARY_IDS)
  const classics = PROBED_VIDEOS.map(([contentId, title, tier]): Video => {
    const [subtype, minutes] = tier === 'Pro' ? ['PRESS_CONFERENCE', 34] : ['REPLAY', 115]
    return { ...plain, contentId, title, tier, subtype, durationMs: minutes * MINUTE_MS }
  })

  const ofMeetings = programme.grandsPrix.flatMap((grandPrix) => [
    ...grandPrix.broadcasts.map((broadcast) => toVideo(grandPrix, broadcast)),
    ...EXTRAS.flatMap(([name, subtype, minutes, after], index): Video[] => {
      // The first match decides, so the press conference appears once the first Formula 1 practice
      // in the list is recorded. A meeting without such a session gets no extra either.
      const session = grandPrix.broadcasts.find((one) => one.series === 'f1' && one.kind === after)
      if (session?.state !== 'recorded') return []
      // The extras follow the broadcasts: after five of them, they get the meeting's id plus 6 to
      // 9. The index counts skipped extras too, so an id stays the same as more of them come out.
      // More than five broadcasts would push the last extra into the next meeting's ids.
      const contentId = getMeetingContentId(grandPrix) + grandPrix.broadcasts.length + 1 + index
      const title = getTitle(grandPrix, name)
      return [{ ...plain, contentId, title, subtype, durationMs: minutes * MINUTE_MS, grandPrix }]
    }),
  ])

  const shelved = [...shows, ...documentaries].flatMap(({ videos }) => videos)
  const videos = [...ofMeetings, ...shelved, ...classics]
  return { ...programme, videos, shows, documentaries, classics }
}

/** The id of the meeting's own item; its videos have the nine that follow. */
export function getMeetingContentId({ key }: GrandPrix): number {
  return MEETING_IDS + key * 10
}

export function getSessionContentId({ key }: { readonly key: number }): number {
  // The key is added as it stands, not times ten as for a meeting, so it must already lie within
  // its meeting's block of ten.
  return MEETING_IDS + key
}

function toVideo(grandPrix: GrandPrix, broadcast: Broadcast): Video {
  const { name, state, kind, series, source } = broadcast
  // Only practice lists the encrypted feed, so that all of a race opens without Widevine.
  const feeds = FEEDS.filter(({ isEncrypted }) => !isEncrypted || kind === 'practice')
  return {
    contentId: getSessionContentId(broadcast),
    title: getTitle(grandPrix, name),
    subtype: SUBTYPES[state],
    durationMs: broadcast.endTs - broadcast.startTs,
    tier: state === 'recorded' ? 'Access' : 'Pro',
    source,
    feeds: series === 'f1' ? feeds : [],
    grandPrix,
    broadcast,
  }
}

function getTitle(grandPrix: GrandPrix, name: string): string {
  return `${grandPrix.season} ${grandPrix.name} ${name}`
}
