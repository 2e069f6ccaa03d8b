import { codeGroup } from './codeGroup.tsx'

/** The renderer is as large as the rest of the entry, so it loads when the first text needs it. */
export const Markdown = codeGroup(() => import('./SanitizedMarkdown.tsx'))('SanitizedMarkdown')
