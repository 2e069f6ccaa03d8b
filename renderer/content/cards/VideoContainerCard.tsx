/*
 * Draws the card of a video: a link to watch it and, beside the link, a toggle for the user's
 * list. Whether the video is listed is read from the props and never stored here, so a click only
 * sends the change, and the icon turns once a new list comes down.
 */
import ChevronRight from '@mui/icons-material/ChevronRight'
import PlayArrow from '@mui/icons-material/PlayArrow'
import PlaylistAdd from '@mui/icons-material/PlaylistAdd'
import PlaylistAddCheck from '@mui/icons-material/PlaylistAddCheck'
import IconButton from '@mui/material/IconButton'
import { styled } from '@mui/material/styles'
import Tooltip from '@mui/material/Tooltip'
import type { F1TVContentContainer } from '../../../shared/f1tv/contentModel.ts'
import { getContentContainerTitle } from '../../../shared/f1tv/titles.ts'
import { getWatchLink } from '../../components/content/links.ts'
import { SeriesLabel } from '../../components/series/SeriesLabel.tsx'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { useChangeMyList } from '../catalogue.ts'
import { includesItem, isLiveItem } from '../items.ts'
import { LineText, LinkLine } from '../lines.tsx'
import { getContentContainerSubtitle } from './subtitle.tsx'

interface VideoContainerCardProps {
  videoContainer: F1TVContentContainer
  myListItems: readonly F1TVContentContainer[]
}

const LiveBadge = styled('span')(({ theme }) => ({
  padding: theme.spacing(0.25, 1),
  borderRadius: 4,
  backgroundColor: theme.palette.secondary.main,
  color: '#fff',
  fontSize: 12,
  fontWeight: 700,
  letterSpacing: 1,
}))

export function VideoContainerCard({ videoContainer, myListItems }: VideoContainerCardProps) {
  const { config } = useConfig()
  const changeMyList = useChangeMyList()
  // The fallback covers null as well as undefined metadata, which a default value in the
  // destructuring would not. Without a contentId a click on the toggle does nothing.
  const { contentId, emfAttributes } = videoContainer.metadata ?? {}
  const link = getWatchLink(videoContainer, config)
  const isListed = includesItem(myListItems, videoContainer)
  // A link with a target opens in a window of its own and gets the play arrow. A link within the
  // app gets the chevron, as does a card without a link, there in the disabled colour.
  const TrailingIcon = link?.target ? PlayArrow : ChevronRight

  // The toggle is a sibling of the link, laid over it by absolute positioning. Inside the link it
  // would be a button within an anchor, and a click on it would follow the link too.
  return (
    <li>
      <LinkLine link={link}>
        <SeriesLabel series={emfAttributes?.Series?.toUpperCase()} sx={{ mx: 0.25 }} />
        <LineText title={getContentContainerTitle(videoContainer)}>
          {getContentContainerSubtitle(videoContainer)}
        </LineText>
        {isLiveItem(videoContainer) && <LiveBadge>LIVE</LiveBadge>}
        {/* Its margin is the room in which the toggle lies. */}
        <TrailingIcon color={link ? 'action' : 'disabled'} sx={{ ml: 5 }} />
      </LinkLine>
      <Tooltip title={isListed ? 'Remove from your list' : 'Add to your list'} disableInteractive>
        <IconButton
          color={isListed ? 'success' : 'default'}
          onClick={() => contentId && changeMyList(contentId, isListed ? 'DELETE' : 'PUT')}
          sx={{ position: 'absolute', top: '50%', right: 48, translate: '0 -50%' }}
        >
          {isListed ? <PlaylistAddCheck /> : <PlaylistAdd />}
        </IconButton>
      </Tooltip>
    </li>
  )
}
