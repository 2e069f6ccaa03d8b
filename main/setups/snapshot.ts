/*
 * Collects the current displays and registered windows into the part of a setup that depends on
 * the moment.
 */
import { screen } from 'electron'
import type { SetupDisplay, SetupSnapshot } from '../../shared/ipc/setupManager.ts'
import { getSetupWindows } from '../windows/setupRegistry.ts'

/** What a setup saved at this moment would hold. */
export function getSetup(): SetupSnapshot {
  return { displays: getDisplays(), windows: getSetupWindows(), version: 1 }
}

function getDisplays(): SetupDisplay[] {
  // Copies chosen fields instead of the whole Electron object. The setups schema requires each of
  // them, so both lists must change together.
  return screen.getAllDisplays().map((display) => ({
    id: display.id,
    label: display.label,
    colorDepth: display.colorDepth,
    bounds: display.bounds,
    workArea: display.workArea,
    scaleFactor: display.scaleFactor,
    displayFrequency: display.displayFrequency,
    rotation: display.rotation,
    touchSupport: display.touchSupport,
  }))
}
