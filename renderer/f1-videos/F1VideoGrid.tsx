/*
 * Lays out videos as a responsive grid of linked cards, with a skeleton of the same shape for the
 * time of loading, an alert for failures and a label for the publishing time. The index page and
 * the page of a single video share these parts, and pass box properties to fit the grid into their
 * own layout.
 */
import Alert from '@mui/material/Alert'
import Box, { type BoxProps } from '@mui/material/Box'
import Skeleton from '@mui/material/Skeleton'
import { styled } from '@mui/material/styles'
import Typography from '@mui/material/Typography'
import type { ReactNode } from 'react'
import { Link } from 'react-router'
import { formatClockTime } from '../../shared/text.ts'
import { RelativeTimeLabel } from '../components/content/RelativeTimeLabel.tsx'
import { getVideoRoute, type VideoAsset } from '../components/f1-videos/client.ts'

/**
 * Also the default number of placeholders, so a full page keeps about the same height when its
 * videos arrive.
 */
export const VIDEOS_PER_PAGE = 24

/**
 * Fills each row with as many columns as fit at 280px or more, and shares the remaining width
 * among them.
 */
const Grid = styled(Box)(({ theme }) => ({
  display: 'grid',
  gridTemplateColumns: 'repeat(auto-fill, minmax(280px, 1fr))',
  gap: theme.spacing(3, 2),
  margin: theme.spacing(2),
}))

/**
 * Hovering anywhere on the card uncovers the picture. The selector relies on the class name that
 * the card gives its duration.
 */
const Card = styled(Link)({
  color: 'inherit',
  textDecoration: 'none',
  '&:hover .duration': { opacity: 0 },
})

/**
 * The fixed ratio reserves the height before a lazy image has loaded, and gives the skeleton its
 * empty picture.
 */
const Picture = styled('div')(({ theme }) => ({
  position: 'relative',
  aspectRatio: '16 / 9',
  marginBottom: theme.spacing(1),
  overflow: 'hidden',
  borderRadius: 12,
  backgroundColor: theme.palette.action.selected,
  '& img': { position: 'absolute', width: '100%', height: '100%', objectFit: 'cover' },
}))

const VideoDuration = styled('span')(({ theme }) => ({
  position: 'absolute',
  right: 8,
  bottom: 8,
  padding: '1px 6px',
  borderRadius: 4,
  color: '#fff',
  backgroundColor: 'rgba(0, 0, 0, 0.7)',
  fontSize: 12,
  fontWeight: 700,
  transition: theme.transitions.create('opacity'),
}))

/**
 * Cuts the text after two lines; the card repeats the whole caption as its tooltip.
 */
const Caption = styled(Typography)({
  display: '-webkit-box',
  overflow: 'hidden',
  WebkitBoxOrient: 'vertical',
  WebkitLineClamp: 2,
  fontWeight: 700,
  lineHeight: 1.35,
})

export function F1VideoGrid({ videos, ...layout }: { videos: readonly VideoAsset[] } & BoxProps) {
  return (
    <Grid {...layout}>
      {videos.map((video) => (
        <F1VideoCard key={video.videoId} video={video} />
      ))}
    </Grid>
  )
}

export function F1VideoGridSkeleton({
  length = VIDEOS_PER_PAGE,
  ...layout
}: { length?: number } & BoxProps) {
  return (
    <Grid aria-busy {...layout}>
      {[...Array(length).keys()].map((position) => (
        <div key={position}>
          <Picture />
          <Skeleton />
          <Skeleton width="80%" />
          <Skeleton width="20%" />
        </div>
      ))}
    </Grid>
  )
}

/** Stands where videos would have been. */
export function VideoFailure(props: { title: string; error: unknown; action?: ReactNode }) {
  // `String` turns an `Error` into its name and message and copes with other thrown values too.
  // Line breaks in the text are kept.
  return (
    <Alert severity="error" action={props.action} sx={{ my: 2 }}>
      {props.title}:{' '}
      <Box component="pre" sx={{ m: 0, whiteSpace: 'pre-wrap', overflowWrap: 'anywhere' }}>
        {String(props.error)}
      </Box>
    </Alert>
  )
}

export function PublishTime({ date = '' }: { date?: string }) {
  // `Date.parse` counts milliseconds and the label gets whole seconds: 90,500 becomes 90. A
  // missing date becomes `NaN`.
  return (
    <Typography variant="body2" color="textSecondary">
      <RelativeTimeLabel value={Math.floor(Date.parse(date) / 1000)} />
    </Typography>
  )
}

function F1VideoCard({ video }: { video: VideoAsset }) {
  const { videoId, caption, thumbnail, videoDurationInSeconds: seconds } = video
  // The type check shows a duration of 0 but leaves out a missing one, which a plain truth test
  // would confuse.
  return (
    <Card to={getVideoRoute(videoId)}>
      <Picture>
        <img src={thumbnail?.renditions?.['2col-retina']} alt={thumbnail?.title} loading="lazy" />
        {typeof seconds === 'number' && (
          <VideoDuration className="duration">{formatClockTime(seconds)}</VideoDuration>
        )}
      </Picture>
      <Caption title={caption}>{caption}</Caption>
      <PublishTime date={video.publishedAt} />
    </Card>
  )
}
