/*
 * Renders one radio message as a list item: the driver's avatar, the name with the time, the text,
 * and a button to share it as an image. The same component serves for the image itself, where
 * `forScreenshot` drops the button and adds padding above and below.
 */
import { styled } from '@mui/material/styles'
import { memo } from 'react'
import { TimestampDisplay } from '../../main_window/kit/TimestampDisplay.tsx'
import { DISPLAY_FONT } from '../../main_window/kit/theme.ts'
import { ShareCardButton } from '../share-cards/ShareCardButton.tsx'
import { DriverAvatar } from './DriverAvatar.tsx'

export interface TranscriptionItemProps {
  readonly tla: string
  readonly name: string
  readonly color: string
  readonly season?: string
  readonly timestamp: string
  readonly text: string
  /**
   * Kept out of the share spec, which gets all the other props.
   */
  readonly forScreenshot?: boolean
}

/**
 * The avatar is placed by the `span` selector, so it depends on `DriverAvatar` having a span as
 * its root. The button is hidden by opacity alone, which keeps it reachable by keyboard; focus
 * then reveals it.
 */
const Item = styled('li')(({ theme }) => ({
  display: 'grid',
  gridTemplateColumns: '40px 1fr 32px',
  columnGap: 12,
  padding: theme.spacing(1.25, 2),
  '& + &': { borderTop: `1px solid ${theme.palette.divider}` },
  '& > span': { gridRow: 'span 2' },
  '& header': { display: 'flex', alignItems: 'baseline', gap: 8 },
  '& b': { fontFamily: DISPLAY_FONT, fontSize: 15 },
  '& time': { color: theme.palette.text.secondary, fontSize: 12 },
  '& p': { gridColumn: 2, margin: 0, fontSize: 15, lineHeight: 1.4, overflowWrap: 'anywhere' },
  '& button': { gridArea: '1 / 3 / span 2', alignSelf: 'center', opacity: 0 },
  '&:hover button, & button:focus-visible': { opacity: 1 },
}))

/** What a driver has said on the radio. */
export const TranscriptionItem = memo(function TranscriptionItem({
  forScreenshot,
  ...item
}: TranscriptionItemProps) {
  return (
    <Item style={forScreenshot ? { paddingBlock: 20 } : undefined}>
      <DriverAvatar tla={item.tla} season={item.season} color={item.color} />
      <header>
        <b>{item.name}</b>
        <TimestampDisplay timestamp={item.timestamp} showDate={false} disableTooltip />
      </header>
      <p>{item.text}</p>
      {!forScreenshot && (
        <ShareCardButton
          spec={{ type: 'radio-transcription', props: item }}
          title="Copy as image"
          analytics="radio-transcription"
        />
      )}
    </Item>
  )
})
