/*
 * Converts videos, meetings and page links into the one item shape that the lists and pages
 * return. The public functions differ in the metadata they supply, and `toItem` wraps it with the
 * id and the link to follow. Videos of a grand prix and the meeting itself share the attributes
 * from `describeMeeting`, so a change there shows in both. The functions keep no state and leave
 * the catalogue's objects unchanged.
 */
import type { GrandPrix } from '../programme.ts'
import { itemAt } from '../session/lists.ts'
import type { Feed } from '../video/feeds.ts'
import { getMeetingContentId, type Video } from './catalogue.ts'

// Videos, meetings and links in the form that the streaming service gives them.

export const SERIES_NAMES = { f1: 'FORMULA 1', f2: 'FORMULA 2' }

/**
 * The fixed time zone keeps the displayed dates the same on every machine, and in step with the
 * ISO dates beside them.
 */
const DAYS = new Intl.DateTimeFormat('en-GB', { day: 'numeric', month: 'short', timeZone: 'UTC' })

/**
 * Whatever comes from a grand prix or a broadcast is undefined for a library video, and JSON
 * leaves it out. The series falls back to Formula 1. The running time is cut out of an ISO date,
 * so 34 minutes reads "00:34:00", and a length of 24 hours or more would wrap round.
 */
export function toVideoItem(video: Video) {
  const { contentId, title, grandPrix, broadcast } = video
  return toItem(contentId, 'DETAILS_PAGE', `/detail/${contentId}/${toSlug(title)}`, {
    contentType: 'VIDEO',
    contentSubtype: video.subtype,
    videoType: broadcast ? 'meetingSession' : '',
    title,
    titleBrief: broadcast?.name ?? title,
    uiDuration: new Date(video.durationMs).toISOString().slice(11, 19),
    entitlement: video.tier,
    season: grandPrix?.season,
    year: grandPrix?.season.toString(),
    meetingKey: grandPrix?.key.toString(),
    emfAttributes: {
      ...(grandPrix && describeMeeting(grandPrix)),
      Global_Title: title,
      Series: SERIES_NAMES[broadcast?.series ?? 'f1'],
      OBC: video.feeds.length > 0,
      MeetingSessionKey: broadcast?.key.toString(),
      session_index: broadcast && grandPrix?.broadcasts.indexOf(broadcast),
      sessionStartDate: broadcast?.startTs,
      sessionEndDate: broadcast?.endTs,
    },
  })
}

/** Only the details of a video list its feeds. */
export function toDetailedItem(video: Video) {
  const item = toVideoItem(video)
  // Without feeds the item has no `additionalStreams` at all, rather than an empty list.
  if (video.feeds.length === 0) return item
  const additionalStreams = video.feeds.map(toAdditionalStream)
  return { ...item, metadata: { ...item.metadata, additionalStreams } }
}

export function toMeetingItem(grandPrix: GrandPrix) {
  const { pageId, name, season, country } = grandPrix
  // The item's id derives from the meeting's key, but its link leads to `pageId`, by which
  // `getPage` finds the meeting.
  return toItem(getMeetingContentId(grandPrix), 'PAGE', `/page/${pageId}/${toSlug(name)}`, {
    contentType: 'BUNDLE',
    contentSubtype: 'MEETING',
    videoType: 'meetings',
    title: country.name,
    longDescription: `${season} ${name}`,
    season,
    emfAttributes: { ...describeMeeting(grandPrix), PageID: pageId },
  })
}

export function toLauncherItem(pageId: number, title: string) {
  // A launcher stands for a page only, so the page's id serves as the content id too.
  return toItem(pageId, 'PAGE', `/page/${pageId}/${toSlug(title)}`, {
    contentType: 'LAUNCHER',
    contentSubtype: 'LAUNCHER',
    title,
    uiDuration: '00:00:00',
  })
}

function toItem<Metadata>(contentId: number, targetType: string, href: string, metadata: Metadata) {
  return {
    id: String(contentId),
    contentId,
    layout: 'CONTENT_ITEM',
    actions: [{ key: 'onClick', targetType, href }],
    metadata: { contentId, ...metadata },
  }
}

function describeMeeting({ key, round, name, officialName, country, broadcasts }: GrandPrix) {
  // The first start and the last end are taken as the bounds of the meeting, so the broadcasts
  // must be in order of time.
  const { startTs } = itemAt(broadcasts, 0)
  const { endTs } = itemAt(broadcasts, -1)
  return {
    MeetingKey: String(key),
    Meeting_Number: String(round),
    Championship_Meeting_Ordinal: String(round),
    Season_Meeting_Ordinal: round,
    Meeting_Name: name,
    Global_Meeting_Name: name,
    Meeting_Official_Name: officialName,
    MeetingCountryKey: String(country.key),
    Meeting_Country_Name: country.name,
    Meeting_Start_Date: new Date(startTs).toISOString(),
    Meeting_End_Date: new Date(endTs).toISOString(),
    Meeting_Display_Date: DAYS.formatRange(startTs, endTs),
  }
}

function toAdditionalStream({ channelId, title, driver }: Feed) {
  // A feed that follows no driver still gets a number and a team name, as 0 and an empty string.
  if (!driver) return { type: 'additional', channelId, title, racingNumber: 0, teamName: '' }
  return {
    type: 'obc',
    channelId,
    title,
    racingNumber: Number(driver.number),
    driverFirstName: driver.firstName,
    driverLastName: driver.lastName,
    teamName: driver.team.name,
    hex: `#${driver.team.colour}`,
  }
}

function toSlug(title: string): string {
  // Each run of other characters becomes one hyphen: "Undercut or Overcut?" gives
  // "undercut-or-overcut-". Accented letters are replaced as well.
  return title.toLowerCase().replaceAll(/[^a-z0-9]+/g, '-')
}
