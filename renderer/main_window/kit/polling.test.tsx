/*
 * Runs `pollEvery` inside a real SWR hook under fake timers, once with a reader that fails for an
 * hour and once with a request that stays unanswered. Each test unmounts its hook before the real
 * timers return.
 */
import { act, renderHook } from '@testing-library/react'
import useSWR from 'swr'
import { expect, onTestFinished, test, vi } from 'vitest'
import { fetchJson } from '../../../shared/request.ts'
import { pollEvery } from './polling.ts'

test('after a long outage the data is back within one interval', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const read = vi.fn<() => Promise<string>>().mockRejectedValue(new Error('offline'))
  const { result, unmount } = renderHook(() => useSWR('polled', read, pollEvery(60_000)).data)
  // Retries wait 5, 10, 20 and 40 seconds, then 60 each, as 80 would exceed the interval. That
  // makes about 63 reads in the hour.
  await act(() => vi.advanceTimersByTimeAsync(3_600_000))
  expect(read.mock.calls.length).toBeLessThan(70)

  read.mockResolvedValue('back')
  await act(() => vi.advanceTimersByTimeAsync(60_000))
  expect(result.current).toBe('back')
  unmount()
})

test('a request that is never answered interrupts the polling, but does not end it', async () => {
  vi.useFakeTimers()
  vi.stubGlobal(
    'fetch',
    vi.fn(async () => Response.json('back')).mockReturnValueOnce(new Promise(() => {})),
  )
  onTestFinished(() => void vi.unstubAllGlobals())
  onTestFinished(() => void vi.useRealTimers())

  const { result, unmount } = renderHook(() => useSWR('/feed', fetchJson, pollEvery(5000)).data)
  // The first call never settles, so `back` can only come from a later one within these six
  // intervals.
  await act(() => vi.advanceTimersByTimeAsync(30_000))
  expect(result.current).toBe('back')
  unmount()
})
