import { createRoot } from 'react-dom/client'
import { invariant } from '../../shared/invariant.ts'
import { AppRoot } from './AppRoot.tsx'
import { loadScreenAt } from './routing/routes.ts'
import './kit/displayFont.css'

const mountNode = document.getElementById('root')
invariant(mountNode, 'mountNode is not found')

// Most windows are opened for one screen: with its code at hand, their first frame is that screen.
loadScreenAt(window.location.hash.slice(1)).then(() => createRoot(mountNode).render(<AppRoot />))
