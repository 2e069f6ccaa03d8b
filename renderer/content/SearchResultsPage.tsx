import WarningTwoTone from '@mui/icons-material/WarningTwoTone'
import Typography from '@mui/material/Typography'
import { useSearchParams } from 'react-router'
import useSWR from 'swr'
import { MIN_SEARCH_LENGTH } from '../../shared/f1tv/catalogueRequests.ts'
import type { F1TVPageContent } from '../../shared/f1tv/contentModel.ts'
import { getSearchResults } from '../components/f1tv/contentClient.ts'
import { PageLayout } from '../main_window/frame/PageLayout.tsx'
import { DebugTree } from '../main_window/kit/DebugTree.tsx'
import { EmptyState } from '../main_window/kit/EmptyState.tsx'
import { ExternalLink } from '../main_window/kit/ExternalLink.tsx'
import { shortLink, websiteLink } from '../main_window/kit/makerLinks.ts'
import { ContentSections } from './cards/ContentSections.tsx'
import { logFailedRead, useMyListItems } from './catalogue.ts'
import { FailureAlert, PageLoading, PanelColumn } from './pageParts.tsx'
import { useKeyToggle } from './useKeyToggle.ts'

export function SearchResultsPage() {
  const [parameters] = useSearchParams()
  const query = parameters.get('q') ?? ''
  const key = query.length >= MIN_SEARCH_LENGTH ? { type: 'search', query } : null
  const { data, error } = useSWR(key, getSearchResults, { onError: logFailedRead })
  const myListItems = useMyListItems()
  const showsRawData = useKeyToggle('d')

  return (
    <PageLayout title={`Search Results for: "${query}"`}>
      {error && <FailureAlert error={error} />}
      {key && !data && <PageLoading />}
      {data && isEmpty(data) && <NoResults />}
      {data && (
        <PanelColumn key={query}>
          <ContentSections data={data} myListItems={myListItems} />
          {showsRawData && <DebugTree data={data} />}
        </PanelColumn>
      )}
    </PageLayout>
  )
}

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
