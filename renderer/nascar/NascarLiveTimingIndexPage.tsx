/*
 * Shows the timing table for the feed named in the route, or for the default feed if none is
 * named. An address reaches the polling component after isNascarAddress has accepted it.
 */
import { useLocation, useParams } from 'react-router'
import useSWR from 'swr'
import { PageLayout } from '../main_window/frame/PageLayout.tsx'
import { DebugTreeOnKey } from '../main_window/kit/DebugTreeOnKey.tsx'
import { EmptyState } from '../main_window/kit/EmptyState.tsx'
import { pollEvery } from '../main_window/kit/polling.ts'
import { useDocumentTitle } from '../main_window/kit/useDocumentTitle.ts'
import { fetchNascarLiveFeed, getDefaultFeedAddress, isNascarAddress } from './dataFiles.ts'
import { NascarTimingTable } from './NascarTimingTable.tsx'

const REFRESH_MS = 10_000

export function NascarLiveTimingIndexPage() {
  useDocumentTitle('NASCAR Live Timing — Ravelton')
  // Anybody's link can name this address. Its query arrives as the page's own.
  const named = useParams()['*']
  const { search } = useLocation()
  // A named "feed.json" with the search "?a=1" becomes "feed.json?a=1". The default address is
  // taken without the page's query.
  const address = named ? named + search : getDefaultFeedAddress()
  return (
    <PageLayout hideSidebar hideNavbar>
      {isNascarAddress(address) ? (
        <LiveFeed address={address} />
      ) : (
        <EmptyState
          title="This isn't a NASCAR feed"
          description="Live timing is only read from NASCAR's own servers. Open it from the NASCAR page."
        />
      )}
    </PageLayout>
  )
}

/**
 * A component of its own, so that no request is made for a refused address.
 */
function LiveFeed({ address }: { address: string }) {
  // The address is both cache key and the fetcher's argument. Until there is an answer, an empty
  // feed gives a table without cars.
  const { data: feed = {} } = useSWR(address, fetchNascarLiveFeed, pollEvery(REFRESH_MS))
  return (
    <>
      <NascarTimingTable vehicles={feed.vehicles ?? []} />
      <DebugTreeOnKey data={feed} />
    </>
  )
}
