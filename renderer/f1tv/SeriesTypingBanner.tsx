/*
 * Types, holds and erases the names of the racing series in an endless loop. The whole animation
 * is worked out once as a list of timed steps; the component only keeps its position in that list,
 * and a timer for each step moves it on.
 */
import Box from '@mui/material/Box'
import { blue } from '@mui/material/colors'
import { keyframes } from '@mui/material/styles'
import { useEffect, useState } from 'react'
import { SERIES_NAME_STYLES } from '../components/series/SeriesName.tsx'

const STYLES = { ...SERIES_NAME_STYLES, F3: { color: '#666' }, F2: { color: blue[800] } }
const NAMES = ['F1', 'IndyCar', 'NASCAR', 'WEC', 'F3', 'F2'] as const
const NASCAR_CURSOR_COLOR = '#007AC2'

const TYPE_MS = 130
const HOLD_MS = 1000
const ERASE_MS = 60

/** Each name typed, held and erased: what shows, and for how long. */
const STEPS = NAMES.flatMap((name) => {
  // Leaves out the full name, which has its own step: WEC gives an empty text, W and WE. It takes
  // 3 * 130 + 1000 + 3 * 60 = 1570 ms.
  const beginnings = [...name].map((_letter, length) => name.slice(0, length))
  return [
    ...beginnings.map((text) => ({ name, text, durationMs: TYPE_MS })),
    { name, text: name, durationMs: HOLD_MS },
    ...beginnings.toReversed().map((text) => ({ name, text, durationMs: ERASE_MS })),
  ]
})

/**
 * With `step-end` the cursor doesn't fade: it shows for half a second, then is gone for half a
 * second.
 */
const blink = keyframes({ '50%': { opacity: 0 } })

export function SeriesTypingBanner() {
  const [index, setIndex] = useState(0)
  const step = STEPS[index]

  useEffect(() => {
    // The remainder leads from the last step back to the first. Each new index runs the effect
    // again, which sets the next timer.
    const timer = setTimeout(() => setIndex((index + 1) % STEPS.length), STEPS[index]?.durationMs)
    return () => clearTimeout(timer)
  }, [index])

  if (!step) return null
  return (
    // As wide as the longest name, so that the centred heading stands still.
    <Box
      component="span"
      role="img"
      aria-label={NAMES.join(', ')}
      sx={{ display: 'inline-block', minWidth: '4.2em', textAlign: 'left' }}
    >
      <Box
        component="span"
        sx={{
          ...STYLES[step.name],
          fontWeight: 900,
          '&::after': {
            content: '""',
            ml: '2px',
            borderRight: '3px solid',
            borderColor: step.name === 'NASCAR' ? NASCAR_CURSOR_COLOR : 'currentColor',
            animation: `${blink} 1s step-end infinite`,
          },
        }}
      >
        {step.text}
      </Box>
    </Box>
  )
}
