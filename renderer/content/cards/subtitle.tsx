/*
 * Builds the line below a card's title, choosing between a meeting's round, a video's chips and
 * nothing at all. The two variants are components rather than plain calls, so the video one can
 * use the locale hook while the choice itself stays an ordinary function.
 */
import Schedule from '@mui/icons-material/Schedule'
import Videocam from '@mui/icons-material/Videocam'
import Divider from '@mui/material/Divider'
import { styled } from '@mui/material/styles'
import Tooltip from '@mui/material/Tooltip'
import type { ReactNode } from 'react'
import type {
  F1TVContentContainer,
  F1TVContentMetadata,
} from '../../../shared/f1tv/contentModel.ts'
import { TSubtype } from '../../../shared/f1tv/enumerations.ts'
import { getContentContainerTitle } from '../../../shared/f1tv/titles.ts'
import { Label } from '../../main_window/kit/Label.tsx'
import { useLocale } from '../../main_window/kit/LocaleProvider.tsx'
import { readTime } from '../items.ts'

/**
 * An item with this duration gets no subtitle at all, not merely a line without the duration chip.
 */
const NO_DURATION = '00:00:00'

const Line = styled('div')(({ theme }) => ({
  display: 'flex',
  flexWrap: 'wrap',
  alignItems: 'center',
  gap: theme.spacing(0.5, 0.75),
  marginTop: theme.spacing(0.5),
  fontVariantNumeric: 'tabular-nums lining-nums',
  '& svg': { marginRight: 3, fontSize: 12 },
  '& strong': { fontWeight: 800 },
}))

const Chip = styled(Label)({ height: 18, padding: '0 6px', fontSize: 10.5 })

/** The line below a card's title; the empty text for an item that has none. */
export function getContentContainerSubtitle(item: F1TVContentContainer): ReactNode {
  const { metadata = {} } = item
  // Checked before the duration, so a meeting keeps its line whatever its uiDuration says.
  if (metadata.contentSubtype === TSubtype.Meeting) return <MeetingSubtitle meeting={item} />
  if (metadata.contentSubtype === TSubtype.Launcher || metadata.uiDuration === NO_DURATION)
    return ''
  return <VideoSubtitle metadata={metadata} />
}

function MeetingSubtitle({ meeting }: { meeting: F1TVContentContainer }) {
  // A missing ordinal becomes the empty text and shows no round, while 0 becomes '0', which is
  // truthy and shows as 'Testing'. An ordinal of 7 gives 'Round 07'.
  const round = String(meeting.metadata?.emfAttributes?.Championship_Meeting_Ordinal ?? '')
  // Matters only when there is no round number, since a round other than 0 wins over the title.
  const isTesting = /test|pre-season/i.test(getContentContainerTitle(meeting))
  return (
    <Line>
      {(round || isTesting) && (
        <>
          <strong>{round && round !== '0' ? `Round ${round.padStart(2, '0')}` : 'Testing'}</strong>
          <Divider orientation="vertical" flexItem />
        </>
      )}
      {meeting.metadata?.title}
    </Line>
  )
}

function VideoSubtitle({ metadata }: { metadata: F1TVContentMetadata }) {
  const locale = useLocale()
  const { contentSubtype, uiDuration, emfAttributes } = metadata
  const startTs = readTime(emfAttributes?.sessionStartDate)
  // An empty entitlement falls back to 'Access' too, which ?? would not do.
  const tier = metadata.entitlement || 'Access'
  // Leading zeros go only when they reach the colon: '00:05:03' becomes '05:03', but '01:05:03'
  // stays whole.
  return (
    <Line>
      {startTs && <span>{new Date(startTs).toLocaleDateString(locale)}</span>}
      {uiDuration && (
        <Chip>
          <Schedule />
          {uiDuration.replace(/^0+:/, '')}
        </Chip>
      )}
      <Chip>{contentSubtype?.replaceAll('_', ' ')}</Chip>
      {emfAttributes?.OBC && (
        <Tooltip title="On-board cameras" describeChild>
          <Chip color="success">
            <Videocam /> OBC
          </Chip>
        </Tooltip>
      )}
      <Tooltip title={`This video requires F1 TV ${tier}`} describeChild>
        <Chip color={tier === 'Pro' || tier === 'Premium' ? 'error' : 'info'}>{tier}</Chip>
      </Tooltip>
    </Line>
  )
}
