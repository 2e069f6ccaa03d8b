/*
 * Draws one race control message as a list item: a colored dot, the text, and below it the time
 * and lap. The config decides whether the time is given once, in the track's zone, or twice, with
 * the track's in brackets.
 */
import { styled } from '@mui/material/styles'
import { memo } from 'react'
import { isDeepEqual } from '../../../shared/records.ts'
import { ErrorBoundary } from '../../main_window/kit/ErrorBoundary.tsx'
import { TimestampDisplay } from '../../main_window/kit/TimestampDisplay.tsx'
import { DISPLAY_FONT } from '../../main_window/kit/theme.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { withZone } from '../trackTime.ts'
import type { RaceControlEntry } from './raceControlEntries.ts'

interface RaceControlMessageItemProps {
  readonly entry: RaceControlEntry
  /** The track's. */
  readonly timeZone?: string
}

/**
 * The dot spans both rows of the first column, which leaves the text and the small line stacked in
 * the second.
 */
const Item = styled('li')(({ theme }) => ({
  display: 'grid',
  gridTemplateColumns: '36px 1fr',
  alignItems: 'center',
  padding: theme.spacing(0.75, 2),
  borderBottom: `1px solid ${theme.palette.divider}`,
  // A race brings hundreds, of which a handful are in view.
  contentVisibility: 'auto',
  containIntrinsicHeight: 'auto 42px',
  '& .dot': {
    gridRow: 'span 2',
    width: 16,
    height: 16,
    borderRadius: '50%',
    backgroundColor: theme.palette.action.active,
  },
  '& p': { margin: 0, fontFamily: DISPLAY_FONT, fontSize: 17, fontWeight: 600, lineHeight: 1.3 },
  '& small': { color: theme.palette.text.secondary, fontSize: 13 },
}))

/**
 * Props are compared by content, so an entry that was rebuilt with equal values doesn't render
 * again.
 */
export const RaceControlMessageItem = memo(function RaceControlMessageItem({
  entry: { message, color },
  timeZone,
}: RaceControlMessageItemProps) {
  // When set, the bracketed second time is left out, as it would repeat the first.
  const isInTrackZone = useConfig().config.showRaceControlMessagesInTrackTimezone
  // Without a time the whole small line is missing, the lap included.
  const timestamp = message.Utc && withZone(message.Utc)
  return (
    <Item>
      <span className="dot" style={{ backgroundColor: color }} />
      <p>{message.Message}</p>
      {timestamp && (
        <small>
          <ErrorBoundary>
            <TimestampDisplay
              timestamp={timestamp}
              timeZone={isInTrackZone ? timeZone : undefined}
              disableTooltip
            />
            {message.Lap !== undefined && `, Lap ${message.Lap}`}
            {!isInTrackZone && (
              <>
                {' ('}
                <TimestampDisplay
                  timestamp={timestamp}
                  timeZone={timeZone}
                  showDate={false}
                  disableTooltip
                />
                {' local time)'}
              </>
            )}
          </ErrorBoundary>
        </small>
      )}
    </Item>
  )
}, isDeepEqual)
