import { useParams } from 'react-router'
import useSWR from 'swr'
import { PageLayout } from '../main_window/frame/PageLayout.tsx'
import { DebugTreeOnKey } from '../main_window/kit/DebugTreeOnKey.tsx'
import { EmptyState } from '../main_window/kit/EmptyState.tsx'
import { fetchNascarLiveFeed, getDefaultFeedAddress, isNascarAddress } from './dataFiles.ts'
import { NascarTimingTable } from './NascarTimingTable.tsx'

const REFRESH_MS = 10_000

export function NascarLiveTimingIndexPage() {
  // Anybody's link can name this address.
  const address = useParams()['*'] || getDefaultFeedAddress()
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

function LiveFeed({ address }: { address: string }) {
  const { data: feed = {} } = useSWR(address, fetchNascarLiveFeed, {
    refreshInterval: REFRESH_MS,
    // The cache stops polling after a failure, and its own retries soon are minutes apart.
    onErrorRetry: (_error, _key, _options, retry) => void setTimeout(retry, REFRESH_MS),
  })
  return (
    <>
      <NascarTimingTable vehicles={feed.vehicles ?? []} />
      <DebugTreeOnKey data={feed} />
    </>
  )
}
