/*
 * Draws a car's position on its team colour, with the driver's code beside it, and marks a change
 * of position with a colour and an arrow. A hook compares each new position with the one before
 * and holds the marker until a timer clears it. The component passes the marker on as the
 * background of the position and as a `data-marker` attribute, by which the styles shrink and
 * shift the number to make room for the arrow.
 */
import KeyboardArrowDown from '@mui/icons-material/KeyboardArrowDown'
import KeyboardArrowUp from '@mui/icons-material/KeyboardArrowUp'
import { green, red } from '@mui/material/colors'
import { styled } from '@mui/material/styles'
import { useEffect, useState } from 'react'
import { useContrastText } from '../../components/timing/customColors.ts'
import { useChangeEffect } from '../../main_window/kit/useChangeEffect.ts'

interface OverlayDriverTagProps {
  /** The position. */
  readonly line?: string | number
  readonly tla?: string
  readonly teamColor: string
}

type Marker = 'up' | 'down'

const MARKER_MS = 4000
const MARKER_COLORS = { up: green[600], down: red[600] }

const Tag = styled('span')(({ theme }) => {
  const { borderRadius } = theme.shape
  const { create, duration } = theme.transitions
  const transition = create(['background-color', 'transform'], { duration: duration.short })
  return {
    display: 'inline-flex',
    borderRadius,
    lineHeight: '28px',
    textAlign: 'center',
    verticalAlign: 'middle',
    '& .position': {
      position: 'relative',
      minWidth: '1.75em',
      fontSize: 16,
      borderTopLeftRadius: borderRadius,
      borderBottomLeftRadius: borderRadius,
      transition,
    },
    '& .number': { display: 'block', transition },
    '& svg': { position: 'absolute', left: '50%', transform: 'translateX(-50%)' },
    '&[data-marker=up] .number': { transform: 'translateY(0.25em) scale(0.8)' },
    '&[data-marker=down] .number': { transform: 'translateY(-0.25em) scale(0.8)' },
    '& .tla': {
      minWidth: '3.25em',
      borderRadius: 'inherit',
      backgroundColor: 'rgba(0, 0, 0, 0.75)',
      margin: 2,
      lineHeight: '24px',
    },
  }
})

/** A car's position and code. The position turns green or red for a while when it changes. */
export function OverlayDriverTag({ line, tla, teamColor }: OverlayDriverTagProps) {
  const marker = usePositionMarker(line)
  // Only the position changes colour; the tag around it keeps the team's. The text colour follows
  // the background in use, so it stays readable on both.
  const backgroundColor = marker ? MARKER_COLORS[marker] : teamColor
  const color = useContrastText()(backgroundColor)
  return (
    <Tag data-marker={marker} style={{ backgroundColor: teamColor }}>
      <span className="position" style={{ backgroundColor, color }}>
        {marker === 'up' && <KeyboardArrowUp sx={{ top: '-10%', mt: '-3px' }} />}
        <span className="number">{line}</span>
        {marker === 'down' && (
          <KeyboardArrowDown fontSize="inherit" sx={{ bottom: 0, mb: '-2px' }} />
        )}
      </span>
      <span className="tla">{tla}</span>
    </Tag>
  )
}

function usePositionMarker(line: OverlayDriverTagProps['line']): Marker | undefined {
  // Every change is a new object, so that a second one in the same direction restarts the timer.
  const [change, setChange] = useState<{ marker: Marker }>()
  useChangeEffect(line, (previous) => {
    // A car's first known position is neither a gain nor a loss.
    if (previous === undefined) return
    // Lower is better: from 10 to 9 gives 1 and `up`, from 2 to 3 gives -1 and `down`. With 0, or
    // NaN from text that is no number, a running marker is left as it is.
    const gained = toPosition(previous) - toPosition(line)
    if (gained) setChange({ marker: gained > 0 ? 'up' : 'down' })
  })
  useEffect(() => {
    if (!change) return
    const timer = setTimeout(() => setChange(undefined), MARKER_MS)
    // Also runs on unmounting, so no timer outlives the tag.
    return () => clearTimeout(timer)
  }, [change])
  return change?.marker
}

/**
 * Takes text and numbers alike, so '9' and 9 count as the same position.
 */
function toPosition(line: OverlayDriverTagProps['line']): number {
  return Number.parseInt(String(line ?? 0), 10)
}
