/*
 * Runs the search named by the q parameter of the address and shows its loading, failed, empty or
 * filled state. The address is the only holder of the query, so a changed parameter leads to a new
 * key and with it a new request. The component that draws the cards sits in a separately loaded
 * code group, requested on mount so that it needn't wait for the answer.
 */
import WarningTwoTone from '@mui/icons-material/WarningTwoTone'
import Typography from '@mui/material/Typography'
import { useEffect } from 'react'
import { useSearchParams } from 'react-router'
import useSWR from 'swr'
import { MIN_SEARCH_LENGTH } from '../../shared/f1tv/catalogueRequests.ts'
import type { F1TVPageContent } from '../../shared/f1tv/contentModel.ts'
import { getSearchResults } from '../components/f1tv/contentClient.ts'
import { PageLayout } from '../main_window/frame/PageLayout.tsx'
import { codeGroup } from '../main_window/kit/codeGroup.tsx'
import { EmptyState } from '../main_window/kit/EmptyState.tsx'
import { ExternalLink } from '../main_window/kit/ExternalLink.tsx'
import { shortLink, websiteLink } from '../main_window/kit/makerLinks.ts'
import { FailureAlert, PageLoading } from '../main_window/kit/pageStates.tsx'
import { useDocumentTitle } from '../main_window/kit/useDocumentTitle.ts'
import { logFailedRead, useMyListItems } from './catalogue.ts'

// This page loads with the main window's first screens. Its cards don't: they load while the search runs.
const SearchResults = codeGroup(() => import('./screens.ts'), {
  loading: <PageLoading />,
  failed: <EmptyState title="The results couldn't be shown" />,
})('SearchResults')

export function SearchResultsPage() {
  const [parameters] = useSearchParams()
  const query = parameters.get('q') ?? ''
  useDocumentTitle('Search — Ravelton')
  // A null key tells SWR not to fetch, so a query that is missing or too short leaves data
  // undefined and the page shows just its title. SWR compares object keys by content, so building
  // a new object on each render doesn't repeat the request. The same key decides whether the
  // user's list is read.
  const key = query.length >= MIN_SEARCH_LENGTH ? { type: 'search', query } : null
  const { data, error } = useSWR(key, getSearchResults, { onError: logFailedRead })
  // Requested beside the search, so that the first cards already show what is on the list.
  const myListItems = useMyListItems(key !== null)
  // The void makes the effect return undefined; React would otherwise take the returned promise
  // for a cleanup function.
  useEffect(() => void SearchResults.load(), [])

  // SearchResults is rendered for an empty answer too, below the hint, which keeps its raw data
  // toggle working there.
  return (
    <PageLayout title={`Search Results for: "${query}"`}>
      {error && <FailureAlert error={error} />}
      {key && !data && <PageLoading />}
      {data && isEmpty(data) && <NoResults />}
      {data && <SearchResults query={query} data={data} myListItems={myListItems} />}
    </PageLayout>
  )
}

/**
 * An answer counts as empty only if all three lists are: 0 + 0 + 0 is empty, while a single video
 * container is enough for a result.
 */
function isEmpty({ content, contentBundles, videoContainers }: F1TVPageContent): boolean {
  return content.length + contentBundles.length + videoContainers.length === 0
}

function NoResults() {
  return (
    <EmptyState
      icon={<WarningTwoTone color="warning" sx={{ fontSize: 64 }} />}
      title="No results"
      description={
        <>
          <Typography color="textSecondary" sx={{ mb: 2 }}>
            None of the videos or events in the archives match your results. Please refine your
            search and try again.
          </Typography>
          <Typography color="textSecondary">
            If you need help, check our <ExternalLink href={websiteLink('/docs')}>FAQ</ExternalLink>{' '}
            to find answers to questions about syncing, setups, signing in, keyboard shortcuts and
            much more. You can also get help in our{' '}
            <ExternalLink href={shortLink('/discord')}>Discord community</ExternalLink>.
          </Typography>
        </>
      }
    />
  )
}
