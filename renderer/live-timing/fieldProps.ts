import type { F1DriverSelection } from '../../shared/ipc/f1DriverSelection.ts'
import type { SeriesClock } from '../../shared/liveTiming/clock.ts'
import type { F1LiveTimingState } from '../../shared/liveTiming/state.ts'
import type { Room } from '../components/timing-window/table/useTableFit.ts'

/** What both views of the whole field take, the table and the grid of cards. */
export interface FieldProps {
  readonly state: F1LiveTimingState
  readonly clock?: SeriesClock
  readonly selection?: F1DriverSelection
  readonly onDriverClick?: (driverNumber: string) => void
  /** The drivers who are faded, since they aren't on a flying lap. */
  readonly slowDrivers?: readonly string[]
  /** The room in pixels. Where there is more than it needs, the view grows into it. */
  readonly room: Room
}
