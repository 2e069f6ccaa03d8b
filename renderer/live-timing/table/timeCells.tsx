/*
 * Cells for lap times, sector times, mini sectors and speeds. They take props that a column has
 * already read from the row, apart from the combined sector cell, which calls `readSectorTime`
 * itself. Widths are in `ch`, so they follow the font size.
 */
import type { TimingSector } from '../../../shared/liveTiming/state.ts'
import { COMPACT_BAR_HEIGHT_PX, MiniSectorBars } from '../../components/timing/MiniSectorBars.tsx'
import { SpeedValue, type SpeedValueProps } from '../../components/timing/SpeedValue.tsx'
import {
  TimingValuePill,
  type TimingValuePillProps,
} from '../../components/timing/TimingValuePill.tsx'
import { readSectorTime } from '../../components/timing/timingMarks.ts'
import { Cell, FiguresCell } from '../../components/timing-window/table/Cell.tsx'

export const LAP_WIDTH = '8.5ch'
export const SECTOR_WIDTH = '7ch'

const PILL_CELL_STYLE = { paddingInline: 3 }

/**
 * Only one of the two sets a width: a pill with a `minWidth` gets it itself, while one without
 * leaves 9ch to the cell.
 */
export function PillCell(props: TimingValuePillProps) {
  return (
    // A gap's pill has no width of its own, and grows from "+0.512" to "+1:02.345".
    <FiguresCell
      align="right"
      minWidth={props.minWidth ? undefined : '9ch'}
      style={PILL_CELL_STYLE}
    >
      <TimingValuePill {...props} />
    </FiguresCell>
  )
}

/**
 * Without a value no pill is drawn, but the cell keeps its 9.5ch, so the column doesn't jump when
 * the first time arrives.
 */
export function TheoreticalLapCell({ value }: { value?: string }) {
  return (
    <FiguresCell minWidth="9.5ch" style={PILL_CELL_STYLE}>
      {value && <TimingValuePill type="best-lap-time" value={value} minWidth={LAP_WIDTH} />}
    </FiguresCell>
  )
}

export function MiniSectorCell({ sector }: { sector?: TimingSector }) {
  return <Cell align="center">{sector && <MiniSectorBars sector={sector} />}</Cell>
}

/**
 * A missing sector still gets an empty block as high as the compact bars, so the row keeps its
 * height.
 */
export function SectorWithMiniSectorsCell({ sector }: { sector?: TimingSector }) {
  return (
    <Cell align="right">
      <div style={{ display: 'grid', justifyItems: 'center', gap: 2, paddingBottom: 3 }}>
        <TimingValuePill type="sector" minWidth={SECTOR_WIDTH} {...readSectorTime(sector)} />
        {sector ? (
          <MiniSectorBars sector={sector} compact />
        ) : (
          <div style={{ height: COMPACT_BAR_HEIGHT_PX }} />
        )}
      </div>
    </Cell>
  )
}

export function SpeedCell(props: SpeedValueProps) {
  return (
    <Cell align="right" minWidth="7.5ch">
      <SpeedValue {...props} />
    </Cell>
  )
}
