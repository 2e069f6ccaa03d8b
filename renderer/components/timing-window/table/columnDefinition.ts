import type { TooltipProps } from '@mui/material/Tooltip'
import { type ComponentType, memo } from 'react'

/** One column of a series' timing table. `Row` is what that table reads of a car, once for all its cells. */
export interface TimingTableColumnDefinition<Id extends string, Row> {
  readonly column: Id
  readonly label: string
  /** A width of "1%" shrinks the column to its content. */
  readonly labelProps?: { readonly width?: string; readonly align?: 'left' | 'center' | 'right' }
  /** The header's tooltip. Unlike the label, no two columns share it. */
  readonly title: string
  readonly titleProps?: Partial<TooltipProps>
  /** Takes what `getProps` gives, and renders again only when one of those values changes. */
  readonly Component: ComponentType<object>
  readonly getProps: (row: Row) => object
}

/** A column that is "wide" isn't shrunk to its content. */
export type ColumnHeading<Id> = [
  id: Id,
  label: string,
  title: string,
  place: 'left' | 'center' | 'right' | 'wide',
]

export function defineColumn<Id extends string, Row, Props extends object>(
  [id, label, title, place]: ColumnHeading<Id>,
  Cell: ComponentType<Props>,
  getProps: (row: Row) => NoInfer<Props>,
): TimingTableColumnDefinition<Id, Row> {
  return {
    column: id,
    label,
    title,
    labelProps: place === 'wide' ? undefined : { width: '1%', align: place },
    // The two agree here, by `Props`; the table only hands the one's result to the other.
    Component: memo(Cell as ComponentType<object>),
    getProps,
  }
}
