/*
 * Stacks a sector's bars, its time and, if given, a best time in one narrow column.
 * `readSectorTime` and `readBest` turn the feed's objects into the props that `TimingValuePill`
 * marks and colours.
 */
import { memo } from 'react'
import type { ColorCustomization } from '../../../shared/config/colorCustomizations.ts'
import type { RankedValue, TimingSector } from '../../../shared/liveTiming/state.ts'
import { MiniSectorBars } from './MiniSectorBars.tsx'
import { TimingValuePill } from './TimingValuePill.tsx'
import { readBest, readSectorTime } from './timingMarks.ts'

interface SectorBlockProps {
  readonly sector?: TimingSector
  /** Shown under the time when given. */
  readonly best?: RankedValue
  readonly colorCustomizations?: readonly ColorCustomization[]
}

/**
 * One lasting object, as are the styles below, so that the memoised children don't see a new prop
 * in every render.
 */
const NO_SECTOR: TimingSector = {}
const BARS_STYLE = { height: 16, minWidth: 0 }
/**
 * `as const` keeps 'center' a literal, which the style's type demands.
 */
const TIME_STYLE = { padding: 0, textAlign: 'center', fontSize: 16 } as const
/** Behind the safety car a sector can take over a minute. */
const LONG_TIME_STYLE = { ...TIME_STYLE, fontSize: 13.5, lineHeight: '22.4px' }
const BEST_STYLE = { ...TIME_STYLE, fontSize: 13, lineHeight: 1.1 }

/** A sector's mini-sectors above its time. */
export const SectorBlock = memo(function SectorBlock({
  sector = NO_SECTOR,
  best,
  colorCustomizations,
}: SectorBlockProps) {
  // A colon means a minute or more, as in "1:02.345". The smaller type keeps it within the column,
  // and its line height of 22.4px equals 16 times the pill's 1.4, so the row doesn't change
  // height.
  const timeStyle = sector.Value?.includes(':') ? LONG_TIME_STYLE : TIME_STYLE
  const shared = { colorCustomizations }
  return (
    <div style={{ display: 'grid', gridTemplateColumns: 'minmax(0, 1fr)', gap: 3 }}>
      <MiniSectorBars sector={sector} style={BARS_STYLE} {...shared} />
      <TimingValuePill type="sector" style={timeStyle} {...readSectorTime(sector)} {...shared} />
      {best && (
        <TimingValuePill type="best-sector" style={BEST_STYLE} {...readBest(best)} {...shared} />
      )}
    </div>
  )
})
