import { useState } from 'react'
import { useHotkeys } from 'react-hotkeys-hook'
import { codeGroup } from '../../main_window/kit/codeGroup.tsx'
import { UNLESS_TYPING } from '../../main_window/kit/hotkeyOptions.ts'
import type { DebugSources } from './debugData.ts'

const DebugView = codeGroup(() => import('./DebugView.tsx'))('DebugView')

/** "d" shows what a player on the open-source engine is doing; "shift+d" switches to the raw data. */
export function PlayerDebugOverlay(sources: DebugSources) {
  const [isVisible, setIsVisible] = useState(false)
  const [isRaw, setIsRaw] = useState(false)
  useHotkeys('d', () => setIsVisible((was) => !was), UNLESS_TYPING)
  useHotkeys('shift+d', () => setIsRaw((was) => !was), UNLESS_TYPING)

  return isVisible ? <DebugView sources={sources} isRaw={isRaw} /> : null
}
