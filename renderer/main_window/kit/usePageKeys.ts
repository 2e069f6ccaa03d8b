import { useContext } from 'react'
import { type HotkeyCallback, type Keys, useHotkeys } from 'react-hotkeys-hook'
import { SettingsDialogContext } from './useSettingsDialog.ts'

/** Keys of the page itself. They rest while the settings dialog covers it, and while the user types. */
export function usePageKeys(keys: Keys, act: HotkeyCallback): void {
  const isCovered = useContext(SettingsDialogContext)?.open
  useHotkeys(keys, act, { enabled: !isCovered })
}
