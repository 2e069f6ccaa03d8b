/*
 * Shows the values under the cursor in a card that follows it: a heading line, then either a note
 * or a grid with one column per side. Its caller builds a new readout for each cursor position and
 * spreads it into the props. The card only chooses its place and the tone of each value; the texts
 * arrive finished.
 */
import { alpha, styled } from '@mui/material/styles'
import { memo } from 'react'
import { tabularNumbersStyle } from '../../tabularNumbersStyle.ts'
import { NO_DATA } from '../format.ts'
import type { BySide } from '../lapVocabulary.ts'
import { SIDES } from '../lapVocabulary.ts'
import type { SideDriver } from '../tags.tsx'
import { LapDriverTag, LineSample, PitLaneChip } from '../tags.tsx'
import type { Readout, ReadoutRow } from './readout.ts'

interface TraceReadoutCardProps extends Readout {
  /** The cursor, in pixels from the plot's left edge. */
  readonly x: number
  readonly chartWidth: number
  readonly top: number
  readonly drivers: BySide<SideDriver>
  readonly pitColor: string
}

/**
 * A fixed width lets the card choose its side of the cursor by arithmetic, without measuring the
 * DOM.
 */
const WIDTH_PX = 272
const CURSOR_GAP_PX = 14

// The card renders at every move of the pointer, so its cells are plain elements with classes.
const Card = styled('div')(({ theme: { palette, shadows, shape } }) => ({
  position: 'absolute',
  width: WIDTH_PX,
  padding: '6px 10px 8px',
  border: `1px solid ${alpha(palette.text.primary, 0.15)}`,
  borderRadius: shape.borderRadius,
  backgroundColor: alpha(palette.background.paper, 0.94),
  backdropFilter: 'blur(2px)',
  boxShadow: shadows[3],
  fontSize: 12,
  ...tabularNumbersStyle,
  whiteSpace: 'nowrap',
  willChange: 'transform',
  '& .line': { display: 'flex', alignItems: 'center', gap: 6 },
  '& .grid': {
    display: 'grid',
    gridTemplateColumns: '1fr repeat(2, minmax(8ch, max-content))',
    gap: '1px 8px',
    textAlign: 'right',
  },
  '& .lap': { display: 'grid', justifyItems: 'end', gap: 3, margin: '4px 0 3px' },
  '& .change': { gridColumn: 2, marginTop: -3, fontSize: 11 },
  '& .secondary': { color: palette.text.secondary },
  '& .disabled': { color: palette.text.disabled },
  '& .good': { color: palette.success.main, fontWeight: 700 },
  '& .bad': { color: palette.error.main, fontWeight: 700 },
  '& .level': { color: palette.text.secondary, fontWeight: 700 },
}))

export function TraceReadoutCard(props: TraceReadoutCardProps) {
  const { x, chartWidth, top, drivers, pitColor, rows, note } = props
  // On a plot 1000 px wide the card fits on the right up to x = 714, as 714 + 14 + 272 = 1000. At
  // 715 it moves to the left of the cursor and starts at 429.
  const fitsOnRight = x + CURSOR_GAP_PX + WIDTH_PX <= chartWidth
  // On a plot too narrow for either side the card stops at the left edge and may cover the cursor.
  const left = fitsOnRight ? x + CURSOR_GAP_PX : Math.max(0, x - CURSOR_GAP_PX - WIDTH_PX)

  return (
    <Card role="tooltip" style={{ top, transform: `translateX(${Math.round(left)}px)` }}>
      <div className="line">
        <span>
          <b>{props.heading}</b>
          <span className="secondary">{props.headingUnit}</span>
        </span>
        <span className="secondary">{props.subheading}</span>
        <span className="disabled">{props.subheadingDetail}</span>
        {props.inPitLane && <PitLaneChip color={pitColor} />}
      </div>
      {note ? (
        <div className="disabled">{note}</div>
      ) : (
        <div className="grid">
          <span />
          <LapHeadings drivers={drivers} />
          {rows.map((row) => (
            <ValueRow key={row.key} row={row} pitColor={pitColor} />
          ))}
        </div>
      )}
    </Card>
  )
}

/**
 * Memoised because the card renders with each pointer move while the drivers stay the same. This
 * works as long as the same drivers object is passed in.
 */
const LapHeadings = memo(function LapHeadings({ drivers }: { drivers: BySide<SideDriver> }) {
  return SIDES.map((side) => (
    <span key={side} className="lap">
      <LineSample side={side} color={drivers[side].color} width={22} />
      <LapDriverTag driver={drivers[side]} />
    </span>
  ))
})

function ValueRow({ row, pitColor }: { row: ReadoutRow; pitColor: string }) {
  const { label, texts, good, delta, pitLane } = row
  const unit = <span className="secondary">{row.unit}</span>
  // The pit lane wins over good and bad, since values from there don't make a fair comparison.
  // Undefined means no judgement: a side's value then keeps the plain text colour, while a delta
  // falls back to 'level'.
  const toneOf = (isGood: boolean | undefined) => {
    if (pitLane) return 'disabled'
    if (isGood === undefined) return undefined
    return isGood ? 'good' : 'bad'
  }

  // A fragment makes these cells direct children of the three-column grid. The label is fixed to
  // column 1 because a delta sits alone in column 2 of its own line; otherwise the next label
  // would flow into column 3 beside it. The unit is left off where a side has no data.
  return (
    <>
      <span className="line secondary" style={{ gridColumn: 1 }}>
        {label}
        {pitLane && <PitLaneChip color={pitColor} />}
      </span>
      {SIDES.map((side) => (
        <span key={side}>
          <span className={toneOf(good?.[side])}>{texts[side]}</span>
          {texts[side] !== NO_DATA && unit}
        </span>
      ))}
      {delta && (
        <span className="change">
          <span className={toneOf(delta.good) ?? 'level'}>{delta.value}</span>
          {unit}
        </span>
      )}
    </>
  )
}
