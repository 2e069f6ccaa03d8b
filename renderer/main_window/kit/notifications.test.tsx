/*
 * Drives the notification queue under fake timers, looking only at the alerts on screen. All
 * notifications are enqueued in one batch, and the text is then sampled at intervals.
 */
import { act, renderHook, screen } from '@testing-library/react'
import { expect, onTestFinished, test, vi } from 'vitest'
import { NotificationQueue, useNotifications } from './notifications.tsx'

test('notifications show one after the other, each for its own time or until closed', () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const { enqueue, close } = renderHook(useNotifications, { wrapper: NotificationQueue }).result
    .current

  function shownAfter(waitMs: number): string[] {
    // Each short step ends its own `act`, so React renders and starts the next timer before time
    // goes on.
    for (let waited = 0; waited < waitMs; waited += 100) act(() => vi.advanceTimersByTime(100))
    return screen.queryAllByRole('alert').map(({ textContent }) => textContent)
  }

  let lasting = 0
  act(() => {
    // It heads the queue, so it is mounted already closing; the later `withdrawn` is filtered out
    // unseen.
    close(enqueue('withdrawn at once'))
    enqueue('first')
    close(enqueue('withdrawn'))
    enqueue('second')
    lasting = enqueue('lasting', { autoHideDuration: null })
  })
  // At 1400 ms `first` still has 100 ms left; by 2800 ms it has faded and `second` shows.
  expect([1400, 1400, 1400, 9000].map(shownAfter)).toEqual([
    ['first'],
    ['second'],
    ['lasting'],
    ['lasting'],
  ])

  act(() => close(lasting))
  expect(shownAfter(500)).toEqual([])
})
