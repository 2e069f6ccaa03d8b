/*
 * Loads one session by the id in the route and lists its timing and its feeds, each with a
 * checkbox, under a bar of buttons that act on them. `StreamList` handles the request, the window
 * title and the failure states, and mounts `SessionFeeds` once there is content. `SessionFeeds`
 * keeps the ticked lines as a set of string keys, hands each line its share of that set, and
 * passes the whole set to `openSelection`. A second request fetches the maker's session document,
 * on which the timing lines depend.
 */
import OpenInNew from '@mui/icons-material/OpenInNew'
import Radio from '@mui/icons-material/Radio'
import Button from '@mui/material/Button'
import { darken, styled } from '@mui/material/styles'
import Tooltip from '@mui/material/Tooltip'
import { useState } from 'react'
import { useHotkeys } from 'react-hotkeys-hook'
import { useParams } from 'react-router'
import useSWR from 'swr'
import type {
  ContentId,
  EmfAttributes,
  F1TVContentContainer,
} from '../../../shared/f1tv/contentModel.ts'
import { getContentDetailContainerTitle } from '../../../shared/f1tv/titles.ts'
import { encodePathSegment, isUsableId } from '../../../shared/pathSegment.ts'
import { F1TVSubscriptionNotice } from '../../components/content/F1TVSubscriptionNotice.tsx'
import { getContentDetails } from '../../components/f1tv/contentClient.ts'
import { PAGE_TINT, PageLayout } from '../../main_window/frame/PageLayout.tsx'
import { DebugTree } from '../../main_window/kit/DebugTree.tsx'
import { useNotifications } from '../../main_window/kit/notifications.tsx'
import { onFirstClick } from '../../main_window/kit/onFirstClick.ts'
import { openInNewWindow } from '../../main_window/kit/openInNewWindow.ts'
import { FailureAlert, PageLoading, RefreshedContent } from '../../main_window/kit/pageStates.tsx'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { useDocumentTitle } from '../../main_window/kit/useDocumentTitle.ts'
import { useKeyToggle } from '../../main_window/kit/useKeyToggle.ts'
import { useSetupWindows } from '../../main_window/kit/useSetupWindows.ts'
import { LayoutsToolbar, SetupsToolbar } from '../arrangements/toolbars.tsx'
import { logFailedRead } from '../catalogue.ts'
import { isLiveItem } from '../items.ts'
import { LineList } from '../lines.tsx'
import { useSessionDocument } from '../makerMeetings.ts'
import { Panel, PanelColumn } from '../pageParts.tsx'
import { getFeedKey, getOpenFeedKeys, sortFeeds } from './feeds.ts'
import { openSelection, TIMING_KEY } from './openSelection.ts'
import { StreamListHeader } from './StreamListHeader.tsx'
import { StreamListItem } from './StreamListItem.tsx'
import { TimingItems } from './TimingItems.tsx'
import { getTimingRoute } from './timingRoutes.ts'

interface SessionFeedsProps {
  content: F1TVContentContainer
  contentId: ContentId
}

/** Stays below the navigation bar, in reach of someone who ticks drivers far down the list. */
const ActionBar = styled('div')(({ theme: { palette, spacing } }) => ({
  position: 'sticky',
  top: 64,
  zIndex: 2,
  display: 'flex',
  flexWrap: 'wrap',
  gap: spacing(1),
  margin: spacing(-1, -2),
  padding: spacing(1, 2),
  backgroundColor: darken(palette.background.default, PAGE_TINT),
}))

/** A session's page: its feeds and its timing, to open one by one or together. */
export function StreamList() {
  const { contentId = '' } = useParams()
  const format = useConfig().config.f1tvFormat
  const { enqueue } = useNotifications()
  // The key object is also the argument that `fetchContent` receives. Since `format` is part of
  // it, another format in the settings makes another request with its own cache entry.
  const { data, error } = useSWR({ type: 'content-details', contentId, format }, fetchContent, {
    onError: logFailedRead,
  })
  useDocumentTitle(data ? `${getContentDetailContainerTitle(data)} — Ravelton` : 'Ravelton')
  // `void` marks the promise as deliberately not awaited. The notice appears only after the reset
  // has succeeded.
  useHotkeys('shift+r', () => {
    void window.f1rv.tmeManifestCache
      .reset()
      .then(() => enqueue('Manifest cache reset', { variant: 'info' }))
  })

  // An error replaces the page only while there is no content. Once something has loaded, a failed
  // refresh leaves the list in place and hands the error to `RefreshedContent`. The `key` on
  // `SessionFeeds` remounts it for another session, so ticks made for one session don't carry over
  // to the next.
  return (
    <PageLayout>
      {!data && (error ? <FailureAlert error={error} /> : <PageLoading />)}
      {data && (
        <RefreshedContent error={error}>
          <SessionFeeds
            key={contentId}
            content={data}
            contentId={data.metadata?.contentId ?? contentId}
          />
        </RefreshedContent>
      )}
    </PageLayout>
  )
}

/**
 * Missing details have to become an error. If undefined were returned instead, `StreamList` would
 * have neither data nor error and would show the loading state with nothing to end it.
 */
async function fetchContent(query: { contentId: string; format: string }) {
  const { contentDetails } = await getContentDetails(query)
  if (!contentDetails) throw new Error(`There is no content ${query.contentId}`)
  return contentDetails
}

/**
 * Needs loaded content, which is why the request lives in the parent: the hooks here can then use
 * the metadata straight away.
 */
function SessionFeeds({ content, contentId }: SessionFeedsProps) {
  const { config } = useConfig()
  const isDevelopment = config.environment === 'development'
  const showsRawData = useKeyToggle('d', isDevelopment)
  const { meetingKey, emfAttributes, additionalStreams } = content.metadata ?? {}
  // `mutate()` without arguments asks for the document again. The line for announced timing calls
  // it through `onTimerEnd` once its time has come, so that a newer document can turn it into the
  // live line.
  const {
    data: session,
    isValidating,
    mutate,
  } = useSessionDocument(meetingKey, emfAttributes?.MeetingSessionKey)
  // Holds the same kind of key as `getFeedKey` returns, so a feed can be looked up in it directly.
  const openFeedKeys = getOpenFeedKeys(useSetupWindows(), contentId)
  // Holds `TIMING_KEY` for the timing and `getFeedKey` values for the feeds. An empty set is what
  // makes the main button read "Open all".
  const [selection, setSelection] = useState<ReadonlySet<string>>(new Set())

  // Content without streams gives an empty list. If there is no timing line either, the panel's
  // `:has(ul:empty)` rule hides its empty frame.
  const feeds = sortFeeds(additionalStreams ?? [])
  const isLive = isLiveItem(content)
  const timingRoute = getTimingRoute(session, isLive)
  // Gives a line its two selection props. They are spread into the timing lines under one shared
  // key and into each feed under its own.
  const selectable = (key: string) => ({
    selected: selection.has(key),
    // Builds a new set instead of changing the old one, because React skips a state update that
    // passes the same object. With A and B ticked, unticking A leaves a new set with only B.
    onChange: (isTicked: boolean) =>
      setSelection(
        new Set(isTicked ? [...selection, key] : [...selection].filter((one) => one !== key)),
      ),
  })

  return (
    <>
      <F1TVSubscriptionNotice />
      <PanelColumn>
        <StreamListHeader content={content} />
        <ActionBar>
          <Button
            variant="contained"
            startIcon={<OpenInNew />}
            onClick={onFirstClick(() =>
              openSelection(selection, { contentId, feeds, timingRoute }, config),
            )}
          >
            {selection.size > 0 ? 'Open selected' : 'Open all'}
          </Button>
          <Tooltip title="Radio channel with Dutch commentary." describeChild>
            <Button
              variant="outlined"
              startIcon={<Radio />}
              onClick={onFirstClick(() => openInNewWindow('/radio-player/grand-prix-radio'))}
            >
              GP Radio
            </Button>
          </Tooltip>
          {isDevelopment && showsRawData && (
            <StaffButtons contentId={contentId} event={emfAttributes} />
          )}
          {config.enableSetups ? (
            <SetupsToolbar contentId={String(contentId)} streams={feeds} sessionInfo={session} />
          ) : (
            <LayoutsToolbar contentId={String(contentId)} streams={feeds} />
          )}
        </ActionBar>
        <Panel sx={{ '&:has(ul:empty)': { display: 'none' } }}>
          <LineList>
            <TimingItems
              session={session}
              isLive={isLive}
              // A new request would discard the answer to a slow one.
              onTimerEnd={() => isValidating || mutate()}
              {...selectable(TIMING_KEY)}
            />
            {feeds.map((feed) => {
              // One key serves three purposes: React's identity for the row, the entry in
              // `selection` and the lookup among the open feeds. A change to `getFeedKey` affects
              // them together.
              const key = getFeedKey(feed)
              return (
                <StreamListItem
                  key={key}
                  stream={feed}
                  contentId={contentId}
                  opened={openFeedKeys.has(key)}
                  {...selectable(key)}
                />
              )
            })}
          </LineList>
        </Panel>
        {showsRawData && <DebugTree data={content} />}
      </PanelColumn>
    </>
  )
}

/**
 * The two buttons depend on different ids, so one can be disabled while the other works: without a
 * `MeetingSessionKey` "Edit sync" is off, but "Sync Session" needs only the content id.
 */
function StaffButtons({ contentId, event }: { contentId: ContentId; event?: EmfAttributes }) {
  // Returns button props: a click handler if each segment is usable, otherwise `disabled`. This
  // keeps a missing key from ending up as text in the path. Segments are encoded one by one, so a
  // slash inside an id can't split the path: 'meetings', 12, 'sessions', 34 opens
  // /admin/meetings/12/sessions/34.
  const opens = (...segments: (ContentId | undefined)[]) =>
    segments.every(isUsableId)
      ? { onClick: () => openInNewWindow(`/admin/${segments.map(encodePathSegment).join('/')}`) }
      : { disabled: true }
  return (
    <>
      <Button variant="contained" color="success" {...opens('sync', contentId)}>
        Sync Session
      </Button>
      <Button {...opens('meetings', event?.MeetingKey, 'sessions', event?.MeetingSessionKey)}>
        Edit sync
      </Button>
    </>
  )
}
