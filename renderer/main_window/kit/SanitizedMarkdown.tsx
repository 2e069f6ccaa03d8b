import { styled } from '@mui/material/styles'
import { memo } from 'react'
import ReactMarkdown, { type Components } from 'react-markdown'
import rehypeRaw from 'rehype-raw'
import rehypeSanitize from 'rehype-sanitize'
import remarkGfm from 'remark-gfm'
import { ExternalLink } from './ExternalLink.tsx'
import { KeyboardKey } from './KeyboardKey.tsx'

const COMPONENTS: Components = {
  kbd: ({ children }) => <KeyboardKey>{children}</KeyboardKey>,
  a: ({ href, children }) => (
    <ExternalLink href={href} color="inherit">
      {children}
    </ExternalLink>
  ),
}

const Prose = styled('div')(({ theme }) => ({
  overflowWrap: 'anywhere',
  '& p': { margin: theme.spacing(1, 0) },
  '& :is(ul, ol)': { margin: 0, paddingLeft: theme.spacing(3) },
  '& :is(h1, h2, h3)': { margin: theme.spacing(1, 0, 0.5), fontSize: '1.1em' },
  '& img': { maxWidth: '100%' },
}))

/**
 * GitHub-flavoured markdown with inline HTML. The texts come from the network and the page holds
 * the bridge, so only elements and attributes on the sanitiser's allow-list get through.
 */
export const SanitizedMarkdown = memo(({ children }: { children?: string }) => (
  <Prose>
    <ReactMarkdown
      remarkPlugins={[remarkGfm]}
      rehypePlugins={[rehypeRaw, rehypeSanitize]}
      components={COMPONENTS}
    >
      {children}
    </ReactMarkdown>
  </Prose>
))
