/*
 * Renders a player window's container and checks two things: when it reports itself idle, on fake
 * timers, and which double clicks reach the main process as full-screen requests. The idle test is
 * one running story: each step adds to the same list of reported states, so its steps can't be
 * reordered.
 */
import Dialog from '@mui/material/Dialog'
import { act, fireEvent, screen } from '@testing-library/react'
import { expect, onTestFinished, test, vi } from 'vitest'
import { PlayerChannel } from '../../shared/ipc/player.ts'
import { pressKey, renderPage } from '../../test/support/pages.tsx'
import { PlayerContainer } from './PlayerContainer.tsx'
import { PlayerPill } from './PlayerPill.tsx'

test('idle 3 s after the last move, but not while the menu is open or after Tab', async () => {
  const states: boolean[] = []
  await renderPage(
    <PlayerContainer onIdleStateChange={(isIdle) => states.push(isIdle)}>Video</PlayerContainer>,
  )
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  // Fires the events in order, lets `ms` pass, and returns the whole history so far, not just what
  // this step added.
  const statesAfter = (ms: number, ...events: ('mouseMove' | 'mouseLeave' | 'contextMenu')[]) => {
    for (const event of events) fireEvent[event](screen.getByText('Video'))
    act(() => vi.advanceTimersByTime(ms))
    return states
  }

  expect(statesAfter(2000, 'mouseMove')).toEqual([true, false])
  // This move restarts the countdown, so 2999 ms fall one short of the limit and the next step's
  // single millisecond completes it.
  expect(statesAfter(2999, 'mouseMove')).toEqual([true, false])
  expect(statesAfter(1)).toEqual([true, false, true])
  expect(statesAfter(60_000, 'mouseMove', 'contextMenu')).toEqual([true, false, true, false])
  expect(statesAfter(3000, 'mouseMove')).toEqual([true, false, true, false, true])
  // The menu has moved the window away.
  expect(statesAfter(3000, 'contextMenu', 'mouseLeave').slice(5)).toEqual([false, true])
  pressKey('Tab')
  expect(statesAfter(60_000).slice(7)).toEqual([false])
})

test.each([
  ['Video', 1],
  ['Pill', 0],
  ['Dialog', 0],
])('a double click on "%s" toggles full screen %i times', async (text, count) => {
  const { main } = await renderPage(
    <PlayerContainer>
      <p>Video</p>
      <PlayerPill show tooltip="" onClick={() => {}}>
        Pill
      </PlayerPill>
      <Dialog open>Dialog</Dialog>
    </PlayerContainer>,
  )
  // The pill stops the event itself. The dialog's event still bubbles to the container through
  // React, but its target lies outside the container's DOM node.
  fireEvent.doubleClick(screen.getByText(text))
  expect(main.requests(PlayerChannel.TOGGLE_FULLSCREEN)).toHaveLength(count)
})
