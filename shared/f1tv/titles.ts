/*
 * Chooses the texts shown for items, rows and feeds. Items and rows go through chains of `||`,
 * where an empty text moves on to the next field and a fixed text ends the chain. The chains
 * differ in order, so they can't be merged: a card tries the label and the global meeting name
 * before the local one, an item's page skips the label and tries the local name first. Feeds are
 * looked up in `MAIN_FEEDS` before their driver or team is used.
 */
import type {
  F1TVAdditionalStream,
  F1TVContentContainer,
  F1TVTopContainer,
} from './contentModel.ts'

// The service sends the empty text as often as it leaves a field out, so both count as absent.

const UNKNOWN_EVENT = 'Unknown event'

/** The archive gives this one title to the bundles of all its meetings. */
const ARCHIVE_BUNDLE_TITLE = 'Full Race Replays and Highlights'

/**
 * The keys are the same five titles as in `feedOrder`, matched by exact case; a title changed in
 * one place must change in the other too.
 */
const MAIN_FEEDS = new Map([
  [
    'F1 LIVE',
    { name: 'F1 Live', description: 'Watch F1 with expert commentary and split-screen video' },
  ],
  [
    'TRACKER',
    { name: 'Driver Tracker', description: "Monitor the drivers' position on the track map" },
  ],
  [
    'DATA',
    { name: 'Data Channel', description: 'View real-time timing data and tire information' },
  ],
  ['INTERNATIONAL', { name: 'International', description: 'Watch F1 with the international feed' }],
  [
    'PIT LANE',
    {
      name: 'Pit Lane',
      description: 'Watch F1 with expert commentary and a split-screen pit lane camera',
    },
  ],
])

/** What a card calls an item. */
export function getContentContainerTitle({ metadata }: F1TVContentContainer): string {
  const event = metadata?.emfAttributes
  const title =
    metadata?.title ||
    metadata?.label ||
    event?.Global_Meeting_Name ||
    event?.Meeting_Name ||
    event?.Global_Title ||
    event?.Meeting_Official_Name ||
    UNKNOWN_EVENT

  // The shared title can't tell one meeting from another, so the global name takes its place
  // unless that is empty.
  if (title === ARCHIVE_BUNDLE_TITLE) return event?.Global_Meeting_Name || title
  return (metadata?.contentSubtype === 'MEETING' && metadata.longDescription) || title
}

/** What an item's own page and its player call it. */
export function getContentDetailContainerTitle(
  { metadata }: F1TVContentContainer,
  short = false,
): string {
  const event = metadata?.emfAttributes
  const title =
    metadata?.title ||
    event?.Meeting_Name ||
    event?.Global_Meeting_Name ||
    event?.Global_Title ||
    event?.Meeting_Official_Name ||
    UNKNOWN_EVENT
  // The `g` flag is required, as `replaceAll` throws on a pattern without it.
  return short ? title.replaceAll(/grand prix/gi, 'GP') : title
}

export function isFeaturedRow({ layout }: F1TVTopContainer): boolean {
  return layout === 'hero' || layout === 'super_hero'
}

export function getTopContainerTitle(row: F1TVTopContainer): string {
  // Comes before the label, so a featured row never shows its own.
  if (isFeaturedRow(row)) return 'Featured Videos'
  const event = row.metadata?.emfAttributes
  return (
    row.metadata?.label ||
    row.retrieveItems?.resultObj?.meetingName ||
    event?.Meeting_Name ||
    event?.Global_Meeting_Name ||
    event?.Global_Title ||
    event?.Meeting_Official_Name ||
    'Highlighted Videos'
  )
}

export function getStreamTitle({
  title,
  driverFirstName,
  driverLastName,
}: Pick<F1TVAdditionalStream, 'title' | 'driverFirstName' | 'driverLastName'>): string {
  // Stays falsy when both names are empty or absent. Without this check the space between them
  // would count as a name and hide the title.
  const driver =
    (driverFirstName || driverLastName) && `${driverFirstName ?? ''} ${driverLastName ?? ''}`
  return MAIN_FEEDS.get(title)?.name ?? (driver || title)
}

export function getStreamSubtitle({ title, teamName }: F1TVAdditionalStream): string | undefined {
  // An empty team name becomes undefined, so a caller has one kind of absence to handle.
  return MAIN_FEEDS.get(title)?.description ?? (teamName || undefined)
}
