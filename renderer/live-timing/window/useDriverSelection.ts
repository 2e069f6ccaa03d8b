import { useCallback, useState } from 'react'
import { defaultF1DriverSelection } from '../../../shared/ipc/f1DriverSelection.ts'
import { toggled } from '../../../shared/toggled.ts'
import { usePublishDriverSelection } from '../hooks/usePublishDriverSelection.ts'

/** The drivers that the user has clicked in this window; other windows can follow the choice. */
export function useDriverSelection() {
  const [selection, setSelection] = useState(defaultF1DriverSelection)
  usePublishDriverSelection(selection.selectionMode, selection.selectedDrivers)

  const toggleDriver = useCallback((driverNumber: string) => {
    setSelection((held) => {
      const selectedDrivers = toggled(held.selectedDrivers, driverNumber)
      // A filter that outlived its last driver would hide the field at the next click.
      return selectedDrivers.length > 0 ? { ...held, selectedDrivers } : defaultF1DriverSelection
    })
  }, [])

  const toggleFilter = useCallback(() => {
    setSelection((held) => ({
      ...held,
      selectionMode: held.selectionMode === 'filter' ? 'highlight' : 'filter',
    }))
  }, [])

  return { selection, toggleDriver, toggleFilter }
}
