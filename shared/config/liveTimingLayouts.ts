/*
 * Defines the layouts that a timing window's tabs can have and those it has by default. The keys
 * of the type-to-series map are the source: the type union and the labels follow them, and
 * settingKinds.ts drops stored layouts of any other type. The default list is the value of
 * `liveTimingLayouts` in defaultConfig.ts.
 */
import { F1LiveTimingTableColumn, IndycarLiveTimingTableColumn } from './tableColumns.ts'

export const liveTimingLayoutToSeries = {
  'timing-table': 'f1',
  'dynamic-grid': 'f1',
  'indycar-timing-table': 'indycar',
  'fiawec-timing-table': 'fiawec',
} as const

export type LiveTimingLayoutType = keyof typeof liveTimingLayoutToSeries

/**
 * The Record type makes a missing label a compile error when a type is added above.
 */
export const liveTimingLayoutTypeLabels: Readonly<Record<LiveTimingLayoutType, string>> = {
  'dynamic-grid': 'Onboard-style responsive grid (F1)',
  'timing-table': 'Live timing table (F1)',
  'indycar-timing-table': 'Live timing table (IndyCar)',
  'fiawec-timing-table': 'Live timing table (FIA WEC)',
}

/** One tab of a timing window. The column lists outlive a change of type; only the type's own is used. */
export interface LiveTimingLayout {
  readonly id: number
  readonly label: string
  readonly type: LiveTimingLayoutType
  readonly tableColumns?: readonly F1LiveTimingTableColumn[]
  readonly indycarTableColumns?: readonly IndycarLiveTimingTableColumn[]
  readonly fiawecTableColumns?: readonly string[]
}

/**
 * Its id is fixed at 3 because it shares the default list with ids 1 and 2.
 */
export const DEFAULT_INDYCAR_LAYOUT: LiveTimingLayout = {
  id: 3,
  label: 'Race',
  type: 'indycar-timing-table',
  indycarTableColumns: [
    IndycarLiveTimingTableColumn.POSITION,
    IndycarLiveTimingTableColumn.POSITION_DIFF,
    IndycarLiveTimingTableColumn.DRIVER_FULL_NAME,
    IndycarLiveTimingTableColumn.LAST_LAP_TIME,
    IndycarLiveTimingTableColumn.BEST_LAP_TIME,
    IndycarLiveTimingTableColumn.GAP_TO_LEADER,
    IndycarLiveTimingTableColumn.INTERVAL,
    IndycarLiveTimingTableColumn.TIRE_COMPOUND,
    IndycarLiveTimingTableColumn.TIRE_AGE,
  ],
}

export const DEFAULT_LIVE_TIMING_LAYOUTS: readonly LiveTimingLayout[] = [
  { id: 1, label: 'Overview', type: 'dynamic-grid' },
  {
    id: 2,
    label: 'Race',
    type: 'timing-table',
    tableColumns: [
      F1LiveTimingTableColumn.DRIVER_TAG,
      F1LiveTimingTableColumn.POSITION_DIFF,
      F1LiveTimingTableColumn.TEAM_ICON,
      F1LiveTimingTableColumn.LAST_LAP_TIME,
      F1LiveTimingTableColumn.BEST_LAP_TIME,
      F1LiveTimingTableColumn.GAP_TO_LEADER,
      F1LiveTimingTableColumn.INTERVAL,
      F1LiveTimingTableColumn.TIRE_HISTORY,
    ],
  },
  DEFAULT_INDYCAR_LAYOUT,
]

/** One more than the highest id, and at least 1. */
export function getNextLayoutId(layouts: readonly { readonly id: number }[]): number {
  // The 0 covers an empty list, for which Math.max alone would give -Infinity. Gaps aren't filled:
  // ids 1 and 3 give 4, as do the three defaults.
  return Math.max(0, ...layouts.map(({ id }) => id)) + 1
}
