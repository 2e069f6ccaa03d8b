/*
 * Feeds the hook one state object after another and records the changed keys that its callback
 * derives from each pair.
 */
import { renderHook } from '@testing-library/react'
import { expect, test } from 'vitest'
import { changedStateKeys } from '../../../shared/records.ts'
import { useChangeEffect } from './useChangeEffect.ts'

test('a page that owns a state learns which keys have changed, and only when it has', () => {
  const changes: string[][] = []
  const [kept, initialProps] = [{}, { a: 1, b: {} }]
  const { rerender } = renderHook(
    (state: object) =>
      useChangeEffect(state, (previous, next) => changes.push(changedStateKeys(previous, next))),
    { initialProps: initialProps as object },
  )
  rerender(initialProps)
  // `a` is gone, `b` is another empty object, and `c` counts although it is undefined.
  rerender({ c: undefined, b: kept })
  rerender({ c: 1, b: kept })
  expect(changes).toEqual([['a', 'b', 'c'], ['c']])
})
