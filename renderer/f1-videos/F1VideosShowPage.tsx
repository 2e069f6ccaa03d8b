/*
 * Shows one video with its player, texts, links to copy and related videos. Two independent
 * requests feed it: one for playback, one for the details. Either may fail while the other still
 * fills its part of the page, and the name and description come from whichever has them.
 * Placeholders stand only as long as an answer is still to come.
 */
import LinkIcon from '@mui/icons-material/Link'
import Box from '@mui/material/Box'
import Button from '@mui/material/Button'
import Divider from '@mui/material/Divider'
import Skeleton from '@mui/material/Skeleton'
import Stack from '@mui/material/Stack'
import Typography from '@mui/material/Typography'
import { useEffect } from 'react'
import { useParams } from 'react-router'
import useSWR from 'swr'
import { services } from '../../shared/services.ts'
import {
  fetchVideoAsset,
  fetchVideoPlayback,
  findPlayableSource,
  getVideoRoute,
} from '../components/f1-videos/client.ts'
import { PageLayout } from '../main_window/frame/PageLayout.tsx'
import { codeGroup } from '../main_window/kit/codeGroup.tsx'
import { DebugTreeOnKey } from '../main_window/kit/DebugTreeOnKey.tsx'
import { shortLink } from '../main_window/kit/makerLinks.ts'
import { displayHeading } from '../main_window/kit/theme.ts'
import { useCopy } from '../main_window/kit/useCopy.ts'
import { useDocumentTitle } from '../main_window/kit/useDocumentTitle.ts'
import { F1VideoGrid, F1VideoGridSkeleton, PublishTime, VideoFailure } from './F1VideoGrid.tsx'

/**
 * The player's code is split off from the page and fetched separately.
 */
const ClipPlayer = codeGroup(() => import('./ClipPlayer.tsx'))('ClipPlayer')

/**
 * Without this, SWR would ask again whenever the window regains focus. It still does so on
 * reconnecting, which can bring the player a new `src`.
 */
const ASK_ONCE = { revalidateOnFocus: false }
const RELATED_LAYOUT = { mx: 0, mb: 8 }
/**
 * Positioned, because the player and its failure message fill the box around them. The height
 * limit keeps the player within a low window.
 */
const PLAYER_BOX = {
  width: '100%',
  aspectRatio: '16 / 9',
  maxHeight: 'calc(100vh - 184px)',
  position: 'relative',
  bgcolor: '#000',
}

export function F1VideosShowPage() {
  const { id: videoId = '' } = useParams()
  // The `type` keeps the two requests for the same id apart in SWR's cache.
  const playbackRead = useSWR({ videoId, type: 'playback' }, fetchVideoPlayback, ASK_ONCE)
  const detailRead = useSWR({ videoId, type: 'data' }, fetchVideoAsset, ASK_ONCE)
  const [playback, detail] = [playbackRead.data, detailRead.data]
  const src = findPlayableSource(playback)
  // `||` rather than `??`, so that an empty caption also gives way to the playback's name.
  const name = detail?.caption || playback?.name
  // An error ends the waiting too; otherwise a failed request would leave its placeholder up for
  // good.
  const isPlaybackAwaited = !playback && !playbackRead.error
  const isDetailAwaited = !detail && !detailRead.error
  // Waits for both requests, since either may still supply the missing text. Becomes false, which
  // renders nothing, once both have ended.
  const placeholder = (isPlaybackAwaited || isDetailAwaited) && <Skeleton width="60%" />

  useDocumentTitle(`${name || 'Video'} — Ravelton`)
  // Fetches the player's code while the address is still being requested, so that the two waits
  // overlap. `void` keeps the promise from being returned as the effect's cleanup.
  useEffect(() => void ClipPlayer.load(), [])
  // A related video is chosen far below the player.
  useEffect(() => void window.scrollTo(0, 0), [videoId])

  // The empty box holds its place while playback is awaited and goes away if there is no playable
  // source. The key gives each video a fresh player, so a failure or position can't carry over to
  // a related video. A relative `url` is resolved against the sport's website, and one that can't
  // be parsed gives an empty link.
  return (
    <PageLayout>
      {(src || isPlaybackAwaited) && (
        <Box sx={PLAYER_BOX}>
          {src && <ClipPlayer key={videoId} src={src} reload={() => playbackRead.mutate()} />}
        </Box>
      )}
      <Box sx={{ m: 2 }}>
        {!playback && playbackRead.error && (
          <VideoFailure title="Error loading video" error={playbackRead.error} />
        )}
        <Typography variant="h5" component="h1" sx={displayHeading}>
          {name || placeholder}
        </Typography>
        {playback?.published_at && <PublishTime date={playback.published_at} />}
        <Typography sx={{ my: 1.5, maxWidth: 900 }}>
          {detail?.description || playback?.long_description || placeholder}
        </Typography>
        <Stack direction="row" sx={{ gap: 1 }}>
          <CopyLinkButton
            site="F1.com"
            link={URL.parse(detail?.url || '/', services.sportWebsite)?.href ?? ''}
          />
          <CopyLinkButton site="Ravelton" link={shortLink(`/go/app${getVideoRoute(videoId)}`)} />
        </Stack>
        <Divider sx={{ my: 3 }} />
        <DebugTreeOnKey data={{ videoAssetData: detail, source: src && { src } }} />
        <Typography variant="h6" component="h2" sx={displayHeading}>
          Related Videos
        </Typography>
        {detail && <F1VideoGrid videos={detail.related ?? []} sx={RELATED_LAYOUT} />}
        {isDetailAwaited && <F1VideoGridSkeleton length={4} sx={RELATED_LAYOUT} />}
        {!detail && detailRead.error && (
          <VideoFailure title="Error loading video details" error={detailRead.error} />
        )}
      </Box>
    </PageLayout>
  )
}

function CopyLinkButton({ site, link }: { site: string; link: string }) {
  const copy = useCopy()
  return (
    <Button
      variant="outlined"
      startIcon={<LinkIcon />}
      onClick={() => copy(link, 'Copied to clipboard')}
    >
      Copy {site} link
    </Button>
  )
}
