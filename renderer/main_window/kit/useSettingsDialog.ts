import { createContext, useContext } from 'react'
import { invariant } from '../../../shared/invariant.ts'

export interface SettingsRequest {
  readonly section?: string
  readonly setting?: string
  /** Grows with every request, so that asking twice for the same place applies it twice. */
  readonly id: number
}

export interface SettingsDialogControls {
  readonly open: boolean
  /** `onClose` is called once, at the next close. */
  openSettings(request?: Omit<SettingsRequest, 'id'>, options?: { onClose?: () => void }): void
  closeSettings(): void
}

export const SettingsDialogContext = createContext<SettingsDialogControls | undefined>(undefined)

export function useSettingsDialog(): SettingsDialogControls {
  const controls = useContext(SettingsDialogContext)
  invariant(controls, 'useSettingsDialog needs a SettingsDialogHost above it')
  return controls
}
