import { useState } from 'react'
import { useHotkeys } from 'react-hotkeys-hook'
import type { PlayerType } from '../../../shared/config/enumerations.ts'
import { codeGroup } from '../../main_window/kit/codeGroup.tsx'
import { getShortcutKeys } from './shortcutTable.ts'

const KeyboardShortcutsDialog = codeGroup(() => import('./KeyboardShortcutsDialog.tsx'))(
  'KeyboardShortcutsDialog',
)

/** The list of a player's keys, which its own key shows and hides. */
export function ShortcutsHelp({ player }: { player: PlayerType }) {
  // Undefined until the list is first asked for, and so is its code.
  const [isOpen, setIsOpen] = useState<boolean>()
  useHotkeys(getShortcutKeys(player, 'help'), () => setIsOpen((wasOpen) => !wasOpen))

  if (isOpen === undefined) return null
  return <KeyboardShortcutsDialog player={player} open={isOpen} onClose={() => setIsOpen(false)} />
}
