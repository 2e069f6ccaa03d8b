import { styled } from '@mui/material/styles'
import { memo, useState } from 'react'
import { isDeepEqual } from '../../../../shared/records.ts'
import { ErrorBoundary } from '../../../main_window/kit/ErrorBoundary.tsx'
import { TimestampDisplay } from '../../../main_window/kit/TimestampDisplay.tsx'
import { DISPLAY_FONT } from '../../../main_window/kit/theme.ts'
import { ShareCardButton } from '../../share-cards/ShareCardButton.tsx'

/** A message of any series, as the list draws it. */
export interface RaceControlRow {
  /** Unique within its list. */
  readonly id: number | string
  readonly text: string
  /** The dot's colour, by default that of icons. */
  readonly color?: string
  /** A date and time with its zone. */
  readonly timestamp?: string
  readonly lap?: number
  /** An event concerns single cars; a message concerns the running of the session. */
  readonly kind: 'message' | 'event'
}

export interface RaceControlMessageItemProps {
  readonly row: RaceControlRow
  /** The track's. */
  readonly timeZone?: string
  /** Shows the track's time alone, in place of the user's time followed by the track's. */
  readonly isInTrackZone?: boolean
  readonly forScreenshot?: boolean
  /** The list is a single stop of the Tab key. */
  readonly isFirst?: boolean
}

const CARD_STYLE = {
  padding: '20px 4px 20px 20px',
  border: 0,
  contentVisibility: 'visible',
} as const

const Item = styled('li')(({ theme }) => ({
  display: 'grid',
  gridTemplateColumns: '36px 1fr 32px',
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
  '& button': { gridArea: '1 / 3 / span 2' },
  '& small': { gridColumn: 2, color: theme.palette.text.secondary, fontSize: 13 },
}))

export const RaceControlMessageItem = memo(function RaceControlMessageItem({
  forScreenshot,
  isFirst,
  ...item
}: RaceControlMessageItemProps) {
  const { row, timeZone, isInTrackZone } = item
  const { text, color, timestamp, lap } = row
  // Only the row in use has a button, since a list has hundreds of rows.
  const [isPointedAt, setIsPointedAt] = useState(false)
  const [hasFocus, setHasFocus] = useState(false)
  return (
    <Item
      style={forScreenshot ? CARD_STYLE : undefined}
      tabIndex={isFirst ? 0 : -1}
      onPointerEnter={() => setIsPointedAt(true)}
      onPointerLeave={() => setIsPointedAt(false)}
      onFocus={() => setHasFocus(true)}
      onBlur={({ currentTarget, relatedTarget }) =>
        setHasFocus(currentTarget.contains(relatedTarget))
      }
    >
      <span className="dot" style={{ backgroundColor: color }} />
      <p>{text}</p>
      {timestamp && (
        <small>
          <ErrorBoundary>
            <TimestampDisplay
              timestamp={timestamp}
              timeZone={isInTrackZone ? timeZone : undefined}
              disableTooltip
            />
            {lap !== undefined && `, Lap ${lap}`}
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
      {(isPointedAt || hasFocus) && !forScreenshot && (
        <ShareCardButton
          spec={{ type: 'race-control-message', props: item }}
          title="Copy as image"
          analytics="race-control-message"
        />
      )}
    </Item>
  )
}, isDeepEqual)
