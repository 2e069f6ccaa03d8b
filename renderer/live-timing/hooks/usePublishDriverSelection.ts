import { useEffect } from 'react'
import type { F1DriverSelection } from '../../../shared/ipc/f1DriverSelection.ts'

/** Lets other windows follow this one's choice of drivers. A new list counts as a change. */
export function usePublishDriverSelection(
  selectionMode: F1DriverSelection['selectionMode'],
  selectedDrivers: F1DriverSelection['selectedDrivers'],
): void {
  useEffect(() => {
    window.f1rv.f1DriverSelection
      .set({ selectionMode, selectedDrivers })
      .catch((error) => console.warn('[livetiming] could not publish the driver selection:', error))
  }, [selectionMode, selectedDrivers])
}
