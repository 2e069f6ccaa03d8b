/*
 * Draws the sections and cards that the video pages are made of. Video and livestream cards
 * translate a platform item into the plain props of `MediaCard`, which knows nothing of the
 * platform and also serves other lists. Whether a card can be opened depends on its route alone:
 * one without a route is dimmed and has no link. Times are passed on as whole seconds since 1970.
 */
import Videocam from '@mui/icons-material/Videocam'
import Card from '@mui/material/Card'
import CardActionArea from '@mui/material/CardActionArea'
import Divider from '@mui/material/Divider'
import Stack from '@mui/material/Stack'
import { styled } from '@mui/material/styles'
import Typography from '@mui/material/Typography'
import { type PropsWithChildren, type ReactNode, useEffect, useReducer } from 'react'
import { encodePathSegment, isUsableId } from '../../shared/pathSegment.ts'
import { RelativeTimeLabel } from '../components/content/RelativeTimeLabel.tsx'
import type { VideoPlatformItem } from '../components/video-platform/client.ts'
import { displayHeading } from '../main_window/kit/theme.ts'

interface ItemCardProps {
  readonly item: VideoPlatformItem
  /**
   * The cards append `/video/` or `/livestream/` and the item's handle to this.
   */
  readonly routePrefix: '/indycar' | '/fiawec/plus'
}

interface MediaCardProps {
  readonly title: string
  /** Empty for a placeholder. */
  readonly picture: string
  /** Opens in a new window. Without it the card is disabled. */
  readonly route?: string
  readonly badge?: string
  /** In seconds since 1970. */
  readonly time?: number
}

const LIVE_CHECK_MS = 10_000
/**
 * `MediaCard` recognises a live card by this very text and colours its badge red, so pass the
 * constant instead of a text of your own.
 */
export const LIVE_BADGE = 'Live'

const Grid = styled('div')(({ theme }) => ({
  display: 'grid',
  gridTemplateColumns: 'repeat(auto-fill, minmax(280px, 1fr))',
  gap: theme.spacing(2),
  margin: theme.spacing(2),
}))

const Picture = styled('div')(({ theme }) => ({
  position: 'relative',
  display: 'grid',
  placeItems: 'center',
  aspectRatio: '16 / 9',
  backgroundColor: theme.palette.action.selected,
  '& img': { position: 'absolute', width: '100%', height: '100%', objectFit: 'cover' },
  '[aria-disabled="true"] &': { opacity: 0.55 },
}))

const Badge = styled('span')(({ theme }) => ({
  ...theme.typography.caption,
  position: 'absolute',
  inset: 'auto 8px 8px auto',
  padding: '1px 6px',
  borderRadius: theme.shape.borderRadius,
  fontWeight: 700,
  color: '#fff',
  backgroundColor: 'rgba(0, 0, 0, 0.8)',
  transition: theme.transitions.create('opacity'),
  '&[data-live="true"]': { backgroundColor: theme.palette.error.dark },
  '.MuiCard-root:hover &': { opacity: 0 },
}))

const Title = styled(Typography)({
  display: '-webkit-box',
  overflow: 'hidden',
  fontWeight: 600,
  WebkitBoxOrient: 'vertical',
  WebkitLineClamp: 2,
})

/** A heading over a grid of cards, or over `emptyText` when that is given. */
export function CardSection(
  props: PropsWithChildren<{ title: string; action?: ReactNode; emptyText?: string }>,
) {
  return (
    <section aria-label={props.title}>
      <Stack direction="row" sx={{ m: 2, alignItems: 'center', justifyContent: 'space-between' }}>
        <Typography variant="h5" component="h2" sx={displayHeading}>
          {props.title}
        </Typography>
        {props.action}
      </Stack>
      <Divider />
      {props.emptyText ? (
        <Typography color="textSecondary" sx={{ m: 2 }}>
          {props.emptyText}
        </Typography>
      ) : (
        <Grid>{props.children}</Grid>
      )}
    </section>
  )
}

/**
 * Leading zero hours are cut from the duration, but minutes and seconds always stay: "00:59:59"
 * reads "59:59" and "00:00:45" reads "00:45", while "10:00:00" is left alone.
 */
export function VideoCard({ item, routePrefix }: ItemCardProps) {
  return (
    <MediaCard
      title={item.name}
      picture={item.thumbnail}
      route={getRoute(`${routePrefix}/video`, item)}
      badge={item.duration?.replace(/^(?:00:)+(?=\d\d:\d\d$)/, '')}
      time={toSeconds(item.created_at)}
    />
  )
}

/**
 * Has no link until its start has passed. A missing or unreadable start is NaN, which compares as
 * false, so such a card stays "Upcoming".
 */
export function LivestreamCard({ item, routePrefix }: ItemCardProps) {
  const start = toSeconds(item.start)
  const isLive = start <= Date.now() / 1000
  // The count itself is never read. Its change makes React render again, and that render compares
  // the start with the clock anew.
  const [, checkAgain] = useReducer((count: number) => count + 1, 0)
  useEffect(() => {
    // Once live, there is nothing left to wait for, and the cleanup has stopped the timer. The
    // link appears up to ten seconds after the start. If a refreshed item moves its start into the
    // future, the checks begin again.
    if (isLive) return
    const timer = setInterval(checkAgain, LIVE_CHECK_MS)
    return () => clearInterval(timer)
  }, [isLive])

  return (
    <MediaCard
      title={item.name}
      picture={item.thumbnail}
      route={isLive ? getRoute(`${routePrefix}/livestream`, item) : undefined}
      badge={isLive ? LIVE_BADGE : 'Upcoming'}
      time={start}
    />
  )
}

export function MediaCard({ title, picture, route, badge, time }: MediaCardProps) {
  // Shared by both forms of the card, so that a livestream looks the same before and after it
  // becomes a link.
  const content = (
    <>
      <Picture>
        {picture ? (
          <img src={picture} alt={title} loading="lazy" />
        ) : (
          <Videocam color="disabled" sx={{ fontSize: 72 }} />
        )}
        {badge && <Badge data-live={badge === LIVE_BADGE}>{badge}</Badge>}
      </Picture>
      <Stack sx={{ p: 1.5, gap: 0.5 }}>
        <Title title={title} color={route ? undefined : 'textSecondary'}>
          {title}
        </Title>
        {time !== undefined && (
          <Typography variant="body2" color="textSecondary">
            <RelativeTimeLabel value={time} />
          </Typography>
        )}
      </Stack>
    </>
  )
  return (
    <Card variant="outlined" aria-disabled={!route} sx={{ borderRadius: 3 }}>
      {route ? (
        <CardActionArea href={`#${route}`} target="_blank" sx={{ height: '100%' }}>
          {content}
        </CardActionArea>
      ) : (
        content
      )}
    </Card>
  )
}

/**
 * Rounds down: 61.9 seconds after the start of 1970 gives 61. Without a date the result is NaN,
 * not 0, so callers must expect it in comparisons.
 */
export function toSeconds(date: string | undefined): number {
  return Math.floor(Date.parse(date ?? '') / 1000)
}

/**
 * A handle that can't be used gives no route, which disables the card instead of linking to a
 * wrong page. Encoding keeps the handle in one segment: "a/b?c" becomes "a%2Fb%3Fc".
 */
function getRoute(base: string, { seo_string: handle }: VideoPlatformItem): string | undefined {
  return isUsableId(handle) ? `${base}/${encodePathSegment(handle)}` : undefined
}
