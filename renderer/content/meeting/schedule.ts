/*
 * Finds out which meeting a page is about and turns its sessions into sorted tabs. If a page has
 * no schedule row, one is built from the replays of its meeting in the same shape, so the tabs are
 * made the same way from both. Nothing here changes the page data: filters and sorts work on new
 * arrays.
 */
import { ScheduleTab } from '../../../shared/config/enumerations.ts'
import type {
  F1TVContentContainer,
  F1TVPageContent,
  F1TVTopContainer,
} from '../../../shared/f1tv/contentModel.ts'
import { TopContainerType, TSubtype } from '../../../shared/f1tv/enumerations.ts'
import { getRowItems } from '../../../shared/f1tv/pageContent.ts'
import { isSameKey, withoutRepeats } from '../items.ts'

/**
 * Names are unique within a schedule, so they can serve as keys.
 */
export interface SeriesTab {
  readonly name: string
  readonly events: readonly F1TVContentContainer[]
}

/**
 * The declaration order of the enumeration sets both the order of the tabs and which match is
 * tried first.
 */
const SCHEDULE_TAB_ORDER = Object.values(ScheduleTab)

/** The pages of these two meetings have neither a banner nor a row of weekend sessions. */
const MEETINGS_WITH_REPLAYS_ONLY = ['1134', '1104']

/** The item that tells which meeting a page is about. */
export function findMeetingContainer(
  page: F1TVPageContent | undefined,
): F1TVContentContainer | undefined {
  const banner = getRowItems(page?.gpBanners[0] ?? {})
  const firstItemOf = (fits: (row: F1TVTopContainer) => boolean) =>
    getRowItems(page?.topContainers.find(fits) ?? {})[0]

  // The first hit wins. The last rule asks that every replay of the row belongs to a listed
  // meeting, so that an ordinary page with a row of replays isn't taken for a meeting's page.
  return (
    banner.find(
      ({ metadata }) =>
        metadata?.contentSubtype === TSubtype.Replay ||
        metadata?.contentSubtype === TSubtype.Meeting,
    ) ??
    banner.find(({ metadata }) => metadata?.emfAttributes?.Meeting_Official_Name) ??
    banner[0] ??
    firstItemOf(({ title = '' }) => /weekend sessions/i.test(title)) ??
    firstItemOf(
      (row) =>
        /replays/i.test(row.title ?? '') &&
        getRowItems(row).every((item) =>
          MEETINGS_WITH_REPLAYS_ONLY.includes(String(getMeetingKey(item))),
        ),
    )
  )
}

/**
 * May be a number or a text, so compare it with `isSameKey` and not with `===`.
 */
export function getMeetingKey(item: F1TVContentContainer | undefined): number | string | undefined {
  return item?.metadata?.emfAttributes?.MeetingKey
}

/** The page's own schedule. That of a past meeting is put together from its replays. */
export function getSchedule(page: F1TVPageContent): F1TVTopContainer | undefined {
  if (page.schedules[0]) return page.schedules[0]

  const meeting = findMeetingContainer(page)
  // An absent key matches nothing, so a page without a meeting ends up with no replays and no
  // schedule. A video can stand in several rows, hence the removal by id.
  const replays = withoutRepeats(
    page.videoContainers.filter(
      (video) =>
        video.metadata?.contentSubtype === TSubtype.Replay &&
        isSameKey(getMeetingKey(video), getMeetingKey(meeting)),
    ),
    ({ id }) => id,
  )
  // Replays without a series form a group of their own, which is dropped here. They remain in
  // "All", but don't suffice for a schedule by themselves.
  const groups = [...Map.groupBy(replays, ({ metadata }) => metadata?.emfAttributes?.Series)]
    .filter(([series]) => series)
    .map(([eventName, events]) => ({ eventName, events }))
  if (groups.length === 0) return undefined

  // The copies get their index as id, so they differ from the same items in the series groups.
  // Their metadata, with the content id, is unchanged.
  const all = {
    eventName: 'All',
    events: replays.map((item, index) => ({ ...item, id: String(index) })),
  }
  return {
    id: 'schedule',
    layout: 'schedule',
    meeting,
    retrieveItems: {
      typeOriginal: TopContainerType.Local,
      resultObj: { total: groups.length, containers: [...groups, all] },
    },
  }
}

/** The series that have sessions, the user's favourite first, each with its sessions in order. */
export function getScheduleTabs(schedule: F1TVTopContainer, defaultTab: ScheduleTab): SeriesTab[] {
  // The favourite occurs twice in this list, and `indexOf` finds the first place, so it ranks 0.
  const order = [defaultTab, ...SCHEDULE_TAB_ORDER]
  const rank = ({ name }: SeriesTab) => order.indexOf(scheduleTabOfSeries(name))
  const tabs = getRowItems(schedule)
    .map(({ eventName, events }) => ({
      name: eventName || 'Unnamed series',
      events: sortEvents(events ?? []),
    }))
    .filter(({ events }) => events.length > 0)
  // Empty tabs are already gone, so an empty series can't displace a later one of the same name
  // that has sessions. Equal ranks keep the order of the schedule.
  return withoutRepeats(tabs, ({ name }) => name).sort((a, b) => rank(a) - rank(b))
}

/**
 * "F1 Academy" is matched in capitals. A name that contains no tab's text ranks with
 * `ScheduleTab.ALL`.
 */
function scheduleTabOfSeries(name: string): ScheduleTab {
  return SCHEDULE_TAB_ORDER.find((tab) => name.toUpperCase().includes(tab)) ?? ScheduleTab.ALL
}

function sortEvents(events: readonly F1TVContentContainer[]): F1TVContentContainer[] {
  const start = ({ metadata }: F1TVContentContainer) =>
    metadata?.emfAttributes?.sessionStartDate ?? 0
  const index = ({ metadata }: F1TVContentContainer) => metadata?.emfAttributes?.session_index ?? 0
  // A missing or zero start date in one event makes all of them fall back to the index, highest
  // first: 3, 2, then 0 for none. Starts of 2 and 1 are sorted to 1, 2.
  return events.every(start)
    ? events.toSorted((a, b) => start(a) - start(b))
    : events.toSorted((a, b) => index(b) - index(a))
}
