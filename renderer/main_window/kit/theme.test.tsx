/*
 * Checks the theme by its effects: the contrast of its warning colour in both modes, and the mouse
 * handler that it gives to dialogs.
 */
import Dialog from '@mui/material/Dialog'
import { getContrastRatio } from '@mui/material/styles'
import { fireEvent, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { renderPage } from '../../../test/support/pages.tsx'
import { TEXT_CONTRAST_RATIO } from './contrast.ts'
import { getTheme } from './theme.ts'

test.each(['dark', 'light'] as const)('a warning can be read in the %s theme', (mode) => {
  const { warning, background } = getTheme(mode).palette
  expect(getContrastRatio(warning.main, background.paper)).toBeGreaterThan(TEXT_CONTRAST_RATIO)
  expect(getContrastRatio(warning.contrastText, warning.main)).toBeGreaterThan(TEXT_CONTRAST_RATIO)
})

// The number is the click count that the browser reports in `detail`; the last is how often
// `onClose` must run.
test.each([
  ['a click beside a dialog closes it', 1, 1],
  ['the second click of the double click that opened a dialog leaves it open', 2, 0],
])('%s', async (_name, detail, closings) => {
  const close = vi.fn()
  // A dialog's own slot properties are merged with the theme's.
  await renderPage(<Dialog open onClose={close} slotProps={{ paper: { title: 'Setups' } }} />)
  // The paper's parent is the container that carries the theme's handler, which acts only when the
  // container itself is the target.
  const surroundings = screen.getByTitle('Setups').parentElement as HTMLElement
  // The dialog closes on a click only if the press also began beside the paper, so both events are
  // needed.
  fireEvent.mouseDown(surroundings, { detail })
  fireEvent.click(surroundings, { detail })
  expect(close).toHaveBeenCalledTimes(closings)
})
