/*
 * Renders one text that mixes harmless and dangerous inline HTML, then checks that the first
 * survives and no trace of the second reaches the page.
 */
import { render } from '@testing-library/react'
import { expect, test } from 'vitest'
import { SanitizedMarkdown } from './SanitizedMarkdown.tsx'

test('inline HTML keeps its keys and links, and loses whatever could run', () => {
  const { container } = render(
    <SanitizedMarkdown>
      {`Press <kbd>S</kbd>, see [the docs](https://ravelton.example/docs) or <a href="javascript:steal()">this</a>.
<img src="x" onerror="steal()"><script>steal()</script><iframe srcdoc="<script>steal()</script>"></iframe>`}
    </SanitizedMarkdown>,
  )

  expect(container.querySelector('kbd')?.textContent).toBe('S')
  // Matches only the first link; the `javascript:` address of the second one has to fail the
  // pattern below.
  expect(container.querySelector('a')).toMatchObject({
    href: 'https://ravelton.example/docs',
    target: '_blank',
  })
  expect(container.innerHTML).not.toMatch(/steal|javascript|script|iframe/)
})
