import type { CSSProperties, ReactNode } from 'react'
import { figures } from '../../timing/timingStyle.ts'

export interface CellProps {
  readonly align?: 'left' | 'center' | 'right'
  /** Holds the column open for its widest value, so that its neighbours never move. */
  readonly minWidth?: string
  readonly style?: CSSProperties
  readonly children?: ReactNode
}

/** A plain element: a table has hundreds, and takes care of their spacing in one rule. */
export function Cell({ align, minWidth, style, children }: CellProps) {
  return <td style={{ textAlign: align, minWidth, ...style }}>{children}</td>
}

/** A centred cell in the bold display face. */
export function FiguresCell({ align = 'center', style, ...props }: CellProps) {
  return <Cell align={align} style={{ ...figures, ...style }} {...props} />
}

export function TextCell({ text }: { text?: string }) {
  return <Cell>{text}</Cell>
}

export function BoldTextCell({ text }: { text?: string | number }) {
  return <FiguresCell minWidth="2ch">{text}</FiguresCell>
}

export function PositionCell({ position }: { position?: string | number }) {
  return (
    <FiguresCell align="right" minWidth="2ch">
      {position}
    </FiguresCell>
  )
}
