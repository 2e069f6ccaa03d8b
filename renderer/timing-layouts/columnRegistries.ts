import type {
  LiveTimingLayout,
  LiveTimingLayoutType,
} from '../../shared/config/liveTimingLayouts.ts'
import {
  fiawecTimingTableColumnOrder,
  fiawecTimingTableColumns,
} from '../fiawec/table/fiawecColumns.ts'
import {
  indycarTimingTableColumnOrder,
  indycarTimingTableColumns,
} from '../indycar/table/indycarColumns.ts'
import { f1TimingTableColumnOrder, f1TimingTableColumns } from '../live-timing/table/f1Columns.ts'

export interface ColumnHeading {
  readonly label: string
  readonly title?: string
}

/** What the editor needs to know of one series' table. */
export interface ColumnRegistry {
  /** The member of a layout that holds this table's column ids. */
  readonly field: 'tableColumns' | 'indycarTableColumns' | 'fiawecTableColumns'
  readonly columns: ReadonlyMap<string, ColumnHeading>
  /** The ids that the picker offers. */
  readonly order: readonly string[]
}

/** A layout type that is no table has no entry. */
export const columnRegistries: Readonly<Partial<Record<LiveTimingLayoutType, ColumnRegistry>>> = {
  'timing-table': {
    field: 'tableColumns',
    columns: f1TimingTableColumns,
    order: f1TimingTableColumnOrder,
  },
  'indycar-timing-table': {
    field: 'indycarTableColumns',
    columns: indycarTimingTableColumns,
    order: indycarTimingTableColumnOrder,
  },
  'fiawec-timing-table': {
    field: 'fiawecTableColumns',
    columns: fiawecTimingTableColumns,
    order: fiawecTimingTableColumnOrder,
  },
}

export function getColumnIds(
  layout: LiveTimingLayout,
  registry: ColumnRegistry,
): readonly string[] {
  return layout[registry.field] ?? []
}

/** A layout from a link or from a later release can name a column that doesn't exist here. */
export function getColumnHeading({ columns }: ColumnRegistry, id: string): ColumnHeading {
  return columns.get(id) ?? { label: '(unknown column)' }
}
