import type { TooltipProps } from '@mui/material/Tooltip'
import type { ComponentType } from 'react'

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
