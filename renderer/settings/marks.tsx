import { alpha, styled } from '@mui/material/styles'
import Tooltip from '@mui/material/Tooltip'
import { Label } from '../main_window/kit/Label.tsx'
import { highlightSegments } from './engine/search.ts'

const Dot = styled('span')(({ theme }) => ({
  display: 'inline-block',
  flex: 'none',
  width: 8,
  height: 8,
  borderRadius: '50%',
  backgroundColor: theme.palette.info.main,
}))

export function ChangedDot({ title = "You've changed settings here" }) {
  return (
    <Tooltip title={title} disableInteractive>
      <Dot role="img" />
    </Tooltip>
  )
}

export function ExperimentalBadge() {
  return (
    <Label color="warning" size="small">
      Experimental
    </Label>
  )
}

/** Styles the marks of every `HighlightedText` inside it. A short query can make thousands of them. */
export const Highlights = styled('section')(({ theme }) => ({
  '& mark': { color: 'inherit', backgroundColor: alpha(theme.palette.primary.main, 0.3) },
}))

export function HighlightedText({ text, words }: { text: string; words?: readonly string[] }) {
  if (!words) return text
  return highlightSegments(text, words).map((segment, index) =>
    // biome-ignore lint/suspicious/noArrayIndexKey: A segment has nothing but its place.
    segment.match ? <mark key={index}>{segment.text}</mark> : segment.text,
  )
}
