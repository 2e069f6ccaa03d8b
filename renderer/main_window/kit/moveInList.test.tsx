/*
 * Sends key presses to lists that use the key handler and follows the focus by the elements'
 * titles. The first test covers both directions of a list, the second a popover that belongs to an
 * item but stands elsewhere in the document.
 */
import { cleanup, fireEvent, render, screen } from '@testing-library/react'
import { createPortal } from 'react-dom'
import { afterEach, expect, test } from 'vitest'
import { KEYS_SIDEWAYS, moveInList } from './moveInList.ts'

afterEach(cleanup)

test.each([
  ['down', undefined, ['Button of 1', 'Item 1', 'Item 2', 'Button of 2', 'Item 1']],
  ['sideways', KEYS_SIDEWAYS, ['Item 2', 'Item 1', 'Item 1', 'Item 2', 'Item 2']],
] as const)('the arrow keys in a list that runs %s', (_direction, keys, expected) => {
  render(
    <ul onKeyDown={moveInList('li', keys)}>
      {[1, 2].map((number) => (
        <li key={number} title={`Item ${number}`} tabIndex={-1}>
          <button type="button" title={`Button of ${number}`} tabIndex={-1} />
        </li>
      ))}
    </ul>,
  )
  screen.getByTitle('Item 1').focus()
  // Each key goes to the element that the one before it focused, so the order matters. In the
  // "down" list, ArrowUp from the button of item 2 reaches item 1 itself, not its button.
  const reached = ['ArrowRight', 'ArrowLeft', 'ArrowDown', 'ArrowRight', 'ArrowUp'].map((key) => {
    fireEvent.keyDown(document.activeElement ?? document, { key })
    return document.activeElement?.getAttribute('title')
  })
  expect(reached).toEqual(expected)
})

// React passes events from a portal up the component tree, so the list's handler sees this key
// although the button isn't inside the list's element.
test("an item's popover keeps its keys and the focus", () => {
  render(
    <ul onKeyDown={moveInList('li')}>
      <li tabIndex={-1}>{createPortal(<button type="button">Crew</button>, document.body)}</li>
    </ul>,
  )
  const popover = screen.getByRole('button')
  popover.focus()
  // `fireEvent` returns false once a handler has called `preventDefault`, so true means the key
  // kept its usual effect.
  expect(fireEvent.keyDown(popover, { key: 'End' })).toBe(true)
  expect(document.activeElement).toBe(popover)
})
