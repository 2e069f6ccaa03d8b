/*
 * Walks one mounted dialog through a 403, a 451, a failed retry and a successful one, then
 * compares the queued analytics events.
 */
import { act, fireEvent, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { queuedEvents, renderPage } from '../../../test/support/pages.tsx'
import { StreamBlockedDialog } from './StreamBlockedDialog.tsx'

test('opens for 451 alone, counts that once, and counts only a retry that went through', async () => {
  // Only the first call rejects, so two clicks must leave a single retry event.
  const onRetry = vi.fn(async () => {}).mockRejectedValueOnce(new Error('Still blocked'))
  const answered = (status: number) => (
    <StreamBlockedDialog response={{ status }} onRetry={onRetry} />
  )
  const retry = () => act(async () => fireEvent.click(screen.getByText('Try again')))

  const { rerender } = await renderPage(answered(403))
  expect(screen.queryByRole('dialog')).toBeNull()
  rerender(answered(451))
  await retry()
  // A fresh response object with the same status must not count the error again.
  rerender(answered(451))
  await retry()

  expect(onRetry).toHaveBeenCalledTimes(2)
  expect(queuedEvents('feature_interaction')).toEqual([
    { feature: 'vpn-detected.error' },
    { feature: 'vpn-detected.retry' },
  ])
})
