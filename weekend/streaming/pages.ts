/*
 * Assembles the pages of the streaming service as lists of rows, computed afresh from the
 * catalogue on each call. A page picks its videos with the small predicates further down and
 * passes them to the row helpers, which convert them to items. Those helpers return lists of no or
 * one row, so that a page can spread them and an empty row simply disappears. The order in which a
 * page spreads its rows is the order in the answer.
 */
import type { GrandPrix } from '../programme.ts'
import type { Catalogue, Video, VideoRow } from './catalogue.ts'
import { SERIES_NAMES, toLauncherItem, toMeetingItem, toVideoItem } from './items.ts'

export const SEARCH_PAGE_ID = 5234

const HOME_PAGE_ID = 395
const SHOWS_PAGE_ID = 410
const DOCUMENTARIES_PAGE_ID = 413
const ARCHIVE_PAGE_ID = 493

/**
 * Applies to videos and meetings separately, so a search can return up to eighty items.
 */
const MAX_SEARCH_RESULTS = 40

/** The rows of a page, or nothing when there is no such page. */
export function getPage(catalogue: Catalogue, pageId: number): object[] | undefined {
  // The fixed pages are tried first, then the seasons, then the meetings, so a meeting whose
  // `pageId` equalled one of the earlier ids would never be reached.
  switch (pageId) {
    case HOME_PAGE_ID:
      return getHomePage(catalogue)
    case ARCHIVE_PAGE_ID:
      return getArchivePage(catalogue)
    case SHOWS_PAGE_ID:
      return getShelvesPage('Shows', catalogue.shows)
    case DOCUMENTARIES_PAGE_ID:
      return getShelvesPage('Documentaries', catalogue.documentaries)
  }
  const season = getSeasons(catalogue).find((year) => getSeasonPageId(year) === pageId)
  if (season) return getSeasonPage(catalogue, season)
  const grandPrix = catalogue.grandsPrix.find((one) => one.pageId === pageId)
  return grandPrix && getMeetingPage(catalogue, grandPrix)
}

/** What has every word of the query in its name, the newest first. */
export function getSearchPage({ videos, grandsPrix }: Catalogue, query: string): object[] {
  // An empty query splits into one empty word, which every text includes, so it finds everything
  // up to the limit. The order of the words doesn't matter.
  const words = query.toLowerCase().split(/\s+/)
  const fits = (text: string) => words.every((word) => text.toLowerCase().includes(word))
  const meetings = grandsPrix.filter((one) => fits(`${one.season} ${one.name} ${one.country.name}`))
  // Upcoming broadcasts can't be found as videos, but their meeting can still be found as an
  // event.
  const found = videos.filter((video) => isPlayable(video) && fits(video.title))
  return [
    ...videoRow('Videos', found.slice(-MAX_SEARCH_RESULTS).reverse()),
    ...row(
      'horizontal_thumbnail',
      'Events',
      meetings.slice(-MAX_SEARCH_RESULTS).map(toMeetingItem),
    ),
  ]
}

function getHomePage(catalogue: Catalogue): object[] {
  const { current, grandsPrix, videos, documentaries } = catalogue
  // Rounds of earlier seasons don't count, so the row of recent meetings is absent during the
  // first round.
  const recent = grandsPrix.filter(
    (one) => one.season === current.season && one.round < current.round,
  )
  const ofSeason = videos.filter(({ grandPrix }) => grandPrix?.season === current.season)
  // Relies on the catalogue listing older meetings first: with replays of rounds 1 to 8, a count
  // of 6 gives 8, 7, 6, 5, 4, 3.
  const latest = (count: number, isWanted: (video: Video) => boolean) =>
    ofSeason.filter(isWanted).slice(-count).reverse()
  // Holds three videos at most, with a running broadcast in front. A kind that has no video yet
  // leaves no gap.
  const featured = [
    ...latest(1, ({ subtype }) => subtype === 'LIVE'),
    ...latest(1, isRaceReplay),
    ...latest(1, isHighlights),
  ]
  return [
    ...videoRow('', featured, 'hero'),
    ...row('gp_banner', '', [toMeetingItem(current)]),
    ...scheduleRow(catalogue, current),
    ...videoRow('Race Replays', latest(6, isRaceReplay)),
    ...videoRow('Latest Highlights', latest(6, isHighlights)),
    ...videoRow('Shows & Analysis', latest(4, isShow)),
    ...videoRow(
      'Formula 2',
      latest(4, (video) => isPlayable(video) && isFormula2(video)),
    ),
    ...videoRow('Documentaries', documentaries[0]?.videos ?? []),
    ...row('horizontal_thumbnail', 'Recent Grands Prix', recent.slice(-4).map(toMeetingItem)),
  ]
}

function getSeasonPage({ grandsPrix, videos }: Catalogue, season: number): object[] {
  const meetings = grandsPrix.filter((grandPrix) => grandPrix.season === season)
  const ofSeason = videos.filter(({ grandPrix }) => grandPrix?.season === season)
  return [
    titleRow(`${season} Season`),
    ...videoRow('Race Replays', ofSeason.filter(isRaceReplay)),
    ...videoRow('Highlights', ofSeason.filter(isHighlights)),
    ...row('vertical_thumbnail', 'Grands Prix', meetings.map(toMeetingItem)),
  ]
}

function getMeetingPage(catalogue: Catalogue, grandPrix: GrandPrix): object[] {
  // Meetings are compared by identity, so `grandPrix` must come from this same catalogue. Upcoming
  // sessions are left out here and appear only in the schedule.
  const videos = catalogue.videos.filter((one) => one.grandPrix === grandPrix && isPlayable(one))
  const isOver = grandPrix.broadcasts.every(({ state }) => state === 'recorded')
  return [
    ...row('gp_banner', '', [toMeetingItem(grandPrix)]),
    // The service drops the schedule once a meeting is over.
    ...(isOver ? [] : scheduleRow(catalogue, grandPrix)),
    ...videoRow(
      'Weekend Sessions',
      videos.filter(({ broadcast }) => broadcast?.series === 'f1'),
    ),
    ...videoRow('Highlights', videos.filter(isHighlights)),
    ...videoRow('Shows & Analysis', videos.filter(isShow)),
    ...videoRow(
      'Press Conferences',
      videos.filter(({ subtype }) => subtype === 'PRESS_CONFERENCE'),
    ),
    ...videoRow('Formula 2', videos.filter(isFormula2)),
  ]
}

function getArchivePage(catalogue: Catalogue): object[] {
  // Only seasons before the current one are linked, although `getPage` answers for the current one
  // as well.
  const seasons = getSeasons(catalogue).filter((season) => season < catalogue.current.season)
  const links = seasons.map((season) => toLauncherItem(getSeasonPageId(season), `${season} Season`))
  return [
    titleRow('Archive'),
    ...videoRow('From the Archive', catalogue.classics),
    ...row('vertical_thumbnail', 'Seasons', links),
  ]
}

function getShelvesPage(title: string, shelves: readonly VideoRow[]): object[] {
  // Slicing, unlike taking the first element, adds nothing for an empty shelf.
  const featured = shelves.flatMap(({ videos }) => videos.slice(0, 1))
  return [
    titleRow(title),
    ...videoRow('', featured, 'hero'),
    ...shelves.flatMap(({ label, videos }) => videoRow(label, videos)),
  ]
}

function getSeasons({ grandsPrix }: Catalogue): number[] {
  // The set drops repeats and keeps the order in which the seasons first appear in the programme.
  return [...new Set(grandsPrix.map(({ season }) => season))]
}

/** The application's sidebar knows the ids of two seasons. */
function getSeasonPageId(season: number): number {
  // Other seasons get an id derived from the year, such as 32024 for 2024. `getPage` finds the
  // season by computing these ids again, so both directions stay in step.
  return { 2025: 10295, 2026: 12343 }[season] ?? 30_000 + season
}

function isPlayable({ broadcast }: Video): boolean {
  // A video without a broadcast, such as a documentary or a highlights film, has no state and
  // therefore counts as playable.
  return broadcast?.state !== 'upcoming'
}

function isRaceReplay({ broadcast }: Video): boolean {
  return broadcast?.series === 'f1' && broadcast.kind === 'race' && broadcast.state === 'recorded'
}

function isHighlights({ subtype }: Video): boolean {
  // Matches both 'HIGHLIGHTS' of a qualifying and 'RACE_HIGHLIGHTS'.
  return subtype.endsWith('HIGHLIGHTS')
}

function isShow({ subtype }: Video): boolean {
  return subtype === 'SHOW'
}

function isFormula2({ broadcast }: Video): boolean {
  return broadcast?.series === 'f2'
}

function scheduleRow({ videos }: Catalogue, grandPrix: GrandPrix): object[] {
  // Highlights, shows and press conferences belong to the meeting but have no broadcast, which
  // keeps them out of the schedule.
  const sessions = videos.filter((video) => video.grandPrix === grandPrix && video.broadcast)
  // Every series gets a group, even one with no sessions at this meeting.
  const groups = Object.entries(SERIES_NAMES).map(([series, eventName]) => ({
    eventName,
    events: sessions.filter(({ broadcast }) => broadcast?.series === series).map(toVideoItem),
  }))
  const all = { eventName: 'ALL', events: sessions.map(toVideoItem) }
  const schedule = toRow('interactive_schedule', 'Weekend Schedule', [...groups, all])
  // The meeting is attached to the row itself, beside its containers. This row is returned even
  // when there are no sessions.
  return [{ ...schedule, meeting: toMeetingItem(grandPrix) }]
}

function titleRow(title: string): object {
  // Calls `toRow` directly, because `row` would drop a title for having no items.
  return toRow('title', title, [])
}

function videoRow(label: string, videos: readonly Video[], layout = 'horizontal_thumbnail') {
  return row(layout, label, videos.map(toVideoItem))
}

/** Returns no row when it would be empty. */
function row(layout: string, label: string, items: readonly object[]): object[] {
  return items.length > 0 ? [toRow(layout, label, items)] : []
}

function toRow(layout: string, label: string, containers: readonly object[]) {
  // The id is made of layout and label, so two rows of a page must differ in one of them. `total`
  // counts just the containers sent along, not what a limit cut off before.
  return {
    id: `${layout}:${label}`,
    layout,
    title: label,
    metadata: { label, tray_background: '' },
    retrieveItems: { typeOriginal: 'REMOTE', resultObj: { total: containers.length, containers } },
  }
}
