/*
 * Removes the entries of a list one by one while a button in it has the focus, and checks where
 * the focus lands each time. The two runs differ in what is left at the end: an empty list with a
 * button beside it, or only the heading.
 */
import { cleanup, render, screen, waitFor } from '@testing-library/react'
import { afterEach, expect, test } from 'vitest'
import { keepFocusInList } from './lastingFocus.ts'

afterEach(cleanup)

/**
 * Each letter of `entries` is one entry. Without `keepsList` the list itself unmounts with the
 * last of them, which runs the cleanup of its ref.
 */
function Page({ entries, keepsList }: { entries: string; keepsList: boolean }) {
  return (
    <main>
      <h1>My List</h1>
      <div>
        {(entries || keepsList) && (
          <ul ref={keepFocusInList}>
            {[...entries].map((entry) => (
              <li key={entry}>
                <a href={`#${entry}`}>Open {entry}</a>
                <button type="button">Remove {entry}</button>
              </li>
            ))}
          </ul>
        )}
        {keepsList && <button type="button">Add</button>}
      </div>
    </main>
  )
}

test.each([
  [true, 'Add'],
  [false, 'My List'],
])('the focus outlasts every entry that goes (the list stays: %s)', async (keepsList, last) => {
  const { rerender } = render(<Page entries="abc" keepsList={keepsList} />)
  screen.getByText('Remove b').focus()
  // Removing b leads to the next entry, c; c has none after it, so the focus goes back to a.
  for (const [entries, focused] of [
    ['ac', 'Remove c'],
    ['a', 'Remove a'],
    ['', last],
  ] as const) {
    rerender(<Page entries={entries} keepsList={keepsList} />)
    // The mutation observer reports after the render has returned, so the focus may move a moment
    // later.
    await waitFor(() => expect(document.activeElement?.textContent).toBe(focused))
  }
})
