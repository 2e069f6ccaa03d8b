import Dialog from '@mui/material/Dialog'
import { fireEvent, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { renderPage } from '../../../test/support/pages.tsx'

test.each([
  ['a click beside a dialog closes it', 1, 1],
  ['the second click of the double click that opened a dialog leaves it open', 2, 0],
])('%s', async (_name, detail, closings) => {
  const close = vi.fn()
  // A dialog's own slot properties are merged with the theme's.
  await renderPage(<Dialog open onClose={close} slotProps={{ paper: { title: 'Setups' } }} />)
  const surroundings = screen.getByTitle('Setups').parentElement as HTMLElement
  fireEvent.mouseDown(surroundings, { detail })
  fireEvent.click(surroundings, { detail })
  expect(close).toHaveBeenCalledTimes(closings)
})
