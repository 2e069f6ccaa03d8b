/*
 * Follows a hand-made source before any component exists, then renders the hook and compares the
 * values it returned.
 */
import { act, renderHook } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { followAhead, useMainProcessValue } from './useMainProcessValue.ts'

test('a value followed ahead is there at the first render, and misses no change before or after it', async () => {
  const listeners: ((value: string) => void)[] = []
  const change = (value: string) => listeners.map((listener) => listener(value))
  const source = {
    name: 'the flag',
    get: vi.fn(async () => 'green'),
    subscribe(listener: (value: string) => void) {
      listeners.push(listener)
      return () => {}
    },
  }
  await followAhead(source)
  // This arrives after the answer `green` but before the render, so only the listener of
  // `followAhead` can keep it.
  change('yellow')

  const rendered = new Set<string | undefined>()
  renderHook(() => rendered.add(useMainProcessValue(source)))
  await act(async () => change('red'))

  // An `undefined` or `green` here would mean that the first render missed the kept value.
  expect([...rendered]).toEqual(['yellow', 'red'])
  expect(source.get).toHaveBeenCalledOnce()
})
