/*
 * Shows the livestreams and past videos of FIAWEC+, optionally narrowed to chosen events. The
 * platform is fetched first, and its channel ids are what both feeds are requested with. The same
 * channels are clustered into the events that the filter offers, and a selection is translated
 * back into channel ids to sift the feeds that are already loaded. Changing the filter therefore
 * requests nothing.
 */
import { useMemo, useState } from 'react'
import { requireService } from '../../shared/services.ts'
import {
  type Feed,
  fetchLivestreamsFeed,
  fetchPlatformByDomain,
  fetchVideosFeed,
} from '../components/video-platform/client.ts'
import { TokenKey } from '../main_window/kit/accountTokens.ts'
import { CardSection, LivestreamCard, toSeconds, VideoCard } from './cards.tsx'
import { EventFilter } from './EventFilter.tsx'
import { clusterChannels } from './eventClusters.ts'
import { useListing } from './useListing.ts'
import { SignInGate, VideoIndexPage } from './VideoIndexPage.tsx'

const PLATFORM_REFRESH_MS = 1_800_000
const FEED_LIMIT = 100

export function FIAWECPlusIndexPage() {
  const platform = useListing('/fiawecPlus/platform', fetchPlatform, PLATFORM_REFRESH_MS)
  const channels = platform.data?.success ? platform.data.message.channels : undefined
  const ids = channels?.map(({ id }) => String(id)) ?? []
  // The feeds wait with a null key until there are channel ids. With the ids in the key, a changed
  // set of channels is fetched as a new list.
  const keyOf = (feed: string) => (ids.length > 0 ? ['/fiawecPlus', feed, ids] : null)
  const videos = useListing(keyOf('videos'), () => fetchVideosFeed(ids, 1, FEED_LIMIT))
  const livestreams = useListing(keyOf('livestreams'), () =>
    fetchLivestreamsFeed(ids, 1, FEED_LIMIT),
  )

  const clusters = useMemo(() => clusterChannels(channels ?? []), [channels])
  const [selectedIds, setSelectedIds] = useState<readonly number[]>([])
  // Ids without a matching event drop out here. If none is left, the page counts as unfiltered and
  // shows everything.
  const selected = clusters.filter(({ primary }) => selectedIds.includes(primary.id))
  // An event brings in all its channels, so onboards and additional content pass the filter along
  // with the main feed. Ids are compared as strings on both sides.
  const shownChannels = new Set(
    selected.flatMap((event) => event.channels.map(({ id }) => String(id))),
  )
  const isFiltered = selected.length > 0

  const itemsOf = (feed: Feed | undefined) =>
    feed?.success
      ? feed.message.filter(({ channelid }) => !isFiltered || shownChannels.has(String(channelid)))
      : undefined
  // `filter` has made a new array, so sorting in place leaves the cached feed as it was.
  const upcoming = itemsOf(livestreams.data)?.sort(
    (a, b) => toSeconds(a.start) - toSeconds(b.start),
  )
  const past = itemsOf(videos.data)
  const ending = isFiltered ? ' match the selected events.' : '.'

  return (
    <VideoIndexPage title="FIAWEC+" listings={{ platform, videos, livestreams }}>
      <SignInGate
        tokenKey={TokenKey.FIAWEC_PLUS}
        description="You are not logged in to FIA WEC. Please log in to FIAWEC+ to view any content."
      >
        {upcoming && (
          <CardSection
            title="Upcoming livestreams"
            emptyText={upcoming.length > 0 ? undefined : `No upcoming livestreams${ending}`}
            action={
              <EventFilter
                clusters={clusters}
                selectedIds={selectedIds}
                onChange={setSelectedIds}
              />
            }
          >
            {upcoming.map((item) => (
              <LivestreamCard key={item.id} item={item} routePrefix="/fiawec/plus" />
            ))}
          </CardSection>
        )}
        {past && (
          <CardSection
            title="Past streams"
            emptyText={past.length > 0 ? undefined : `No past streams${ending}`}
          >
            {past.map((item) => (
              <VideoCard key={item.id} item={item} routePrefix="/fiawec/plus" />
            ))}
          </CardSection>
        )}
      </SignInGate>
    </VideoIndexPage>
  )
}

/**
 * Looks the platform up by the host name alone, without the scheme or path of the configured
 * address.
 */
async function fetchPlatform() {
  return fetchPlatformByDomain(new URL(requireService('fiawecVideoSite')).hostname)
}
