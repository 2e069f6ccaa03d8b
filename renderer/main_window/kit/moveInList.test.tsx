import { fireEvent, render, screen } from '@testing-library/react'
import { createPortal } from 'react-dom'
import { expect, test } from 'vitest'
import { moveInList } from './moveInList.ts'

test("an item's popover keeps its keys and the focus", () => {
  render(
    <ul onKeyDown={moveInList('li')}>
      <li tabIndex={-1}>{createPortal(<button type="button">Crew</button>, document.body)}</li>
    </ul>,
  )
  const popover = screen.getByRole('button')
  popover.focus()
  expect(fireEvent.keyDown(popover, { key: 'End' })).toBe(true)
  expect(document.activeElement).toBe(popover)
})
