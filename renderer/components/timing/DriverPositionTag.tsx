/*
 * Renders a plate with the position on the left and the `tla` text on the right, both coloured
 * from the resolved team colour. `usePositionChange` compares each new position with the one
 * before and reports a gain or a loss for a few seconds. The tag turns that into a box colour, an
 * arrow and a `data-change` attribute, by which the plate's styles shift the number and place the
 * arrow. A driver without a position or a `tla` gets no plate, but the hooks still run, since
 * React needs the same hooks in each render.
 */
import KeyboardArrowDown from '@mui/icons-material/KeyboardArrowDown'
import KeyboardArrowUp from '@mui/icons-material/KeyboardArrowUp'
import { styled } from '@mui/material/styles'
import { memo, useEffect, useRef, useState } from 'react'
import { useReadableColor } from '../../main_window/kit/contrast.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { useContrastText } from './customColors.ts'
import { resolveTeamColor } from './teamColor.ts'
import { figures, timingHues } from './timingStyle.ts'

export interface DriverPositionTagProps {
  /** The position. */
  readonly line?: string | number
  readonly tla?: string
  /** The feed's `TeamColour`. */
  readonly teamColor?: string
  readonly teamName?: string
}

/**
 * Taken from the colour table, so a kind of change can't exist without a colour.
 */
type PositionChange = keyof typeof CHANGE_COLORS

const CHANGE_SHOWN_MS = 4000
const CHANGE_COLORS = { gain: timingHues.personalBest[500], loss: timingHues.pitStatus[400] }

const Plate = styled('span')(({ theme }) => {
  // A string with its unit, so that it can go into the four-corner shorthands below.
  const radius = theme.spacing(0.5)
  const transition = theme.transitions.create(['background-color', 'color', 'transform'], {
    duration: theme.transitions.duration.short,
  })
  return {
    ...figures,
    display: 'inline-flex',
    borderRadius: radius,
    fontWeight: 800,
    textAlign: 'center',
    verticalAlign: 'middle',
    '& .position': {
      position: 'relative',
      minWidth: '1.75em',
      borderRadius: `${radius} 0 0 ${radius}`,
      fontSize: 16,
      lineHeight: '26px',
      transition,
      '& span': { display: 'block', transition },
      '& svg': { position: 'absolute', insetInline: 0, margin: 'auto', fontSize: 15 },
    },
    '& [data-change="gain"]': {
      '& span': { transform: 'translateY(0.25em) scale(0.8)' },
      '& svg': { top: '-10%' },
    },
    '& [data-change="loss"]': {
      '& span': { transform: 'translateY(-0.25em) scale(0.8)' },
      '& svg': { bottom: '-10%' },
    },
    '& .tla': {
      boxSizing: 'content-box',
      minWidth: '3em',
      border: '3px solid',
      borderLeft: 0,
      borderRadius: `0 ${radius} ${radius} 0`,
      fontSize: 15,
      lineHeight: '20px',
    },
  }
})

/** A driver's plate in the team's colour. It flashes green or red when the position changes. */
export const DriverPositionTag = memo(function DriverPositionTag({
  line,
  tla,
  teamColor,
  teamName,
}: DriverPositionTagProps) {
  const { colorCustomizations } = useConfig().config
  const contrastText = useContrastText()
  const readable = useReadableColor()
  // A missing line becomes the text "undefined", which parses to NaN and so ends as 0, while "12"
  // gives 12.
  const change = usePositionChange(Number.parseInt(String(line), 10) || 0)
  if (!line || !tla) return null

  const color = resolveTeamColor({ teamName, liveTimingColor: teamColor, colorCustomizations })
  // A change recolours the position's box alone; the other half keeps the team's colour
  // throughout.
  const boxColor = change ? CHANGE_COLORS[change] : color
  return (
    <Plate style={{ backgroundColor: color }}>
      <span
        className="position"
        data-change={change}
        style={{ backgroundColor: boxColor, color: contrastText(boxColor) }}
      >
        {change === 'gain' && <KeyboardArrowUp />}
        <span>{line}</span>
        {change === 'loss' && <KeyboardArrowDown />}
      </span>
      <span
        className="tla"
        style={{ color, backgroundColor: contrastText(color), borderColor: readable(color) }}
      >
        {tla}
      </span>
    </Plate>
  )
})

/** 0 stands for no position. */
function usePositionChange(position: number): PositionChange | undefined {
  const [change, setChange] = useState<PositionChange>()
  // A ref, because writing it must not cause another render. It starts at the current position, so
  // mounting doesn't count as a change.
  const lastPosition = useRef(position)

  useEffect(() => {
    const previous = lastPosition.current
    lastPosition.current = position
    // Appearing from 0 or dropping to 0 is no gain or loss, and it also ends a flash that is still
    // showing.
    if (!previous || !position || previous === position) return setChange(undefined)
    // The smaller number is the better place: from 5 to 3 is a gain, from 3 to 5 a loss.
    setChange(position < previous ? 'gain' : 'loss')
    const timer = setTimeout(() => setChange(undefined), CHANGE_SHOWN_MS)
    // Runs before the next position's effect and on unmount. Without it, a second change after 3
    // seconds would lose its flash 1 second later, when the first timer fired.
    return () => clearTimeout(timer)
  }, [position])

  return change
}
