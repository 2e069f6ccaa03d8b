/*
 * Presses the frame's hotkey on two kinds of input and counts the calls of `onToggle`.
 */
import { fireEvent, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { renderPage } from '../../../test/support/pages.tsx'
import { TransparentWindowFrame } from './TransparentWindowFrame.tsx'

test('"t" still works on a switch that was just used, but not in a text field', async () => {
  const onToggle = vi.fn()
  await renderPage(
    <TransparentWindowFrame isTransparent={false} onToggle={onToggle}>
      <input type="number" />
      <input type="checkbox" />
    </TransparentWindowFrame>,
  )
  // `spinbutton` is the role of the number input. Both presses share one mock, so the final count
  // of one belongs to the checkbox alone.
  fireEvent.keyDown(screen.getByRole('spinbutton'), { code: 'KeyT', key: 't' })
  expect(onToggle).not.toHaveBeenCalled()
  fireEvent.keyDown(screen.getByRole('checkbox'), { code: 'KeyT', key: 't' })
  expect(onToggle).toHaveBeenCalledOnce()
})
