import { useState } from 'react'
import { useHotkeys } from 'react-hotkeys-hook'
import { codeGroup } from '../../main_window/kit/codeGroup.tsx'
import type { DebugSources } from './debugData.ts'

const DebugView = codeGroup(() => import('./DebugView.tsx'))('DebugView')

/** "d" shows what a player on the open-source engine is doing; "shift+d" switches to the raw data. */
export function PlayerDebugOverlay(sources: DebugSources) {
  const [isVisible, setIsVisible] = useState(false)
  const [isRaw, setIsRaw] = useState(false)
  // The keys also work while the seek bar or the volume bar has the focus.
  const options = { enableOnFormTags: true, ignoreEventWhen: isTyping }
  useHotkeys('d', () => setIsVisible((was) => !was), options)
  useHotkeys('shift+d', () => setIsRaw((was) => !was), options)

  return isVisible ? <DebugView sources={sources} isRaw={isRaw} /> : null
}

function isTyping({ target }: KeyboardEvent): boolean {
  return target instanceof Element && target.matches('textarea, input:not([type="range"])')
}
