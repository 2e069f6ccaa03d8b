/*
 * Drives `useReads` with hand-made sources and a fake clock, so that no cache or service takes
 * part. Each rerender stands for a new state of one cache entry, and `pass` lets time run between
 * them.
 */
import { act, renderHook } from '@testing-library/react'
import { expect, onTestFinished, test, vi } from 'vitest'
import { type Read, type Source, useReads } from './useReads.ts'

test('an old answer is never final, and the 20 s of a check run on through retries', () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const pass = (durationMs: number) => act(() => void vi.advanceTimersByTime(durationMs))
  const { result, rerender } = renderHook<Read<string>, Source<string>>(
    (source) => useReads(source)[0],
    {
      initialProps: { data: 'old', isValidating: false },
    },
  )
  expect(result.current).toEqual({ data: 'old', isLoading: true })

  rerender({ data: 'old', isValidating: true })
  pass(12_000)
  rerender({ data: 'old', error: 'refused', isValidating: false })
  expect(result.current).toEqual({ error: 'refused', isLoading: false })

  pass(5000)
  rerender({ data: 'old', error: 'refused', isValidating: true })
  // 12 s, 5 s and 2.999 s make 19.999 s, so the next millisecond reaches the limit.
  pass(2999)
  expect(result.current.isLoading).toBe(true)
  pass(1)
  expect(result.current).toEqual({ error: 'refused', isLoading: false })

  // An answer without an error ends the wait and clears the overdue mark, so the next fetch gets a
  // full limit.
  rerender({ data: 'late', isValidating: false })
  rerender({ data: 'late', isValidating: true })
  expect(result.current).toEqual({ data: 'late', isLoading: true })
})
