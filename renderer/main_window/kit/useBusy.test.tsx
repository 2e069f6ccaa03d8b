import { act, fireEvent, render, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { useBusy } from './useBusy.ts'

test('a button that was disabled for the action gets the focus back from its dialog', async () => {
  const action = Promise.withResolvers<void>()
  function Dialog() {
    const [isBusy, run] = useBusy()
    return (
      <div role="dialog" tabIndex={-1}>
        <button
          type="button"
          disabled={isBusy}
          onClick={() =>
            run(
              () => action.promise,
              () => {},
            )
          }
        >
          Send
        </button>
      </div>
    )
  }
  render(<Dialog />)
  const button = screen.getByRole('button')
  button.focus()
  fireEvent.click(button)
  screen.getByRole('dialog').focus()
  const focus = vi.spyOn(button, 'focus')

  await act(async () => action.resolve())
  expect(document.activeElement).toBe(button)
  // The user may have scrolled away from the button.
  expect(focus).toHaveBeenCalledWith({ preventScroll: true })
})
