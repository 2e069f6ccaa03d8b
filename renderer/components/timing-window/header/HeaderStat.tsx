/*
 * Draws one titled figure of the header as a small description list, and builds the lap counter on
 * top of it. The counter passes its number and total as one node, so the tile itself needs to know
 * nothing of laps.
 */
import { styled } from '@mui/material/styles'
import type { ReactNode } from 'react'
import { caption, figures } from '../../timing/timingStyle.ts'

interface HeaderStatProps {
  readonly title: string
  readonly value: ReactNode
  /** For the few values that are read from across the room. */
  readonly large?: boolean
  readonly minWidth?: string
}

const Stat = styled('dl')(({ theme }) => ({
  flexShrink: 0,
  margin: 0,
  '& dt': { ...caption, color: theme.palette.text.secondary },
  '& dd': { ...figures, margin: 0, fontSize: 16, fontWeight: 600, lineHeight: '28px' },
  '& dd[data-large="true"]': { fontSize: 27, fontWeight: 800 },
  '& small': { fontSize: 17, lineHeight: 1, color: theme.palette.text.secondary },
}))

export function HeaderStat({ title, value, large, minWidth }: HeaderStatProps) {
  // Only undefined removes the tile. Null or an empty string would leave the title standing over
  // an empty figure.
  if (value === undefined) return null
  return (
    <Stat role="group" aria-label={title}>
      <dt>{title}</dt>
      <dd data-large={large} style={{ minWidth }}>
        {value}
      </dd>
    </Stat>
  )
}

/** Draws nothing before the first lap. */
export function LapStat({ lap, totalLaps }: { lap?: number; totalLaps?: number }) {
  // Catches 0 too. HeaderStat couldn't, since the value it gets from here is an element.
  if (!lap) return null
  return (
    <HeaderStat
      large
      title="Lap"
      minWidth={totalLaps ? '5.5ch' : '3ch'}
      value={
        <>
          {lap}
          {!!totalLaps && <small> / {totalLaps}</small>}
        </>
      }
    />
  )
}
