import { useHotkeys } from 'react-hotkeys-hook'
import type { PlayerType } from '../../../shared/config/enumerations.ts'
import { useSettingsDialog } from '../../main_window/kit/useSettingsDialog.ts'
import { pressesControl } from './controlTargets.ts'
import { getShortcutKeys, PLAYER_SHORTCUTS, type ShortcutId } from './shortcutTable.ts'

/** Binds one action to its keys on one engine. They also work while the seek bar has the focus. */
export function useEngineShortcut(
  engine: PlayerType,
  id: ShortcutId,
  act: (event: KeyboardEvent) => unknown,
): void {
  useHotkeys(getShortcutKeys(engine, id), (event) => void act(event), {
    splitKey: PLAYER_SHORTCUTS[id].splitKey,
    enableOnFormTags: true,
    ignoreEventWhen: pressesControl,
    // What is typed into the settings is not meant for the player below them.
    enabled: !useSettingsDialog().open,
  })
}
