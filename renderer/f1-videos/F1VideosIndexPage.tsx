/*
 * Shows the sport's videos page by page, filtered by topic. The address holds the topic and the
 * page number, so links, tabs and the back button all work through it, and each change of it leads
 * to a new request. The answer is polled, and an error takes the place of both the grid and the
 * page buttons.
 */
import ChevronLeft from '@mui/icons-material/ChevronLeft'
import ChevronRight from '@mui/icons-material/ChevronRight'
import Box from '@mui/material/Box'
import Divider from '@mui/material/Divider'
import IconButton from '@mui/material/IconButton'
import Stack from '@mui/material/Stack'
import { useSearchParams } from 'react-router'
import useSWR from 'swr'
import { fetchVideoAssets } from '../components/f1-videos/client.ts'
import { PageLayout } from '../main_window/frame/PageLayout.tsx'
import { DebugTreeOnKey } from '../main_window/kit/DebugTreeOnKey.tsx'
import { LinkTabs } from '../main_window/kit/LinkTabs.tsx'
import { pollEvery } from '../main_window/kit/polling.ts'
import { useDocumentTitle } from '../main_window/kit/useDocumentTitle.ts'
import { F1VideoGrid, F1VideoGridSkeleton, VIDEOS_PER_PAGE, VideoFailure } from './F1VideoGrid.tsx'

const REFRESH_MS = 60_000
/**
 * Each label is also the last part of its tag, so rewording one changes what is requested.
 */
const TOPICS = ['Must See', 'Interview', 'Highlights', 'Onboard', 'Feature', 'Archive', 'Esports']

const videoTopics = [
  { label: 'All', to: getTopicRoute('') },
  ...TOPICS.map((label) => ({ label, to: getTopicRoute(`F1:Topic/${label}`) })),
]

export function F1VideosIndexPage() {
  useDocumentTitle('Videos — Ravelton')
  const [parameters, setParameters] = useSearchParams()
  const tag = parameters.get('tag') ?? ''
  // Text without a number, 0 and negative numbers all give page 1, so the offset can't fall below
  // 0. Page 3 gives an offset of 24 * 2 = 48.
  const page = Math.max(1, Number.parseInt(parameters.get('page') ?? '', 10) || 1)
  // One video more than a page holds tells whether there is a further page.
  const { data, error } = useSWR(
    { limit: VIDEOS_PER_PAGE + 1, offset: VIDEOS_PER_PAGE * (page - 1), tag },
    fetchVideoAssets,
    pollEvery(REFRESH_MS),
  )
  // Stays undefined until there is an answer, which shows the skeleton; an answer without a list
  // counts as an empty page.
  const videos = data && (data.videos ?? [])

  function goToPage(next: number): void {
    // The copy keeps the topic. Topic links carry no page, so a new topic starts at page 1.
    const changed = new URLSearchParams(parameters)
    changed.set('page', String(next))
    setParameters(changed)
    window.scrollTo(0, 0)
  }

  // With 25 videos, 24 are shown and the next button works; with 24 or fewer it is disabled. While
  // an answer is awaited it stays enabled, so a user can leaf on quickly.
  return (
    <PageLayout title="Video" hideTitle>
      <LinkTabs aria-label="Topic" tabs={videoTopics} current={getTopicRoute(tag)} />
      <Divider />
      {error ? (
        <Box sx={{ mx: 2 }}>
          <VideoFailure title="Error loading videos" error={error} />
        </Box>
      ) : (
        <>
          {videos ? (
            <F1VideoGrid videos={videos.slice(0, VIDEOS_PER_PAGE)} />
          ) : (
            <F1VideoGridSkeleton />
          )}
          <Stack direction="row" sx={{ justifyContent: 'center', gap: 1, mb: 2 }}>
            <IconButton
              aria-label="Previous page"
              disabled={page === 1}
              onClick={() => goToPage(page - 1)}
            >
              <ChevronLeft />
            </IconButton>
            <IconButton
              aria-label="Next page"
              disabled={videos && videos.length <= VIDEOS_PER_PAGE}
              onClick={() => goToPage(page + 1)}
            >
              <ChevronRight />
            </IconButton>
          </Stack>
          <DebugTreeOnKey data={data ?? {}} />
        </>
      )}
    </PageLayout>
  )
}

/**
 * Tabs and the current topic both go through here, so their routes match character by character.
 * The encoding keeps the colon, slash and space of a tag inside the parameter.
 */
function getTopicRoute(tag: string): string {
  return `/f1/videos?tag=${encodeURIComponent(tag)}`
}
