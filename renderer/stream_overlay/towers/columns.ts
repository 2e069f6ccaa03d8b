/**
 * Names the columns an overlay tower can show, gives their headers, and reads from a page's query
 * string which ones to draw. The enum's values are the names used in the address and also the keys
 * of the header table, so changing one breaks existing addresses. selectColumns splits the query,
 * drops names without a header and numbers the rest.
 */
export enum OverlayTowerColumn {
  DRIVER_TAG = 'driver_tag',
  INTERVAL = 'interval',
  GAP_TO_LEADER = 'gap_to_leader',
  TIRE_COMPOUND = 'tire_compound',
  TIRE_AGE = 'tire_age',
  STOPS = 'stops',
  LAST_LAP_TIME = 'last_lap_time',
  BEST_LAP_TIME = 'best_lap_time',
  POSITION_DIFF = 'position_diff',
  SECTOR_1_TIME = 'sector_1_time',
  SECTOR_2_TIME = 'sector_2_time',
  SECTOR_3_TIME = 'sector_3_time',
  LAPS_COMPLETED = 'laps_completed',
}

export type Alignment = 'left' | 'center' | 'right'

export const overlayTowerColumnHeaders: Readonly<
  Record<OverlayTowerColumn, { readonly label: string; readonly align: Alignment }>
> = {
  driver_tag: { label: 'Driver', align: 'left' },
  interval: { label: 'Gap', align: 'right' },
  gap_to_leader: { label: 'Leader', align: 'right' },
  tire_compound: { label: 'Tire', align: 'center' },
  tire_age: { label: 'Laps', align: 'right' },
  stops: { label: 'Stops', align: 'center' },
  last_lap_time: { label: 'Last lap', align: 'center' },
  best_lap_time: { label: 'Best lap', align: 'center' },
  position_diff: { label: '+/-', align: 'center' },
  sector_1_time: { label: 'S1', align: 'right' },
  sector_2_time: { label: 'S2', align: 'right' },
  sector_3_time: { label: 'S3', align: 'right' },
  laps_completed: { label: 'Laps', align: 'right' },
}

/**
 * Used when the query has no columns parameter at all. A parameter that is present but names no
 * known column gives an empty selection instead.
 */
const defaultOverlayTowerColumns = [
  OverlayTowerColumn.DRIVER_TAG,
  OverlayTowerColumn.INTERVAL,
  OverlayTowerColumn.TIRE_COMPOUND,
  OverlayTowerColumn.TIRE_AGE,
]

export interface SelectedColumn {
  readonly column: OverlayTowerColumn
  /** Unique, also when the address names a column twice. */
  readonly key: number
}

/** The columns that a query such as "?columns=driver_tag,stops" asks for. Unknown names are dropped. */
export function selectColumns(search: string): SelectedColumn[] {
  const names: readonly string[] =
    new URLSearchParams(search).get('columns')?.split(',') ?? defaultOverlayTowerColumns
  // Keys are given after the filter, so "stops,bogus,stops" becomes stops with key 0 and stops
  // with key 1.
  return names.filter(isColumn).map((column, key) => ({ column, key }))
}

function isColumn(name: string): name is OverlayTowerColumn {
  // Object.hasOwn keeps out inherited names such as "toString", which the in operator would
  // accept.
  return Object.hasOwn(overlayTowerColumnHeaders, name)
}
