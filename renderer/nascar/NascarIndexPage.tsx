/*
 * Shows one NASCAR series at a time, chosen by tab, with its video feeds and a link to live timing
 * while it is live. The series' configuration is polled and decides what the page shows; driver
 * records and live timing addresses come from two further requests that the page doesn't wait for.
 * The debug key reveals the feeds of a series that isn't live, along with its raw data.
 */
import Timer from '@mui/icons-material/Timer'
import Alert from '@mui/material/Alert'
import Button from '@mui/material/Button'
import Divider from '@mui/material/Divider'
import Tab from '@mui/material/Tab'
import Tabs from '@mui/material/Tabs'
import { useState } from 'react'
import useSWR from 'swr'
import { UpdateBanner } from '../components/updates/UpdateBanner.tsx'
import { PageLayout } from '../main_window/frame/PageLayout.tsx'
import { codeGroup } from '../main_window/kit/codeGroup.tsx'
import { EmptyState } from '../main_window/kit/EmptyState.tsx'
import { FailureAlert, PageLoading, RefreshedContent } from '../main_window/kit/pageStates.tsx'
import { pollEvery } from '../main_window/kit/polling.ts'
import { useDocumentTitle } from '../main_window/kit/useDocumentTitle.ts'
import { useKeyToggle } from '../main_window/kit/useKeyToggle.ts'
import {
  fetchNascarDrivers,
  fetchNascarLiveOps,
  fetchNascarSeriesConfig,
  NASCAR_SERIES_NAMES,
  type NascarSeriesId,
} from './dataFiles.ts'
import { NascarFeedList } from './NascarFeedList.tsx'

const REFRESH_MS = 60_000
/**
 * Fetched on demand, as the tree is rendered just while debugging is switched on.
 */
const DebugTree = codeGroup(() => import('../main_window/kit/DebugTree.tsx'))('DebugTree')

export function NascarIndexPage() {
  useDocumentTitle('NASCAR — Ravelton')
  return (
    <PageLayout>
      <SeriesOverview />
    </PageLayout>
  )
}

function SeriesOverview() {
  const [seriesId, setSeriesId] = useState<NascarSeriesId>('1')
  const isDebugging = useKeyToggle('d')
  // The series is part of the key, so each tab has its own cached answer and choosing another one
  // fetches that series.
  const { data: series, error } = useSWR({ seriesId }, () => fetchNascarSeriesConfig(seriesId), {
    ...pollEvery(REFRESH_MS),
    onError: (failure) => console.error('[nascar] The series was not fetched:', failure),
  })
  // These two requests have fixed keys and don't use the polling options. If one fails, the page
  // merely lacks driver details or the timing notice.
  const drivers = useSWR('nascar/drivers', fetchNascarDrivers).data?.response
  // The field's name ends in the series id: for '1' it is live_feed_url_series1.
  const feedAddress = useSWR('nascar/liveops', fetchNascarLiveOps).data?.[
    `live_feed_url_series${seriesId}`
  ]

  // A failure takes the whole page just while there is no data. Later ones go to RefreshedContent,
  // beside the last good answer.
  if (!series) return error ? <FailureAlert error={error} /> : <PageLoading />
  const name = `NASCAR's ${NASCAR_SERIES_NAMES[seriesId]}`
  return (
    <RefreshedContent error={error}>
      <UpdateBanner />
      <Tabs
        variant="fullWidth"
        textColor="inherit"
        indicatorColor="secondary"
        value={seriesId}
        onChange={(_event, id) => setSeriesId(id)}
      >
        {Object.entries(NASCAR_SERIES_NAMES).map(([id, label]) => (
          <Tab key={id} value={id} label={label} />
        ))}
      </Tabs>
      <Divider />
      {series.live || isDebugging ? (
        <>
          {feedAddress && <LiveTimingNotice name={name} feedAddress={feedAddress} />}
          <NascarFeedList series={series} drivers={drivers} />
        </>
      ) : (
        <EmptyState
          title={`${name} isn't live`}
          description={`${name} isn't live right now, check back later`}
        />
      )}
      {isDebugging && <DebugTree data={series} />}
    </RefreshedContent>
  )
}

/**
 * The feed's address is put into the link as it is, so a query in it becomes the route's query.
 * The live timing page joins the two again.
 */
function LiveTimingNotice({ name, feedAddress }: { name: string; feedAddress: string }) {
  return (
    <Alert
      severity="info"
      icon={<Timer />}
      sx={{ m: 2 }}
      action={
        <Button
          color="inherit"
          size="small"
          href={`#/nascar/live-timing/${feedAddress}`}
          target="_blank"
        >
          Open live timing
        </Button>
      }
    >
      Live timing is available for {name}
    </Alert>
  )
}
