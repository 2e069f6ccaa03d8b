/*
 * Checks the label's wording and its refreshing against a fake clock, so that distances are exact.
 */
import { act, render } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { RelativeTimeLabel } from './RelativeTimeLabel.tsx'

beforeEach(() => void vi.useFakeTimers({ now: 1_750_000_000_000 }))
afterEach(() => void vi.useRealTimers())

const renderAt = (distanceSeconds: number) =>
  render(<RelativeTimeLabel value={Date.now() / 1000 + distanceSeconds} />).container

test.each([
  [-0.4, '1 second ago'],
  [59, 'in 59 seconds'],
  [90, 'in 2 minutes'],
  [-90, '1 minute ago'],
  [86_400, 'tomorrow'],
  [21 * 86_400, 'in 3 weeks'],
  [40 * 86_400, 'next month'],
])('%d s from now reads "%s"', (distanceSeconds, text) => {
  expect(renderAt(distanceSeconds).textContent).toBe(text)
})

test('the label counts down, and changes to seconds near the moment', () => {
  // 80 s counts as minutes and refreshes after 30 s. At 50 s the unit becomes seconds, and the
  // first `act` has to end for the one-second timer to start.
  const label = renderAt(80)
  act(() => vi.advanceTimersByTime(30_000))
  act(() => vi.advanceTimersByTime(1000))
  expect(label.textContent).toBe('in 49 seconds')
})
