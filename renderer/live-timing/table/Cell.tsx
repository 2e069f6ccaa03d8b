import type { CSSProperties, ReactNode } from 'react'
import { figures } from '../../components/timing/timingStyle.ts'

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
