/*
 * Checks when `useBusy` gives the focus back, with a button whose action stays pending until the
 * test resolves it.
 */
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react'
import { afterEach, expect, test, vi } from 'vitest'
import { useBusy } from './useBusy.ts'

afterEach(cleanup)

test.each([
  ['disabled for the action gets the focus back', true, [[{ preventScroll: true }]]],
  ['enabled all along leaves the focus where the user moved it', false, []],
])('a button that was %s', async (_outcome, isDisabledWhileBusy, expectedCalls) => {
  const action = Promise.withResolvers<void>()
  function Dialog() {
    const [isBusy, run] = useBusy()
    return (
      <div role="dialog" tabIndex={-1}>
        <button
          type="button"
          disabled={isBusy && isDisabledWhileBusy}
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
  // `fireEvent.click` doesn't move the focus, and `run` remembers whatever has it.
  button.focus()
  fireEvent.click(button)
  // The dialog contains the button, so the focus counts as displaced in both rows; only the
  // disabled state makes the difference.
  screen.getByRole('dialog').focus()
  // Spying starts here, so the test's own call above isn't counted.
  const focus = vi.spyOn(button, 'focus')

  await act(async () => action.resolve())
  expect(focus.mock.calls).toEqual(expectedCalls)
})
