/*
 * Draws one session of a schedule as a line with its series, title, times, watch button and two
 * icons for timing and sync data. The state computed from the metadata, the parent's clock and the
 * live flag decides what the button says and whether it works. The icons also need the meeting
 * document, in which the session is looked up.
 */
import Sync from '@mui/icons-material/Sync'
import Timer from '@mui/icons-material/TimerOutlined'
import Box from '@mui/material/Box'
import Button, { type ButtonProps } from '@mui/material/Button'
import { styled } from '@mui/material/styles'
import Tooltip from '@mui/material/Tooltip'
import Typography from '@mui/material/Typography'
import { Link } from 'react-router'
import type { F1TVContentContainer } from '../../../shared/f1tv/contentModel.ts'
import type { MeetingDocument, MeetingSessionSummary } from '../../../shared/maker/meetings.ts'
import { getSessionKind } from '../../../shared/players/streamData.ts'
import { getWatchLink, withOtherEngine } from '../../components/content/links.ts'
import { SeriesLabel } from '../../components/series/SeriesLabel.tsx'
import { useLocale } from '../../main_window/kit/LocaleProvider.tsx'
import { openInNewWindow } from '../../main_window/kit/openInNewWindow.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { getMeetingKey } from './schedule.ts'
import {
  findTimedSession,
  formatSessionTimes,
  getSessionKey,
  getSessionState,
  getSessionTitle,
  getSyncStatus,
  getTimingStatus,
  type SessionState,
} from './sessionState.ts'

interface ScheduleSessionRowProps {
  event: F1TVContentContainer
  /**
   * Milliseconds from the parent's clock. All lines get the same value, so they change state
   * together.
   */
  now: number
  /** The home page lists the session as live. */
  isLive: boolean
  /**
   * Adds a button that copies the session's ids.
   */
  debug: boolean
  /**
   * Absent until the document has loaded.
   */
  meetingData?: MeetingDocument
}

const Row = styled('li')(({ theme }) => ({
  display: 'flex',
  alignItems: 'center',
  gap: theme.spacing(2),
  minHeight: 52,
  padding: theme.spacing(0.75, 2),
}))

const Icons = styled('span')(({ theme }) => ({ display: 'flex', gap: theme.spacing(1) }))

export function ScheduleSessionRow({
  event,
  now,
  isLive,
  debug,
  meetingData,
}: ScheduleSessionRowProps) {
  const locale = useLocale()
  const { metadata } = event
  // Title, times and state are all read from the metadata, so an item without event attributes
  // draws no line. The hook has to stay above this return, since React needs the same hooks in
  // each render.
  if (!metadata?.emfAttributes) return null

  const state = getSessionState(metadata, now, isLive)
  return (
    <Row>
      <SeriesLabel series={metadata.emfAttributes.Series?.toUpperCase()} sx={{ mx: 0.25 }} />
      <Box
        sx={{
          flex: 1,
          display: 'flex',
          flexDirection: { xs: 'column', lg: 'row' },
          justifyContent: 'space-between',
          columnGap: 2,
        }}
      >
        <Typography sx={{ fontWeight: 700 }}>{getSessionTitle(metadata)}</Typography>
        <Typography color="textSecondary" sx={{ fontVariantNumeric: 'tabular-nums' }}>
          {formatSessionTimes(metadata, now, locale)}
        </Typography>
      </Box>
      {debug && (
        <Button size="small" onClick={() => copyDetails(event)}>
          Copy details
        </Button>
      )}
      <WatchButton event={event} state={state} />
      <StatusIcons session={findTimedSession(event, meetingData)} isUpcoming={state.isUpcoming} />
    </Row>
  )
}

/**
 * Live is tested before finished, so a session that is both reads "Watch live". One that is
 * neither reads "Upcoming".
 */
function WatchButton({ event, state }: { event: F1TVContentContainer; state: SessionState }) {
  const { config } = useConfig()
  const link = getWatchLink(event, config)
  // `satisfies` checks the props but keeps the literal types, so that they can be spread into both
  // forms of the button.
  const look = {
    children: state.isLive ? 'Watch live' : state.isFinished ? 'Watch replay' : 'Upcoming',
    variant: state.isLive ? 'contained' : 'text',
    color: state.isLive ? 'error' : 'primary',
    size: 'small',
    sx: { flex: 'none', minWidth: 128, fontWeight: 700 },
  } satisfies ButtonProps
  // Both forms share one look, so the line keeps its layout when a session opens. A finished
  // session without a link still reads "Watch replay", but can't be clicked.
  if (!link || state.isUpcoming) return <Button {...look} disabled />

  // A right click opens the session in a new window on the other engine. The link is built from a
  // changed config at that moment, and nothing opens if it has no target.
  function openOnOtherEngine(): void {
    const other = getWatchLink(event, withOtherEngine(config))
    if (other?.target) openInNewWindow(other.to)
  }

  return <Button {...look} component={Link} {...link} onContextMenu={openOnOtherEngine} />
}

function StatusIcons({
  session,
  isUpcoming,
}: {
  session?: MeetingSessionSummary
  isUpcoming: boolean
}) {
  // Upcoming is tested first, so such a session gets that reason even if the meeting document
  // already lists it.
  if (isUpcoming || !session) {
    const reason = isUpcoming
      ? "This is an upcoming session, and doesn't have live or replay timing or syncs yet"
      : "This session doesn't support syncs or replay live timing yet"
    // One tooltip spans both icons, as they share the reason. MUI also uses its text as the label
    // of the `img` role.
    return (
      <Tooltip title={reason} disableInteractive>
        <Icons role="img">
          <Timer fontSize="small" color="disabled" />
          <Sync fontSize="small" color="disabled" />
        </Icons>
      </Tooltip>
    )
  }

  const timing = getTimingStatus(session)
  const sync = getSyncStatus(session)
  // MUI hides icons without a title of their own from screen readers, hence the explicit
  // `aria-hidden={false}`.
  return (
    <Icons>
      <Tooltip title={timing.text} disableInteractive>
        <Timer role="img" aria-hidden={false} fontSize="small" color={timing.color} />
      </Tooltip>
      <Tooltip title={sync.text} disableInteractive>
        <Sync role="img" aria-hidden={false} fontSize="small" color={sync.color} />
      </Tooltip>
    </Icons>
  )
}

function copyDetails(event: F1TVContentContainer): void {
  // `JSON.stringify` leaves out undefined fields, so a session without a meeting key yields a text
  // without `meetingKey`.
  const details = {
    contentId: event.metadata?.contentId,
    meetingKey: getMeetingKey(event),
    sessionKey: getSessionKey(event),
    sessionType: getSessionKind(event.metadata?.emfAttributes?.Global_Title ?? ''),
  }
  void window.f1rv.utils.copyToClipboard(JSON.stringify(details))
}
