import { startTransition } from 'react'
import { createRoot } from 'react-dom/client'
import { invariant } from '../../shared/invariant.ts'
import { AppRoot } from './AppRoot.tsx'
import { DISPLAY_FONT } from './kit/theme.ts'
import { CONFIG_SOURCE } from './kit/useConfig.tsx'
import { followAhead } from './kit/useMainProcessValue.ts'
import { KEY_PAIR_SOURCE } from './kit/useWatchPartyKeys.tsx'
import { loadScreenAt } from './routing/routes.ts'
import './kit/displayFont.css'

const mountNode = document.getElementById('root')
invariant(mountNode, 'mountNode is not found')

// Asked for now, the font is there before the first heading, which then doesn't jump.
void document.fonts.load(`1em ${DISPLAY_FONT}`)

// Most windows are opened for one screen: with all this at hand, their first frame is that screen.
void Promise.all([
  followAhead(CONFIG_SOURCE),
  followAhead(KEY_PAIR_SOURCE),
  // Requesting a screen's dozens of files takes as long as running this script, so it gets its own task.
  scheduler.postTask(() => loadScreenAt(window.location.hash.slice(1)), {
    priority: 'user-blocking',
  }),
  // As a transition, the first render is cut into short tasks.
]).then(() => startTransition(() => createRoot(mountNode).render(<AppRoot />)))
