import { createRoot } from 'react-dom/client'
import { invariant } from '../../shared/invariant.ts'
import '../main_window/kit/displayFont.css'

const mountNode = document.getElementById('root')
invariant(mountNode, 'mountNode is not found')

// Loaded on demand, since whatever an entry imports goes into the file that every window parses.
const { CapturePage } = await import('./CapturePage.tsx')
createRoot(mountNode).render(<CapturePage />)
