/*
 * Drives the hook with real DOM events and counts the requests to start and stop moving that reach
 * the main process. Between them the tests cover where a drag may begin, how far it must go, and
 * what ends it.
 */
import { fireEvent, render, screen } from '@testing-library/react'
import { expect, test } from 'vitest'
import { WindowChannel } from '../../../shared/ipc/window.ts'
import { installBridge } from '../../../test/support/pages.tsx'
import { useWindowDrag } from './useWindowDrag.ts'

/**
 * The button is left out by the hook's own list of controls, the chart only because of
 * `ignoreSelector`.
 */
function FramelessWindow() {
  const { handleMouseDown } = useWindowDrag({ ignoreSelector: '.chart' })
  return (
    <div role="application" onMouseDown={handleMouseDown}>
      <p>picture</p>
      <button type="button">control</button>
      <p className="chart">chart</p>
    </div>
  )
}

function drag(text: string, distancePx: number) {
  const main = installBridge({
    answers: { [WindowChannel.START_MOVING]: () => {}, [WindowChannel.STOP_MOVING]: () => {} },
  })
  const { unmount } = render(<FramelessWindow />)
  fireEvent.mouseDown(screen.getByText(text), { clientX: 10, clientY: 10 })
  // `buttons: 1` says that the left button is still down; without it the hook would take the move
  // for a release.
  fireEvent.mouseMove(window, { clientX: 10, clientY: 10 + distancePx, buttons: 1 })
  // A function, because the tests count only after they have ended the drag.
  const countMoves = () => ({
    started: main.requests(WindowChannel.START_MOVING).length,
    stopped: main.requests(WindowChannel.STOP_MOVING).length,
  })
  return { countMoves, unmount }
}

// The threshold is 4 px, so 3 is still a click and 4 starts the move. A drag that never started
// must not send a stop either, hence one number for both counts.
test.each([
  ['picture', 3, 0],
  ['picture', 4, 1],
  ['control', 50, 0],
  ['chart', 50, 0],
])('dragging the %s by %i px moves the window %i times', (text, distancePx, moves) => {
  const { countMoves } = drag(text, distancePx)
  fireEvent.mouseUp(window)
  expect(countMoves()).toEqual({ started: moves, stopped: moves })
})

// None of these endings sends a `mouseup`, so each needs its own way to `stop`. The 20 px drag has
// already started the move by then.
test.each<[string, (unmount: () => void) => void]>([
  ['a release outside the window', () => fireEvent.mouseMove(window, { buttons: 0 })],
  ['Escape', () => fireEvent.keyDown(document.body, { key: 'Escape', code: 'Escape' })],
  ['leaving the screen', (unmount) => unmount()],
])('%s lets the window go', (_name, end) => {
  const { countMoves, unmount } = drag('picture', 20)
  end(unmount)
  expect(countMoves()).toEqual({ started: 1, stopped: 1 })
})
