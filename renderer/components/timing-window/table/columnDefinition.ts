import type { TooltipProps } from '@mui/material/Tooltip'
import { type ComponentType, memo } from 'react'

/** One column of a series' timing table. `Source` is what that table knows when it draws a row. */
export interface TimingTableColumnDefinition<Id extends string, Source extends unknown[]> {
  readonly column: Id
  readonly label: string
  /** A width of "1%" shrinks the column to its content. */
  readonly labelProps?: { readonly width?: string; readonly align?: 'left' | 'center' | 'right' }
  /** The header's tooltip. Unlike the label, no two columns share it. */
  readonly title: string
  readonly titleProps?: Partial<TooltipProps>
  /** Takes what `getProps` gives, and renders again only when one of those values changes. */
  readonly Component: ComponentType<object>
  readonly getProps: (...source: Source) => object
}

/** A column that is "wide" isn't shrunk to its content. */
export type ColumnHeading<Id> = [
  id: Id,
  label: string,
  title: string,
  place: 'left' | 'center' | 'right' | 'wide',
]

export function defineColumn<Id extends string, Source extends unknown[], Props extends object>(
  [id, label, title, place]: ColumnHeading<Id>,
  Cell: ComponentType<Props>,
  getProps: (...source: Source) => NoInfer<Props>,
): TimingTableColumnDefinition<Id, Source> {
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
